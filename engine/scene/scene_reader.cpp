/*
 * Turns the JSON of a scene or template into trees of sleeping objects, in two passes. Read first
 * builds each root with ReadObject, which calls itself for children and leaves place and
 * components to ReadPlace and ReadComponent; then it lets fields_ connect references by way of
 * Find. Meanwhile object_ follows the path of the current object, for the messages of Complain. A
 * reader serves for one Read, which moves roots_ out at its end. LoadTemplate runs such a reader
 * for a file that must hold a single root.
 */
#include "engine/scene/scene_reader.h"

#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"
#include "engine/console/console.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/scene/object_copier.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/scene_object.h"

namespace engine {

// The callback holds this reader's address, so the reader has to stay in place as long as fields_
// may complain.
SceneReader::SceneReader(std::string file)
    : file_(std::move(file)),
      fields_([this](const std::string& where, const std::string& problem) { Complain(where, problem); }) {}

void SceneReader::Complain(const std::string& where, const std::string& problem) const {
    LogError(file_ + ": " + (where.empty() ? "" : where + ": ") + problem);
}

// A file without usable JSON or without the list of objects gives an empty result; a wrong entry
// in the list is only left out.
std::vector<std::shared_ptr<SceneObject>> SceneReader::Read() {
    const auto text = ReadPackagedFile(file_);
    if (!text) {
        Complain("", "the file is missing or can't be read");
        return {};
    }
    JsonError error;
    const auto document = ParseJson(*text, JsonNumbers::Exact, &error);
    if (!document) {
        Complain("line " + std::to_string(error.line), error.message);
        return {};
    }
    const Table* table = document->If<Table>();
    const ValueList* objects = table ? (*table)["objects"].If<ValueList>() : nullptr;
    if (!objects) {
        Complain("", "expected {\"objects\": […]}");
        return {};
    }
    for (const Value& entry : *objects) {
        const auto* data = entry.If<Table>();
        if (data)
            ReadObject(*data, nullptr);
        else
            Complain("objects", "expected an object");
    }
    // Only now are all objects there, so a path may also lead to one further down the file. Find
    // searches roots_, which therefore mustn't be moved out before this.
    fields_.Connect(
        [this](Tracked& owner, const std::string& path, const Type& type) { return Find(owner, path, type); });
    return std::move(roots_);
}

// Reads an object with all that is below it and hangs it under the parent, or among the roots if
// there is none.
std::shared_ptr<SceneObject> SceneReader::ReadObject(const Table& data, SceneObject* parent) {
    const auto* name = data["name"].If<std::string>();
    const std::string outer = object_;
    // Within "Board", a child "Card" makes this "Board/Card". The old path is put back at the end,
    // so that the next child starts from "Board" again.
    object_ = (parent ? object_ + "/" : "") + (name ? *name : "?");

    std::shared_ptr<SceneObject> object;
    if (const auto* path = data["template"].If<std::string>()) {
        const auto original = Application::Current().Assets().Load<SceneObject>(*path);
        if (original)
            object = CopyTree(*original);
        else
            Complain(object_ + ".template", "there is no template '" + *path + "'");
    }
    // Also reached when the template couldn't be loaded: the other entries are still read, into a
    // plain object. The constructor is private, so make_shared couldn't call it.
    if (!object) object.reset(new SceneObject("Object"));
    // Has to come before any component is added, as nothing may wake until the whole tree is
    // there.
    object->asleep_ = true;
    // Without a name the object keeps the one it has, "Object" for a plain one, though messages
    // call it "?".
    if (name) object->name_ = *name;
    (parent ? parent->children_ : roots_).push_back(object);
    object->parent_ = parent;
    // The parent was set directly, not through SetParent, so a rectangle gets word of it here.
    if (auto* rectangle = object->transform_->AsRect()) rectangle->ParentChanged();

    // Only entries that are present change anything; whatever a copied template brought stays
    // otherwise.
    if (const auto* tag = data["tag"].If<std::string>()) object->tag_ = *tag;
    if (const bool* active = data["active"].If<bool>()) object->active_ = *active;
    if (data.Contains("layer")) object->layer_ = int(data["layer"].ToInt64());
    ReadPlace(data, *object);

    // Counted before the file's own components are added, so that these are never taken for the
    // template's: a plain object that lists one class twice gets two components of it.
    const std::size_t inherited = object->components_.size();
    if (const auto* components = data["components"].If<ValueList>())
        for (std::size_t i = 0; i < components->size(); ++i) ReadComponent((*components)[i], *object, i, inherited);
    if (const auto* children = data["children"].If<ValueList>())
        for (const Value& child : *children)
            if (const auto* table = child.If<Table>()) ReadObject(*table, object.get());

    for (const auto& [key, value] : data) {
        // Catches misspelt entries. Whatever else is to be read from an object has to be listed
        // here too, or it is reported as unknown although it works.
        static constexpr std::string_view Known[] = {"name",  "template", "tag",        "active",   "layer", "position",
                                                     "angle", "scale",    "components", "children", "rect"};
        if (std::find(std::begin(Known), std::end(Known), key) == std::end(Known))
            Complain(object_ + "." + key, "an object has no such entry");
    }
    object_ = outer;
    return object;
}

void SceneReader::ReadPlace(const Table& data, SceneObject& object) {
    // A single number counts for x and y, with z 1: "scale": 2 becomes (2, 2, 1). Two numbers keep
    // the present z: "position": [0, 1] on an object at z 5 gives (0, 1, 5).
    const auto numbers = [&](const char* key, Vec3 otherwise) {
        const Value& value = data[key];
        if (value.IsNothing()) return otherwise;
        if (value.IsNumber()) return Vec3{float(value.ToDouble()), float(value.ToDouble()), 1};
        const auto* list = value.If<ValueList>();
        if (!list || list->size() < 2 || list->size() > 3) {
            Complain(object_ + "." + key, "expected two or three numbers");
            return otherwise;
        }
        return Vec3{float((*list)[0].ToDouble()), float((*list)[1].ToDouble()),
                    list->size() == 3 ? float((*list)[2].ToDouble()) : otherwise.z};
    };
    // This comes first because it may replace the transform. The new one takes over the old place,
    // which the entries below then change. Even an empty "rect" makes the object a rectangle.
    if (const Value& rect = data["rect"]; !rect.IsNothing()) {
        auto& transform = object.MakeTransform<RectTransform>();
        if (const auto* table = rect.If<Table>())
            fields_.ReadMembers(TypeOf<RectTransform>(), transform, *table, object_ + ".rect");
    }
    object.Transform().SetLocalPosition(numbers("position", object.Transform().LocalPosition()));
    object.Transform().SetLocalScale(numbers("scale", object.Transform().LocalScale()));
    if (data.Contains("angle")) object.Transform().SetAngle(float(data["angle"].ToDouble()));
}

void SceneReader::ReadComponent(const Value& data, SceneObject& object, std::size_t index, std::size_t inherited) {
    const std::string where = object_ + ".components[" + std::to_string(index) + "]";
    const auto* table = data.If<Table>();
    const auto* name = table ? (*table)["class"].If<std::string>() : nullptr;
    if (!name) return Complain(where, "expected {\"class\": …}");
    const Type* type = TypeRegistry::Instance().Find(*name);
    if (!type || !type->IsAssignableTo(TypeOf<Component>()) || !type->CanCreate())
        return Complain(where, "there is no component class '" + *name + "'");

    Component* component = nullptr;
    // Runs from the last inherited component down to index 0 without stopping, so the first of the
    // class wins. The class must be the very same; a derived one doesn't count.
    for (std::size_t i = inherited; i-- > 0;)
        if (object.components_[i]->type_ == type) component = object.components_[i].get();
    if (!component) component = &object.Add(*type);
    fields_.ReadMembers(*type, *component, *table, object_ + "." + type->Name(), {"class"});
}

// Gives null if the path leads nowhere or nothing there is of the type. A relative path starts at
// the object of the owning component; for an owner that is no component it finds nothing.
Tracked* SceneReader::Find(Tracked& owner, const std::string& path, const Type& type) const {
    SceneObject* at = nullptr;
    std::string_view rest = path;
    if (rest.starts_with('/')) {
        rest.remove_prefix(1);
        const std::string_view root = rest.substr(0, rest.find('/'));
        // Of several roots with the same name the last one is taken.
        for (const auto& candidate : roots_)
            if (candidate->Name() == root) at = candidate.get();
        // Takes the slash along: "Root/Part" leaves "Part". For "Root" alone the minimum keeps the
        // cut within the text.
        rest.remove_prefix(std::min(rest.size(), root.size() + 1));
    } else if (const auto* component = dynamic_cast<Component*>(&owner)) {
        at = &component->Object();
    }
    // For "../Sibling" the first step goes to the parent, the second to its child. A step up from
    // a root gives null and ends the loop.
    while (at && !rest.empty()) {
        const std::string_view step = rest.substr(0, rest.find('/'));
        rest.remove_prefix(std::min(rest.size(), step.size() + 1));
        if (step == "..")
            at = at->Parent();
        else if (step != ".")
            at = at->FindChild(step);
    }
    if (!at || &type == &TypeOf<SceneObject>()) return at;
    // The transform isn't among the components, so it is asked separately, and before them.
    if (type.Cast(&at->Transform())) return &at->Transform();
    for (const auto& component : at->Components())
        if (type.Cast(component.get())) return component.get();
    return nullptr;
}

/// Most templates are parts of others and needed many times, in every visit to a scene: those that came with the game
/// stay until memory gets scarce.
class KeptTemplates : public Tracked {
public:
    KeptTemplates() { Application::Current().OnLowMemory(Delegate<void()>::Of<&KeptTemplates::Clear>(this)); }
    void Keep(std::shared_ptr<SceneObject> original) { originals_.push_back(std::move(original)); }

private:
    // Gives up only this hold on the templates: one that somebody else still shares lives on.
    void Clear() { originals_.clear(); }

    std::vector<std::shared_ptr<SceneObject>> originals_;
};

std::shared_ptr<SceneObject> LoadTemplate(const std::string& path) {
    // Asked first so that a missing template is a quiet null; Read would log an error.
    if (!PackagedFileExists(path + ".json")) return nullptr;
    const auto roots = SceneReader(path + ".json").Read();
    if (roots.size() != 1) {
        LogError(path + ".json: a template has one root object");
        return nullptr;
    }
    const bool cameWithGame = FileExists(PackagedFilePath(path + ".json"));
    if (cameWithGame) Application::Current().Get<KeptTemplates>().Keep(roots.front());
    return roots.front();
}

}  // namespace engine
