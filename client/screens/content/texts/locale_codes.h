#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/errors.h"
#include "engine/culture/culture.h"

namespace Kestrow::SDK::Localization::Exceptions {

class CircularLocaleDependencyFound : public engine::EngineException {
public:
    explicit CircularLocaleDependencyFound(const std::string& culture)
        : EngineException("Locale '" + culture + "' has a circular fallback dependency") {}
};

}  // namespace Kestrow::SDK::Localization::Exceptions

/// The languages ("es") and cultures ("es_MX") that the game knows, and what it takes instead of others. What the
/// project allows of them say the locale settings.
namespace KestrowLib::LocaleCodes {

inline constexpr std::string_view Locales[] = {"es", "de", "en", "fr", "nl", "pl", "pt", "it", "ar"};
inline constexpr std::string_view LocalesChat[] = {"es", "de", "en", "fr", "pt", "it", "ar"};
/// The languages of push messages, unless the server names others.
inline constexpr std::string_view LocalesNotifications[] = {"es", "en", "it", "ar"};
inline constexpr std::string_view LocalesImages[] = {"es", "de", "en", "fr", "pt", "it", "ar"};

/// Each culture with the one that has the texts it lacks. The order is that of lists for people.
struct CultureFallback {
    std::string_view culture;
    std::string_view parent;  ///< empty at the root of every chain
};
inline constexpr CultureFallback LocaleCulturesFallbacks[] = {
    {"en_GB", ""},      {"en_US", "en_GB"}, {"en_AU", "en_GB"}, {"en_CA", "en_GB"}, {"es_ES", "en_GB"},
    {"es_MX", "es_ES"}, {"es_VE", "es_MX"}, {"es_AR", "es_MX"}, {"es_CO", "es_MX"}, {"es_PE", "es_MX"},
    {"es_CL", "es_MX"}, {"es_GT", "es_MX"}, {"es_EC", "es_MX"}, {"es_UY", "es_MX"}, {"es_PY", "es_MX"},
    {"de_DE", "en_GB"}, {"fr_FR", "en_GB"}, {"nl_NL", "en_GB"}, {"nl_BE", "nl_NL"}, {"pl_PL", "en_GB"},
    {"pt_BR", "en_GB"}, {"pt_PT", "pt_BR"}, {"it_IT", "en_GB"}, {"ar_AE", "ar_SA"}, {"ar_BH", "ar_SA"},
    {"ar_DZ", "ar_SA"}, {"ar_EG", "ar_SA"}, {"ar_IQ", "ar_SA"}, {"ar_JO", "ar_SA"}, {"ar_KW", "ar_SA"},
    {"ar_LB", "ar_SA"}, {"ar_LY", "ar_SA"}, {"ar_MA", "ar_SA"}, {"ar_OM", "ar_SA"}, {"ar_QA", "ar_SA"},
    {"ar_SA", "en_GB"}, {"ar_SD", "ar_SA"}, {"ar_SY", "ar_SA"}, {"ar_TN", "ar_SA"}, {"ar_YE", "ar_SA"},
    {"ar_AR", "ar_SA"}};
/// The main culture of each language.
inline constexpr std::string_view BaseCultures[] = {"en_GB", "es_ES", "de_DE", "fr_FR", "nl_NL",
                                                    "pl_PL", "pt_BR", "it_IT", "ar_SA"};

bool IsLocaleCulture(std::string_view culture);
/// The culture with all that it falls back to, the root first: "en_GB", "es_ES", "es_MX". Empty for an unknown one.
std::vector<std::string> GetCulturePriorityList(std::string_view culture);

std::string ValidateLocaleCode(const std::string& code);
std::string ValidateCulture(const std::string& culture);
std::string GetFallbackLocaleCode();
std::string GetFallbackLangCultureName();

/// The language whose pictures a player of this one gets.
std::string ValidateLocaleImage(const std::string& code);
/// The language of the chat rooms for it.
std::string LocaleCodeChat(const std::string& code);

/// "es" for "es_MX".
std::string LocaleCode(const std::string& cultureName);
/// "es_ES" for "es".
std::string LanguageCultureName(const std::string& code);
/// For the name of a language in English, as systems report it: "Spanish".
std::string SystemLanguageCultureName(std::string_view languageName);
/// The nearest of the game's cultures to any name of one.
std::string ValidateCultureName(const std::string& cultureName);
/// For numbers and dates: that culture, or the nearest one it falls back to that this device knows.
engine::Culture LanguageCultureInfo(std::string cultureName);

}  // namespace KestrowLib::LocaleCodes
