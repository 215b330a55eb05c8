#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/types/type_of.h"

/// Enumeration values from and to text. An enumeration declares its names with EnumNames, see type_of.h.
namespace Kestrow::SDK::Extensions::EnumExtensions {

/// All declared values, in order of their numbers read as unsigned: negative ones come last.
std::vector<engine::EnumValue> EnumValues(const engine::Type& type);

/// A declared name, several with commas between them (their bits combine), or a number, declared or not. White space
/// around each is ignored. Nothing for any other text, and for a number of more than 32 bits.
std::optional<std::int64_t> TryParse(std::string_view text, const engine::Type& type, bool ignoreCase = false);
/// The declared name, or the number as text when it has none.
std::string ToString(const engine::Type& type, std::int64_t number);
[[noreturn]] void ThrowUnknownName(std::string_view text, const engine::Type& type);

/// Throws an engine::EngineException for a text that TryParse can't read.
template <class T>
T ToEnum(std::string_view text, bool ignoreCase = false) {
    const engine::Type& type = engine::TypeOf<T>();
    if (const auto number = TryParse(text, type, ignoreCase)) return T(*number);
    ThrowUnknownName(text, type);
}
template <class T>
T ToEnumDefault(std::string_view text, T defaultValue, bool ignoreCase = false) {
    return T(TryParse(text, engine::TypeOf<T>(), ignoreCase).value_or(std::int64_t(defaultValue)));
}
template <class T>
requires std::is_enum_v<T> std::string ToString(T value) { return ToString(engine::TypeOf<T>(), std::int64_t(value)); }

/// The members of an enumeration whose list is a macro, so that nobody writes them twice:
///   #define SUITS Hearts, Spades
///   enum class Suit { SUITS };
///   std::vector<engine::EnumValue> EnumNames(Suit*) { return NAMES_OF_LIST(SUITS); }
std::vector<engine::EnumValue> NamesOfList(std::string_view names);
#define TEXT_OF_LIST(...) #__VA_ARGS__
#define NAMES_OF_LIST(list) Kestrow::SDK::Extensions::EnumExtensions::NamesOfList(TEXT_OF_LIST(list))

}  // namespace Kestrow::SDK::Extensions::EnumExtensions
