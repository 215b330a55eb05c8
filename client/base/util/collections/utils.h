#pragma once

#include <string>
#include <vector>

#include "client/base/util/collections/enum_extensions.h"

namespace KestrowLib::Utils {

/// Letter case doesn't matter. Throws an engine::EngineException for an unknown name.
template <class T>
T EnumFromString(std::string_view enumStr) {
    return Kestrow::SDK::Extensions::EnumExtensions::ToEnum<T>(enumStr, true);
}

/// In order of their numbers, negative ones last.
template <engine::NamedEnum T>
std::vector<T> GetValues() {
    std::vector<T> values;
    for (const auto& value : Kestrow::SDK::Extensions::EnumExtensions::EnumValues(engine::TypeOf<T>()))
        values.push_back(T(value.number));
    return values;
}
template <engine::NamedEnum T>
std::vector<std::string> GetName() {
    std::vector<std::string> names;
    for (auto& value : Kestrow::SDK::Extensions::EnumExtensions::EnumValues(engine::TypeOf<T>()))
        names.push_back(std::move(value.name));
    return names;
}

/// An unknown name gives the first of GetValues.
template <engine::NamedEnum T>
T EnumFromStringSafe(std::string_view enumStr) {
    return Kestrow::SDK::Extensions::EnumExtensions::ToEnumDefault(enumStr, GetValues<T>().at(0), true);
}

/// All the bits of the second are set in the first.
template <class T>
requires std::is_enum_v<T>
constexpr bool IsEnumFlagPresent(T value, T lookingForFlag) {
    return (std::int64_t(value) & std::int64_t(lookingForFlag)) == std::int64_t(lookingForFlag);
}

/// Every class that can be made and derives from this one.
template <class T>
std::vector<const engine::Type*> FindClassesOfType() {
    return engine::TypeRegistry::Instance().ConcreteClassesOf(engine::TypeOf<T>());
}

/// "[a, b]". Throws an engine::InvalidCastException for an item that is no text.
std::string ArrayListToString(const engine::ValueList& array);

}  // namespace KestrowLib::Utils
