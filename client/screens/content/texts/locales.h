#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/base/core/behaviour/singleton.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/screens/content/texts/locale_settings.h"
#include "client/servers/net/requests/ask_again.h"

namespace KestrowLib {

class WebResponse;

/// The string tables of the player's language. What most of the game needs of them, and how a screen shows a text, is
/// told at ILocales; here is the rest.
///
/// The project settings list the tables. Each begins with the packaged texts of the culture, over those of the cultures
/// that it falls back to, and with the copy of what was fetched before over them. Then the translation service is asked
/// for newer ones, which replace them while the game runs. Of a key that several tables have, the last one counts.
///
/// Keys are looked up without regard to letter case and to blanks around them.
class Locales : public SingletonDefault<Locales>, public ILocales {
public:
    using ILocales::Get;

    static constexpr const char* LOCALE_VERSION_PREF = "game.locale.version";
    static constexpr const char* LOCALE_DEVICE_PREF = "game.locale.devicelocale";
    static constexpr const char* LOCALE_CURRENT_PREF = "game.locale.current";
    static constexpr const char* LOCALE_CACHE_CONTENT_PREF = "game.locale.cache.{0}.content";
    static constexpr const char* LOCALE_CACHE_UPDATE_PREF = "game.locale.cache.{0}.update";
    static constexpr std::string_view TRIM_CHARS = " \r";

    /// Builds the tables for the device's culture, or the one that the player chose, and asks for newer texts.
    void InitLocales();
    /// Switches to the culture for good: "ar_SA".
    void ReloadLocales(const std::string& culture);
    /// Forgets the stored copies of the tables.
    static void ClearPrefs();
    void ClearDicts();

    std::string Get(std::string_view key, const engine::ValueList& arguments = {}) const override {
        return GetDefault(key, key, arguments);
    }
    std::string GetDefault(std::string_view key, std::string_view defaultText,
                           const engine::ValueList& arguments = {}) const;
    /// With its numbered places as they are; the key in small letters when there is none.
    std::string GetRaw(std::string_view key) const;
    /// Without a line in the log when there is none.
    bool TryGet(std::string_view key, std::string& text, const engine::ValueList& arguments = {}) const;
    /// The same when there may be no tables yet.
    static bool TryGetStatic(std::string_view key, std::string& text, const engine::ValueList& arguments = {});
    bool HasKey(std::string_view key) const override;
    /// The texts of all keys in which the regular expression occurs, letter case aside.
    std::vector<std::string> GetMatching(std::string_view regex) const;

    /// Of values by culture, as servers send them, that of this culture or of the nearest one it falls back to.
    template <class T>
    T GetCultureValue(const std::map<std::string, T>& data, T defaultValue) const;

    static std::string LocalizedGameNameKey(int gameId);
    static std::string LocalizedGameString(const std::string& gameName, const std::string& key);
    static std::string LocalizedGameName(int gameId) { return LocalizedGameName(LocalizedGameNameKey(gameId)); }
    static std::string LocalizedGameName(const std::string& gameName) { return LocalizedGameString(gameName, "Name"); }

    std::string LocaleCode() const override { return localeCode_; }
    /// "es_ES".
    const std::string& LocaleCultureCode() const { return localeCultureCode_; }
    engine::Culture CI() const override { return ci_; }
    std::vector<std::string> NotificationLocales() const override;

protected:
    void Initialize() override;

private:
    using LocaleFile = Settings::Project::LocaleFile;

    void FetchConfig();
    void SetCulture(const std::string& culture);
    static std::vector<LocaleFile> GetLocaleList();

    void LoadDeviceLocales();
    bool UseCachedLocales(const LocaleFile& file, bool update);
    bool UpdateLocaleContent(const LocaleFile& file, const std::string& content, bool update);
    engine::Table GetDeviceLocale(const LocaleFile& file) const;
    static void LoadLocaleFile(const std::string& localFilePath, const std::string& culture, engine::Table& table);
    void NotifyLocalesUpdated(bool raise);

    void CheckLocale(const LocaleFile& file);
    void DownloadNewLocales(const LocaleFile& file);
    void DownloadedLocaleSuccess(const std::string& content, const LocaleFile& file);
    void Miss(const LocaleFile& file);
    void CheckMissed();
    /// Whether the tables are still those that the answer was asked for.
    bool IsCurrent(const std::string& culture) const { return localizations_ && culture == localeCultureCode_; }

    engine::Table& TableOf(const LocaleFile& file) { return rawLocalizations_.at(std::size_t(file.LocaleIndex())); }
    /// The time stamp inside the table; 0 without one.
    std::int64_t LastUpdate(const LocaleFile& file);
    /// Stores the table's copy, and its time stamp if it has one.
    void StoreCopy(const LocaleFile& file);
    std::string GetRawLocaleContent(const LocaleFile& file);

    const std::string* Find(std::string_view key) const;
    std::string Fill(const std::string& text, const engine::ValueList& arguments) const;

    std::string localeCode_, localeCultureCode_;
    engine::Culture ci_ = engine::Culture::Current();
    std::vector<std::string> cultureList_;  // the current one last
    std::vector<LocaleFile> localeList_;
    std::vector<engine::Table> rawLocalizations_;  // one for each file
    std::optional<engine::Table> localizations_;   // all of them together
    std::vector<LocaleFile> missed_;               // the server couldn't be asked for them
    AskAgain again_{engine::Delegate<void()>::Of<&Locales::CheckMissed>(this)};
};

template <class T>
T Locales::GetCultureValue(const std::map<std::string, T>& data, T defaultValue) const {
    for (auto culture = cultureList_.rbegin(); culture != cultureList_.rend(); ++culture)
        if (const auto found = data.find(*culture); found != data.end()) return found->second;
    const auto fallback = data.find(ILocaleSettings::Current().FallbackLangCultureName());
    return fallback == data.end() ? defaultValue : fallback->second;
}

}  // namespace KestrowLib
