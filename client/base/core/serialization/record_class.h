#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/base/core/serialization/hashable_attributes.h"

namespace Kestrow::SDK::Serialization {

namespace HashableCaseUtils {
std::string ApplyCase(CaseBehaviourType caseBehaviour, std::string_view text);
}

/// A member of a record class as tables see it.
struct RecordField {
    std::string key;                ///< as declared
    std::string name;               ///< for people, and for those who ask what has changed
    std::vector<std::string> path;  ///< the key in its case, each piece but the last naming a table
    engine::Value defaultValue;
    const engine::Member* member = nullptr;
    bool isEditorOnly = false;
    bool isSecret = false;
};

/// What is known of one record class, worked out when it is first needed.
class RecordClass {
public:
    static const RecordClass& Of(const engine::Type& type);

    const std::string& Name() const { return name_; }
    CaseBehaviourType CaseBehaviour() const { return caseBehaviour_; }
    /// The class's own members before those of its bases, properties before plain fields.
    const std::vector<RecordField>& Fields() const { return fields_; }

private:
    explicit RecordClass(const engine::Type& type);
    void AddMembers(const engine::Type& type, engine::MemberKind kind, engine::Tracked* initial);

    std::string name_;
    CaseBehaviourType caseBehaviour_ = CaseBehaviourType::Lower;
    std::vector<RecordField> fields_;
};

}  // namespace Kestrow::SDK::Serialization
