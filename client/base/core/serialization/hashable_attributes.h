#pragma once

#include <optional>
#include <string>
#include <type_traits>

#include "engine/data/value.h"
#include "engine/types/type.h"

namespace Kestrow::SDK::Serialization {

enum class CaseBehaviourType { None, Lower, Upper };

/// On a record class: the entry that its data stands under in a larger table.
struct NameAttribute : engine::Attribute {
    explicit NameAttribute(std::string className) : name(std::move(className)) {}
    std::string name;
};

/// On a record class: how its keys are written and looked up; lower-cased without it. Derived classes don't inherit it.
struct CaseBehaviourAttribute : engine::Attribute {
    explicit CaseBehaviourAttribute(CaseBehaviourType type) : behaviour(type) {}
    CaseBehaviourType behaviour;
};

/// On a member of a record, where the value of a new record is not its default, or its name is not its key:
///   .Field("coins", &Wallet::coins, HashableField(0).Named("Coins"))
/// The default must be of the member's own type: a float member whose default is the integer 0 never equals it and is
/// always written. HashableField(nullptr) declares no default: the member is reset to zero or empty, and written
/// whenever it holds anything.
struct HashableField : engine::Attribute {
    HashableField() = default;
    template <class T>
    explicit HashableField(const T& value) {
        if constexpr (std::is_enum_v<T>)
            defaultValue = engine::Value(std::int64_t(value));
        else
            defaultValue = engine::Value(value);
    }
    HashableField Named(std::string shownName) && {
        name = std::move(shownName);
        return std::move(*this);
    }

    std::optional<engine::Value> defaultValue;
    std::string name;
};

/// On a member of a record that only authoring tools read and write.
struct EditorOnlyAttribute : engine::Attribute {};

/// On a member of a record that must not show in logs and dumps: a password, a login token.
struct SecretAttribute : engine::Attribute {};

}  // namespace Kestrow::SDK::Serialization
