#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/extensions/ranges.h"
#include "client/base/core/ioc/pair.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/base/util/collections/list_extensions.h"

/// What about twenty folders of the game reach for: texts, numbers as the player reads them, addresses, tables.
namespace KestrowLib::Extensions::MiscExt {

/// The text with its numbered places filled; as it stands when that fails: Fmt("{0} of {1}", 3, 5).
std::string FillPlaces(std::string_view message, std::initializer_list<engine::Value> arguments);
template <class... Arguments>
std::string Fmt(std::string_view message, const Arguments&... arguments) {
    return FillPlaces(message, {engine::Value(arguments)...});
}

/// Adds such a text and a line break.
template <class... Arguments>
std::string& AppendLineFormat(std::string& text, std::string_view fmt, const Arguments&... arguments) {
    return text.append(Fmt(fmt, arguments...)).append("\n");
}

/// "*" stands for any run of characters, "?" for one, everything else for itself.
std::string WildcardToRegex(std::string_view pattern);
/// Each word with one capital letter, at its beginning.
std::string ToTitleCase(std::string_view input);
std::vector<std::string>& ToLower(std::vector<std::string>& texts);
std::vector<std::string>& AppendPrefix(std::vector<std::string>& texts, std::string_view prefix);
bool ContainsIgnoreCase(std::string_view s, std::string_view other);
/// Whether it ends with one of them, letter case aside.
bool EndsWith(std::string_view s, const std::vector<std::string>& suffixes);
std::string Repeat(std::string_view s, int n);

// Numbers in the player's language.

/// With groups: "12,345" or "12.345".
std::string ToStringLocale(std::int64_t number);
std::string ToStringLocale(double number, int decimals = 0);
inline std::string ToStringLocale(std::int32_t number) { return ToStringLocale(std::int64_t(number)); }
/// At most a few letters wide: "9,999", "12.35k", "1.5M", "2B", "+999B".
std::string ToStringLocaleShortened(std::int64_t number);
/// 0.5 is fifty per cent.
std::string Percentage(float percentage, int decimals = 0);
/// The name of a currency.
std::string CurrencyName(std::string_view currency, bool singular);
template <engine::NamedEnum Currency>
std::string ToStringLocale(Currency currency, bool singular) {
    return CurrencyName(Kestrow::SDK::Extensions::EnumExtensions::ToString(currency), singular);
}
/// In whole units, rounded down: "1023 B", "1 KB".
std::string ToHumanReadableSize(std::int64_t bytes);

/// What a text spells, see ConvertValue.
template <class T>
T Convert(std::string_view s, T defaultValue) {
    try {
        return Kestrow::SDK::Extensions::ConvertValue<T>(s);
    } catch (const engine::InvalidCastException&) {
        return defaultValue;
    }
}

// Addresses.

/// The keys and values of a query as they stand there, in order. Pieces without exactly one "=" are left out.
std::vector<Kestrow::SDK::Containers::Pair<std::string, std::string>> ParseAsParams(std::string_view s);
/// The address with the parameters added to its query, escaped. A list of texts gives one parameter for each; empty
/// texts are left out. Throws an engine::EngineException for a value that is no text.
std::string BuildURL(std::string_view url, const engine::Table& urlParams = {}, bool dobleEncodeToken = false);
/// The same for the body of a form.
std::string ToPostBody(const engine::Table& data);
bool IsURL(std::string_view url);
/// An address of a file, or a path below the folders of the program.
bool IsFileURL(std::string_view url);
/// Packaged files keep their path.
std::string ToFileURL(const std::string& url);

// Tables; see HashtableExtensions for how values convert.

using Kestrow::SDK::Extensions::HashtableExtensions::Get;
inline int GetInt(const engine::Table& h, std::string_view key, int defaultValue = 0) {
    return Get(h, key, defaultValue);
}
inline std::int64_t GetLong(const engine::Table& h, std::string_view key, std::int64_t defaultValue = 0) {
    return Get(h, key, defaultValue);
}
inline float GetFloat(const engine::Table& h, std::string_view key, float defaultValue = 0) {
    return Get(h, key, defaultValue);
}
inline bool GetBool(const engine::Table& h, std::string_view key, bool defaultValue = false) {
    return Get(h, key, defaultValue);
}
inline std::string GetString(const engine::Table& h, std::string_view key, std::string defaultValue = {}) {
    return Get(h, key, std::move(defaultValue));
}
inline engine::ValueList GetList(const engine::Table& h, std::string_view key, engine::ValueList defaultValue = {}) {
    return Get(h, key, std::move(defaultValue));
}
template <class T>
std::vector<T> GetList(const engine::Table& h, std::string_view key, std::vector<T> defaultValue = {}) {
    const auto* list = h[key].If<engine::ValueList>();
    return list ? Kestrow::SDK::Extensions::ListExtensions::To<T>(*list).value_or(defaultValue) : defaultValue;
}
/// By its number.
template <class T>
T GetEnum(const engine::Table& h, std::string_view key, T defaultValue = {}) {
    return T(Get(h, key, std::int32_t(defaultValue)));
}
/// Entries of the second table replace those of the first.
engine::Table& Merge(engine::Table& d, const engine::Table& other);

// Names of enumeration values: "kestrowlib.commonlogcategories.http", or less of it.

std::string Name(const engine::Type& type, std::int64_t value, bool fullName = true, bool toLower = true);
template <engine::NamedEnum T>
std::string Name(T e, bool fullName = true, bool toLower = true) {
    return Name(engine::TypeOf<T>(), std::int64_t(e), fullName, toLower);
}
template <engine::NamedEnum T>
std::vector<std::string> EnumNames(bool fullName = true, bool toLower = true) {
    std::vector<std::string> names;
    for (const engine::EnumValue& value : engine::TypeOf<T>().EnumValues())
        names.push_back(Name(engine::TypeOf<T>(), value.number, fullName, toLower));
    return names;
}

}  // namespace KestrowLib::Extensions::MiscExt
