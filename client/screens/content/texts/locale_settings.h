#pragma once

#include <string>
#include <vector>

#include "client/servers/settings/i_locale_settings.h"
#include "client/servers/settings/project/project_settings_group.h"

namespace KestrowLib::Settings::Project {

/// A string table of this game: a packaged file for each culture, and the same at the translation service.
class LocaleFile : public Kestrow::SDK::Serialization::Record<LocaleFile> {
public:
    static void Describe(ClassBuilder<LocaleFile>& type);

    /// Its place in the list of the project.
    int LocaleIndex() const { return localeIndex_; }
    void SetLocaleIndex(int index) { localeIndex_ = index; }

    /// "texts/game"; the packaged files add "_" and their culture to it.
    std::string GetLocalFilePath() const;
    /// What the stored copy is known by.
    std::string GetCachePrefKey() const { return GetLocalFilePath(); }
    /// At the translation service: the table, and when it was last changed.
    std::string GetRemoteFilePath(const std::string& culture) const { return RemotePath(culture, ".properties"); }
    std::string GetRemoteFileUpdatePath(const std::string& culture) const { return RemotePath(culture, "/lastUpdate"); }

    const std::string& BasePath() const { return basePath_; }
    const std::string& Category() const { return category_; }
    const std::string& SubCaterogy() const { return subCaterogy_; }

private:
    std::string RemotePath(const std::string& culture, const char* ending) const;

    std::string file_, basePath_;
    std::string category_, subCaterogy_;
    int localeIndex_ = 0;
};

class LocaleSettings;
struct LocaleSettingsChangedEvent : BaseSettingsChangedEvent<LocaleSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The cultures that this game may use, and its string tables.
class LocaleSettings : public ProjectSettingsGroup<LocaleSettings, LocaleSettingsChangedEvent>, public ILocaleSettings {
public:
    static void Describe(ClassBuilder<LocaleSettings>& type);
    using ProjectSettingsGroup::Current;

    std::string FallbackLocaleCode() const override { return fallbackLocaleCode_; }
    std::string FallbackLangCultureName() const override { return fallbackLangCultureName_; }
    std::string ValidateCulture(const std::string& culture) const override;
    /// Looks for an allowed culture that begins with the code.
    std::string ValidateLocaleCode(const std::string& localeCode) const override;

    /// Copies: whoever asks may change theirs.
    std::vector<LocaleFile> Files() const { return files_; }
    /// The cultures that may be chosen and exist; empty when every one may be.
    const std::vector<std::string>& AllowedCultures() const { return allowedCulturesCache_; }

    ISettingsGroup& Initialize(ISettingsDefinition& definition) override;
    void Deserialize(const engine::Table& hash) override;

private:
    std::vector<std::string> allowedCultures_;
    std::string fallbackLocaleCode_, fallbackLangCultureName_;
    std::vector<LocaleFile> files_;
    std::vector<std::string> allowedCulturesCache_;
};

}  // namespace KestrowLib::Settings::Project
