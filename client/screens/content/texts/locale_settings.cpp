/*
 * Holds what the project says about its languages: the allowed cultures, the fallbacks and the
 * string tables. Initialize makes this object the one that LocaleCodes asks, and Deserialize
 * filters the allowed cultures into a second list. Both checks read only that list, and when it is
 * empty they let every name pass.
 */
#include "client/screens/content/texts/locale_settings.h"

#include <algorithm>

#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/path_utils.h"
#include "client/screens/content/texts/locale_codes.h"

namespace KestrowLib::Settings::Project {

void LocaleFile::Describe(ClassBuilder<LocaleFile>& type) {
    type.Field("file", &LocaleFile::file_)
        .Field("base_path", &LocaleFile::basePath_)
        .Field("category", &LocaleFile::category_)
        .Field("sub_category", &LocaleFile::subCaterogy_);
}

std::string LocaleFile::GetLocalFilePath() const { return Utils::CombinePaths({basePath_, file_}); }

std::string LocaleFile::RemotePath(const std::string& culture, const char* ending) const {
    // The ending is joined to the last part as it is, so it brings its own dot or slash: "game"
    // and "es_ES" give "game_es_ES.properties" or "game_es_ES/lastUpdate".
    return Utils::CombineURL({KestrowLib::IProjectSettings::Current().GetGameHost(), "api", "translations", category_,
                              subCaterogy_ + "_" + culture + ending});
}

void LocaleSettings::Describe(ClassBuilder<LocaleSettings>& type) {
    // allowedCulturesCache_ isn't a field of the file, as Deserialize derives it.
    type.With(NameAttribute("Locales"))
        .Field("allowed_cultures", &LocaleSettings::allowedCultures_)
        .Field("fallback_locale_code", &LocaleSettings::fallbackLocaleCode_)
        .Field("fallback_lang_culture_name", &LocaleSettings::fallbackLangCultureName_)
        .Field("files", &LocaleSettings::files_);
}

std::string LocaleSettings::ValidateCulture(const std::string& culture) const {
    const auto& allowed = allowedCulturesCache_;
    // The comparison is exact, so the name must be written with "_"; LocaleCodes::ValidateCulture
    // sees to that before it calls.
    return allowed.empty() || std::ranges::find(allowed, culture) != allowed.end() ? culture : fallbackLangCultureName_;
}

std::string LocaleSettings::ValidateLocaleCode(const std::string& localeCode) const {
    const auto& allowed = allowedCulturesCache_;
    // The code "es" passes as soon as one culture such as "es_MX" is allowed.
    const auto hasIt = [&](const std::string& culture) { return culture.starts_with(localeCode); };
    return allowed.empty() || std::ranges::any_of(allowed, hasIt) ? localeCode : fallbackLocaleCode_;
}

ISettingsGroup& LocaleSettings::Initialize(ISettingsDefinition& definition) {
    // Set before the base class runs, so that whatever it calls already finds these settings.
    ILocaleSettings::SetCurrent(this);
    return ProjectSettingsGroup::Initialize(definition);
}

void LocaleSettings::Deserialize(const engine::Table& hash) {
    ProjectSettingsGroup::Deserialize(hash);
    // Without this a second reading would add to the cultures of the first.
    allowedCulturesCache_.clear();
    std::ranges::copy_if(allowedCultures_, std::back_inserter(allowedCulturesCache_), LocaleCodes::IsLocaleCulture);
}

}  // namespace KestrowLib::Settings::Project
