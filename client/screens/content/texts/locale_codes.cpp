/*
 * Maps any name of a culture or language to one that the game has. Two sources decide: the fixed
 * tables in the header say what exists and what falls back to what, and ILocaleSettings says what
 * the project allows and what it takes otherwise. Most functions first ask the settings and then
 * look the answer up in a table, so the settings must be current before they are called.
 */
#include "client/screens/content/texts/locale_codes.h"

#include <algorithm>
#include <ranges>

#include "client/base/util/text/string_extensions.h"
#include "client/servers/settings/i_locale_settings.h"

namespace KestrowLib::LocaleCodes {
namespace {

struct SystemLanguage {
    std::string_view name, code;
};
// Catalan and Basque have no entry in Locales and lead to Spanish. A name that is missing here
// ends at the project's fallback culture, while "Unknown" asks for English.
constexpr SystemLanguage LocaleCodeByLanguageName[] = {
    {"German", "de"}, {"English", "en"}, {"Catalan", "es"}, {"Basque", "es"},     {"Spanish", "es"}, {"French", "fr"},
    {"Dutch", "nl"},  {"Polish", "pl"},  {"Italian", "it"}, {"Portuguese", "pt"}, {"Arabic", "ar"},  {"Unknown", "en"}};

const CultureFallback* Find(std::string_view culture) {
    const auto* found = std::ranges::find(LocaleCulturesFallbacks, culture, &CultureFallback::culture);
    return found == std::end(LocaleCulturesFallbacks) ? nullptr : found;
}

template <std::size_t Count>
std::string OneOf(const std::string_view (&codes)[Count], std::string code) {
    // The fallback itself isn't looked up in the list. "nl" is in Locales but not in LocalesChat,
    // so for the chat it becomes the fallback code.
    return std::ranges::find(codes, code) != std::end(codes) ? code : GetFallbackLocaleCode();
}

}  // namespace

bool IsLocaleCulture(std::string_view culture) { return Find(culture) != nullptr; }

std::vector<std::string> GetCulturePriorityList(std::string_view culture) {
    std::vector<std::string> list;
    // Each parent goes in front of its child: "es_MX", then "es_ES", "es_MX", then "en_GB",
    // "es_ES", "es_MX". The empty parent of "en_GB" isn't in the table and ends the loop.
    while (const CultureFallback* entry = Find(culture)) {
        list.emplace(list.begin(), culture);
        // A parent that is listed already would keep the loop going for ever.
        if (std::ranges::find(list, entry->parent) != list.end())
            throw Kestrow::SDK::Localization::Exceptions::CircularLocaleDependencyFound(std::string(culture));
        culture = entry->parent;
    }
    return list;
}

std::string ValidateLocaleCode(const std::string& code) { return ILocaleSettings::Current().ValidateLocaleCode(code); }
/// Devices write "es-ES": both signs part the language from the country.
std::string ValidateCulture(const std::string& culture) {
    std::string name = culture;
    std::ranges::replace(name, '-', '_');
    return ILocaleSettings::Current().ValidateCulture(name);
}
std::string GetFallbackLocaleCode() { return ILocaleSettings::Current().FallbackLocaleCode(); }
std::string GetFallbackLangCultureName() { return ILocaleSettings::Current().FallbackLangCultureName(); }

std::string ValidateLocaleImage(const std::string& code) { return OneOf(LocalesImages, code); }
std::string LocaleCodeChat(const std::string& code) { return OneOf(LocalesChat, ValidateLocaleCode(code)); }

std::string LocaleCode(const std::string& cultureName) {
    using Kestrow::SDK::Extensions::StringExtensions::Left;
    return OneOf(Locales, std::string(Left(ValidateCulture(cultureName), "_")));
}

std::string LanguageCultureName(const std::string& code) {
    // With the sign at its end the code has to match the whole language: "es_" finds "es_ES".
    const std::string language = ValidateLocaleCode(code) + "_";
    for (const std::string_view culture : BaseCultures)
        if (culture.starts_with(language)) return std::string(culture);
    return GetFallbackLangCultureName();
}

std::string SystemLanguageCultureName(std::string_view languageName) {
    const auto* found = std::ranges::find(LocaleCodeByLanguageName, languageName, &SystemLanguage::name);
    return found == std::end(LocaleCodeByLanguageName) ? GetFallbackLangCultureName()
                                                       : LanguageCultureName(std::string(found->code));
}

std::string ValidateCultureName(const std::string& cultureName) {
    std::string culture = ValidateCulture(cultureName);
    // Without a list of allowed cultures the settings let any name through. An unknown "es_XX"
    // then goes by its language, "es", to "es_ES".
    if (!IsLocaleCulture(culture)) culture = LanguageCultureName(LocaleCode(cultureName));
    std::string known = LanguageCultureInfo(culture).Name();
    std::ranges::replace(known, '-', '_');
    return known;
}

engine::Culture LanguageCultureInfo(std::string cultureName) {
    // Climbs until the device knows the culture: "es_MX", "es_ES", "en_GB". A name outside the
    // table goes on at "en_GB", whose empty parent is where the search gives up.
    for (;;) {
        if (const auto culture = engine::Culture::Find(cultureName)) return *culture;
        const CultureFallback* entry = Find(cultureName);
        if (entry && entry->parent.empty()) return engine::Culture::Invariant();  // a system without any languages
        cultureName = entry ? entry->parent : "en_GB";
    }
}

}  // namespace KestrowLib::LocaleCodes
