#include "client/screens/content/texts/locales.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "client/screens/content/texts/locale_codes.h"
#include "client/screens/content/texts/properties_parser.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/prefs.h"
#include "engine/assets/packaged_files.h"
#include "engine/culture/composite_format.h"
#include "engine/culture/number_text.h"
#include "engine/culture/plural_form.h"
#include "engine/culture/regex.h"
#include "engine/culture/unicode.h"
#include "engine/files/preferences.h"
#include "engine/text/text_direction.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;

constexpr const char* LastUpdateKey = "__last_update__";
constexpr int RequestSeconds = 30;

engine::Preferences& EnginePreferences() { return engine::Application::Current().Get<engine::Preferences>(); }

std::string Normalised(std::string_view key) {
    const std::size_t start = key.find_first_not_of(Locales::TRIM_CHARS);
    if (start == std::string_view::npos) return {};
    key = key.substr(start, key.find_last_not_of(Locales::TRIM_CHARS) - start + 1);
    return engine::Culture::Invariant().ToLower(key);
}

std::string DeviceLocale() {
    std::string name = engine::Culture::Current().Name();
    std::ranges::replace(name, '-', '_');
    return name;
}

/// A text that tells how many there are has one entry for each form that the language has, "Shop.Coins[one]" and
/// "Shop.Coins[few]" beside "Shop.Coins" for all other numbers. The first number that the text is given chooses.
std::string KeyFor(std::string_view key, const engine::ValueList& arguments, const engine::Culture& culture) {
    const auto number = std::ranges::find_if(arguments, &engine::Value::IsNumber);
    return Normalised(key) + (number == arguments.end() ? "" : "[" + engine::PluralForm(culture, *number) + "]");
}

/// With a text go the forms that the older table had for other numbers.
void Overwrite(engine::Table& table, const engine::Table& entries) {
    std::vector<std::string> outdated;
    for (const auto& [key, text] : table)
        if (const std::size_t form = key.find('['); form != key.npos && entries.Find(key.substr(0, form)))
            outdated.push_back(key);
    for (const std::string& key : outdated) table.Remove(key);
    for (const auto& [key, text] : entries) table.Set(key, text);
}

/// Empty when these are texts.
std::string ProblemOf(const WebResponse& response) {
    if (response.HasError()) return response.DisplayError();
    return response.IsWebPage() ? "The server answered with a web page" : "";
}

std::string CacheKey(const char* pattern, const Settings::Project::LocaleFile& file) {
    return Fmt(pattern, file.GetCachePrefKey());
}

}  // namespace

void Locales::Initialize() {
    Singleton<Locales>::Initialize();
    ILocales::SetCurrent(this);
}

void Locales::InitLocales() {
    const std::int32_t version = IProjectSettings::Current().GetGameVersion();
    if (version != EnginePreferences().GetInt(LOCALE_VERSION_PREF, -1)) {
        ClearDicts();
        ClearPrefs();
        EnginePreferences().Set(LOCALE_VERSION_PREF, version);
    }
    FetchConfig();
    localizations_.emplace();
    rawLocalizations_.clear();
    missed_.clear();
    again_.Settle();
    LoadDeviceLocales();
    for (const LocaleFile& file : localeList_) CheckLocale(file);
}

void Locales::ReloadLocales(const std::string& culture) {
    if (!culture.empty()) {
        SetCulture(culture);
        EnginePreferences().Set(LOCALE_CURRENT_PREF, culture);
    }
    ClearPrefs();
    ClearDicts();
    InitLocales();
    OnLocalesUpdated.InvokeSafe(localeCode_);  // what is on the screen follows at once, not with the next scene
}

void Locales::ClearPrefs() {
    for (const LocaleFile& file : GetLocaleList()) {
        Prefs::DeleteKey(CacheKey(LOCALE_CACHE_CONTENT_PREF, file));
        Prefs::DeleteKey(CacheKey(LOCALE_CACHE_UPDATE_PREF, file));
    }
    Prefs::DeleteKey(LOCALE_VERSION_PREF);
}

void Locales::ClearDicts() {
    localizations_.reset();
    rawLocalizations_.clear();
}

// The culture.

void Locales::FetchConfig() {
    const std::string systemLocale = LocaleCodes::ValidateCultureName(DeviceLocale());
    const std::string prevSystemLocale = EnginePreferences().GetText(LOCALE_DEVICE_PREF);
    KWLog::L(CommonLogCategories::Locales)(
        "Fetching locales config:\n- Previous system locale: {0}\n- Current system locale: {1}", prevSystemLocale,
        systemLocale);
    if (prevSystemLocale != systemLocale) {
        EnginePreferences().Set(LOCALE_DEVICE_PREF, systemLocale);
        if (!prevSystemLocale.empty()) {
            ClearPrefs();
            ClearDicts();
        }
    }
    SetCulture(LocaleCodes::ValidateCultureName(EnginePreferences().GetText(LOCALE_CURRENT_PREF, systemLocale)));
    cultureList_ = LocaleCodes::GetCulturePriorityList(localeCultureCode_);
    KWLog::L(CommonLogCategories::LocalesStartup)("Fetching locales config ended: {0} [{1}]", localeCode_,
                                                  localeCultureCode_);
    localeList_ = GetLocaleList();
}

void Locales::SetCulture(const std::string& culture) {
    localeCultureCode_ = culture;
    localeCode_ = LocaleCodes::LocaleCode(culture);
    ci_ = LocaleCodes::LanguageCultureInfo(culture);
}

std::vector<Settings::Project::LocaleFile> Locales::GetLocaleList() {
    std::vector<LocaleFile> files = Settings::Project::LocaleSettings::Current().Files();
    if (files.empty())
        KWLog::E(CommonLogCategories::Locales)(
            "Current ProjectSettings does not have any locale file settings set! Missing a GameConfig update?");
    for (std::size_t i = 0; i < files.size(); ++i) files[i].SetLocaleIndex(int(i));
    return files;
}

// The tables on this device.

void Locales::LoadDeviceLocales() {
    rawLocalizations_.resize(localeList_.size());
    for (const LocaleFile& file : localeList_) {
        if (UseCachedLocales(file, false)) continue;
        TableOf(file) = GetDeviceLocale(file);
        if (LastUpdate(file) > 0) StoreCopy(file);
    }
    NotifyLocalesUpdated(false);
}

bool Locales::UseCachedLocales(const LocaleFile& file, bool update) {
    KWLog::L(CommonLogCategories::Locales)("'{0}' Using Cached locales", file.GetCachePrefKey());
    return UpdateLocaleContent(file, Prefs::Get(CacheKey(LOCALE_CACHE_CONTENT_PREF, file), ""), update);
}

bool Locales::UpdateLocaleContent(const LocaleFile& file, const std::string& content, bool update) {
    if (content.empty()) return false;
    engine::Table table = GetDeviceLocale(file);
    Overwrite(table, JavaPropertiesParser::ToDiccionary(content, TRIM_CHARS, true));
    TableOf(file) = std::move(table);
    if (update) NotifyLocalesUpdated(true);
    return true;
}

engine::Table Locales::GetDeviceLocale(const LocaleFile& file) const {
    engine::Table table;
    for (const std::string& culture : cultureList_) LoadLocaleFile(file.GetLocalFilePath(), culture, table);
    return table;
}

void Locales::LoadLocaleFile(const std::string& localFilePath, const std::string& culture, engine::Table& table) {
    const std::string name = localFilePath + "_" + culture;
    const auto text = engine::ReadPackagedFile(IRedirector::Current().Redirect(name) + ".properties");
    if (!text) {
        KWLog::L(CommonLogCategories::Locales)("Missing local file {0} [{1}]", culture, name);
        return;
    }
    KWLog::L(CommonLogCategories::Locales)("Loading local file {0} [{1}]", culture, name);
    Overwrite(table, JavaPropertiesParser::ToDiccionary(*text, TRIM_CHARS, true));
}

void Locales::NotifyLocalesUpdated(bool raise) {
    // Not emptied before: a text that a newer table no longer has may still be on the screen.
    for (const engine::Table& table : rawLocalizations_) Overwrite(*localizations_, table);
    if (raise) OnLocalesUpdated.InvokeSafe(localeCode_);
}

std::int64_t Locales::LastUpdate(const LocaleFile& file) {
    const auto* text = std::as_const(TableOf(file))[LastUpdateKey].If<std::string>();
    return text ? engine::ParseInt64(*text).value_or(0) : 0;
}

void Locales::StoreCopy(const LocaleFile& file) {
    if (const std::int64_t time = LastUpdate(file); time > 0)
        Prefs::Set(CacheKey(LOCALE_CACHE_UPDATE_PREF, file), time);
    Prefs::Set(CacheKey(LOCALE_CACHE_CONTENT_PREF, file), GetRawLocaleContent(file));
}

std::string Locales::GetRawLocaleContent(const LocaleFile& file) {
    std::string content;
    for (const auto& [key, value] : TableOf(file)) {
        content += key + "=";
        for (const char c : *value.If<std::string>()) c == '\n' ? content += "\\n" : content += c;
        content += '\n';
    }
    return content;
}

// Newer ones.

void Locales::CheckLocale(const LocaleFile& file) {
    if (IProjectSettings::Current().GetGameHost().empty()) return;
    const std::string url = file.GetRemoteFileUpdatePath(localeCultureCode_);
    const auto onAnswer = [this, file, url, culture = localeCultureCode_](const WebResponse& response) {
        if (!IsCurrent(culture)) return;
        if (const std::string problem = ProblemOf(response); !problem.empty()) {
            KWLog::E(CommonLogCategories::Locales)("Error CheckingLastUpdate locale lastUpdate: {0}\n-{1}", url,
                                                   problem);
            Miss(file);
            UseCachedLocales(file, true);
            return;
        }
        const std::int64_t onServer = engine::ParseInt64(engine::Trim(response.Data())).value_or(0);
        const std::int64_t onDevice = Prefs::Get<std::int64_t>(CacheKey(LOCALE_CACHE_UPDATE_PREF, file), 0);
        if (onDevice >= onServer) {
            KWLog::L(CommonLogCategories::Locales)("'{0}' Current cache is valid, no need to download new locales.",
                                                   url);
            return;
        }
        KWLog::L(CommonLogCategories::Locales)(
            "'{0}' Server locales has been updated, serverLU: {1} - deviceLU: {2}. Starting download.", url, onServer,
            onDevice);
        DownloadNewLocales(file);
    };
    HTTPClient::GetStatic(url, {*this, onAnswer}, RequestSeconds);
}

void Locales::DownloadNewLocales(const LocaleFile& file) {
    const std::string url = file.GetRemoteFilePath(localeCultureCode_);
    KWLog::L(CommonLogCategories::Locales)("'{0}' Downloading new locales.", url);
    const auto onAnswer = [this, file, culture = localeCultureCode_](const WebResponse& response) {
        if (!IsCurrent(culture)) return;
        const std::string problem = ProblemOf(response);
        if (problem.empty()) return DownloadedLocaleSuccess(response.Data(), file);
        KWLog::E(CommonLogCategories::Locales)("Download locale for file {0} failed with error {1}",
                                               file.GetCachePrefKey(), problem);
        Miss(file);
    };
    HTTPClient::GetStatic(url, {*this, onAnswer}, RequestSeconds);
}

/// The game may have started without a line. Some texts come only from the server, such as the rules' address.
void Locales::Miss(const LocaleFile& file) {
    missed_.push_back(file);
    again_.Later();
}

void Locales::CheckMissed() {
    for (const LocaleFile& file : std::exchange(missed_, {})) CheckLocale(file);
}

void Locales::DownloadedLocaleSuccess(const std::string& content, const LocaleFile& file) {
    KWLog::L(CommonLogCategories::Locales)("'{0}' Using downloaded locales", file.GetCachePrefKey());
    if (UpdateLocaleContent(file, content, true)) StoreCopy(file);
}

// Look-ups.

const std::string* Locales::Find(std::string_view key) const {
    const engine::Value* value = localizations_ ? localizations_->Find(Normalised(key)) : nullptr;
    return value ? value->If<std::string>() : nullptr;
}

/// A sentence that begins with a name keeps its own direction: an Arabic name would turn an English one around.
std::string Locales::Fill(const std::string& text, const engine::ValueList& arguments) const {
    using enum engine::TextDirection;
    const auto fill = [&](const engine::ValueList& values) {
        return engine::TryFormatText(ci_, text, values).value_or(text);
    };
    const auto directionOf = [](const std::string& words) { return engine::DirectionOf(engine::ToUtf16(words)); };
    const std::string filled = fill(arguments);
    if (!text.starts_with('{') || arguments.empty()) return filled;
    const engine::TextDirection own = directionOf(fill(engine::ValueList(arguments.size(), "")));
    if (own == Auto || own == directionOf(filled)) return filled;
    return (own == LeftToRight ? "\u200E" : "\u200F") + filled;
}

std::string Locales::GetDefault(std::string_view key, std::string_view defaultText,
                                const engine::ValueList& arguments) const {
    const std::string* text = Find(KeyFor(key, arguments, ci_));
    if (!text) text = Find(key);
    if (text) return Fill(*text, arguments);
    KWLog::L(CommonLogCategories::Locales)("Key not found: {0}", Normalised(key));
    return std::string(defaultText);
}

std::string Locales::GetRaw(std::string_view key) const {
    if (const std::string* text = Find(key)) return *text;
    KWLog::W(CommonLogCategories::Locales)("Key not found: {0}", Normalised(key));
    return Normalised(key);
}

bool Locales::TryGet(std::string_view key, std::string& text, const engine::ValueList& arguments) const {
    const std::string* found = Find(KeyFor(key, arguments, ci_));
    if (!found) found = Find(key);
    text = found ? Fill(*found, arguments) : "";
    return found;
}

bool Locales::TryGetStatic(std::string_view key, std::string& text, const engine::ValueList& arguments) {
    text.clear();
    return HasInstance() && Instance().TryGet(key, text, arguments);
}

bool Locales::HasKey(std::string_view key) const { return Find(key) != nullptr; }

std::vector<std::string> Locales::GetMatching(std::string_view regex) const {
    std::vector<std::string> texts;
    if (!localizations_) return texts;
    const engine::Regex pattern(regex, engine::RegexOptions::IgnoreCase);
    for (const auto& [key, text] : *localizations_)
        if (pattern.IsMatch(key)) texts.push_back(*text.If<std::string>());
    return texts;
}

std::string Locales::LocalizedGameNameKey(int gameId) {
    const std::string key = Fmt("Locales.Games.{0}", gameId);
    return Instance().GetDefault(key, key);
}

std::string Locales::LocalizedGameString(const std::string& gameName, const std::string& key) {
    const std::string fullKey = Fmt("Locales.Games.{0}.{1}", gameName, key);
    return Instance().GetDefault(fullKey, fullKey);
}

std::vector<std::string> Locales::NotificationLocales() const {
    return {std::begin(LocaleCodes::LocalesNotifications), std::end(LocaleCodes::LocalesNotifications)};
}

}  // namespace KestrowLib
