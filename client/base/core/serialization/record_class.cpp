#include "client/base/core/serialization/record_class.h"

#include <unordered_map>

#include "client/base/core/extensions/type_helpers.h"
#include "client/base/core/serialization/record_value.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/culture/culture.h"

namespace Kestrow::SDK::Serialization {
namespace {

std::vector<std::string> SplitPath(std::string_view key) {
    const auto pieces = Extensions::StringExtensions::Split(key, ".");
    return {pieces.begin(), pieces.end()};
}

}  // namespace

std::string HashableCaseUtils::ApplyCase(CaseBehaviourType caseBehaviour, std::string_view text) {
    if (caseBehaviour == CaseBehaviourType::None) return std::string(text);
    const engine::Culture culture = engine::Culture::Invariant();
    return caseBehaviour == CaseBehaviourType::Upper ? culture.ToUpper(text) : culture.ToLower(text);
}

const RecordClass& RecordClass::Of(const engine::Type& type) {
    static std::unordered_map<const engine::Type*, std::unique_ptr<const RecordClass>> classes;
    if (const auto known = classes.find(&type); known != classes.end()) return *known->second;
    std::unique_ptr<const RecordClass> made(new RecordClass(type));
    return *classes.emplace(&type, std::move(made)).first->second;
}

RecordClass::RecordClass(const engine::Type& type) {
    if (const auto* name = type.FindAttribute<NameAttribute>()) name_ = name->name;
    if (const auto* rule = type.Attributes().Find<CaseBehaviourAttribute>()) caseBehaviour_ = rule->behaviour;
    const auto initial = type.Create();
    for (const engine::Type* level : Reflect::TypeHelpers::GetInheritanceHierarchy(type)) {
        AddMembers(*level, engine::MemberKind::Property, initial.get());
        AddMembers(*level, engine::MemberKind::Field, initial.get());
    }
}

void RecordClass::AddMembers(const engine::Type& type, engine::MemberKind kind, engine::Tracked* initial) {
    for (const engine::Member& member : type.Members()) {
        const auto sameKey = [&](const RecordField& field) { return field.key == member.name; };
        const bool isInjected = member.name.empty();
        if (member.kind != kind || isInjected || std::any_of(fields_.begin(), fields_.end(), sameKey)) continue;

        const auto* declared = member.attributes.Find<HashableField>();
        RecordField& field = fields_.emplace_back();
        field.key = member.name;
        field.name = declared && !declared->name.empty() ? declared->name : member.name;
        field.path = SplitPath(HashableCaseUtils::ApplyCase(caseBehaviour_, member.name));
        field.member = &member;
        field.isEditorOnly = member.attributes.Find<EditorOnlyAttribute>();
        field.isSecret = member.attributes.Find<SecretAttribute>();
        field.defaultValue =
            declared && declared->defaultValue ? *declared->defaultValue : ReadMember(member, *initial);
    }
}

}  // namespace Kestrow::SDK::Serialization
