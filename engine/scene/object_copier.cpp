#include "engine/scene/object_copier.h"

#include <unordered_map>

#include "engine/scene/scene_object.h"

namespace engine {

class ObjectCopier {
public:
    std::shared_ptr<SceneObject> Copy(const SceneObject& original) {
        auto copy = std::shared_ptr<SceneObject>(new SceneObject(original.name_));
        copy->asleep_ = true;
        copy->tag_ = original.tag_;
        copy->layer_ = original.layer_;
        copy->active_ = original.active_;
        copy->transform_ = original.transform_->CopyFor(*copy);
        copies_[&original] = copy.get();
        copies_[original.transform_.get()] = copy->transform_.get();
        for (const auto& component : original.components_) {
            auto made = std::dynamic_pointer_cast<Component>(component->type_->Create());
            made->object_ = copy.get();
            made->type_ = component->type_;
            copies_[component.get()] = made.get();
            pairs_.emplace_back(component.get(), made.get());
            copy->components_.push_back(std::move(made));
        }
        for (const auto& child : original.children_) {
            auto made = Copy(*child);
            made->parent_ = copy.get();
            copy->children_.push_back(std::move(made));
        }
        return copy;
    }

    void CopyFields() {
        for (const auto& [from, to] : pairs_)
            from->type_->ForEachBaseFirst(
                [&, from = from, to = to](const Type& type) { CopyMembers(type, *from, *to); });
    }

private:
    void CopyMembers(const Type& type, Component& from, Component& to) {
        void* source = type.Cast(&from);
        void* target = type.Cast(&to);
        for (const Member& member : type.Members()) {
            if (member.address) {
                if (!member.type->CanCopy()) continue;
                member.type->Copy(member.address(target), member.address(source));
                Redirect(*member.type, member.address(target));
            } else if (member.read && member.write && member.type->CanCopy()) {
                std::shared_ptr<void>& held = held_[member.type];
                if (!held) held = member.type->MakeDefault();
                member.read(source, held.get());
                member.write(target, held.get());
            }
        }
    }

    /// Turns references to the original's parts into references to the copy's.
    void Redirect(const Type& type, void* value) {
        switch (type.Kind()) {
            case TypeKind::Ref: {
                const auto copy = copies_.find(type.ReadObject(value));
                if (copy != copies_.end()) type.WriteObject(value, copy->second);
                return;
            }
            case TypeKind::List:
                if (type.Element()->Kind() == TypeKind::Bool) return;
                for (std::size_t i = 0; i < type.ListSize(value); ++i)
                    Redirect(*type.Element(), type.ListItem(value, i));
                return;
            case TypeKind::Class:
                for (const Member& member : type.Members())
                    if (member.address) Redirect(*member.type, member.address(value));
                return;
            default:
                return;
        }
    }

    std::unordered_map<const Tracked*, Tracked*> copies_;
    std::vector<std::pair<Component*, Component*>> pairs_;
    std::unordered_map<const Type*, std::shared_ptr<void>> held_;  ///< what properties are copied through
};

std::shared_ptr<SceneObject> CopyTree(const SceneObject& original) {
    ObjectCopier copier;
    auto copy = copier.Copy(original);
    copier.CopyFields();
    return copy;
}

}  // namespace engine
