/*
 * Lists the categories of KWLog and builds the preinstalled profiles from them. GetCategories()
 * makes one item per enumerator, and CreateProfiles() runs that list through a different filter
 * for each profile: the default mark, everything, nothing, or the words of a subject. Nothing here
 * switches a category on; a profile only carries the ids.
 */
#include "client/base/core/diagnostics/log_profiles.h"

#include <algorithm>
#include <set>
#include <string_view>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"

namespace KestrowLib {
namespace {

using enum CommonLogCategories;

// Feeds LogCatItem::Enabled and through it the "Default" profile; KWLog itself doesn't read it. It
// is filled during static initialization, so GetCategories() mustn't be called from a static
// initializer in another source file.
const std::set<CommonLogCategories> EnabledByDefault = {
    Core,
    Editor,
    Builder,
    ArtifactBuilder,
    CIS,
    GlobalProperties,
    Campaigns,
    GameController,
    GameClient,
    Store,
    Connection,
    Auth,
    AccountKitAuth,
    GooglePlayAuth,
    KestrowAuth,
    Credentials,
    Facebook,
    FacebookAuth,
    LocalesStartup,
    LocaleEditor,
    UINotifications,
    HTTP,
    GameServer,
    Advertising,
    GlobalEventManager,
    Traveler,
    Admin,
    WebView,
    Settings,
    ScriptProfiler,
};

/// A profile for a subject holds the categories whose id contains one of the words.
const struct {
    const char* name;
    // Compared with the whole id, without regard to case. "Auth" therefore also takes
    // "kestrowlib.commonlogcategories.googleplayauth", and a word found in the common prefix, such
    // as "Common", would take every category.
    std::vector<std::string_view> words;
} Subjects[] = {
    {"Advertising", {"Advertising", "Integrations", "WebView"}},
    {"GameServer", {"GameServer"}},
    {"HTTP", {"HTTP", "RESTClient"}},
    {"Auth", {"HTTP", "RESTClient", "Auth", "GameServer", "Connection", "Credentials"}},
    {"Settings", {"Settings"}},
    {"UserSettings", {"UserSettings", "Settings"}},
    {"UI", {"UI"}},
    {"Campaigns", {"Campaigns", "Traveler", "HTTP", "RESTClient", "WebView"}},
};

template <class Wanted>
LogProfile Preinstalled(const char* name, const std::vector<LogCatItem>& items, Wanted wanted) {
    // The last value marks the profile as preinstalled; its ids keep the order of `items`.
    LogProfile profile{name, {}, true};
    for (const LogCatItem& item : items)
        if (wanted(item)) profile.logItems.push_back(item.Category);
    return profile;
}

}  // namespace

void LogCatItem::Describe(ClassBuilder<LogCatItem>& type) {
    type.Field("Enabled", &LogCatItem::Enabled)
        .Field("FriendlyName", &LogCatItem::FriendlyName)
        .Field("Category", &LogCatItem::Category);
}

void CommonLogCatProvider::Describe(engine::ClassBuilder<CommonLogCatProvider>& type) {
    // Ties the class to the interface by which profile providers are looked up.
    type.Implements<ILogProfileProvider>();
}

std::vector<LogCatItem> CommonLogCatProvider::GetCategories() {
    std::vector<LogCatItem> items;
    for (const engine::EnumValue& value : EnumNames(static_cast<CommonLogCategories*>(nullptr))) {
        const auto category = CommonLogCategories(value.number);
        LogCatItem& item = items.emplace_back();
        item.Enabled = EnabledByDefault.contains(category);
        item.FriendlyName = value.name;
        // ToLogHash() yields the same id that KWLog compares with, so it can go straight to
        // EnableLogCat().
        item.Category = KWLog::ToLogHash(category);
    }
    return items;
}

std::vector<LogProfile> CommonLogCatProvider::CreateProfiles() {
    const std::vector<LogCatItem> items = GetCategories();
    std::vector<LogProfile> profiles = {
        Preinstalled("Default", items, [](const LogCatItem& item) { return item.Enabled; }),
        Preinstalled("All", items, [](const LogCatItem&) { return true; }),
        Preinstalled("None", items, [](const LogCatItem&) { return false; }),
    };
    for (const auto& [name, words] : Subjects) {
        // The filter runs before Preinstalled() returns, while `words` still refers to the current
        // subject.
        profiles.push_back(Preinstalled(name, items, [&](const LogCatItem& item) {
            return std::any_of(words.begin(), words.end(), [&](std::string_view word) {
                return Extensions::MiscExt::ContainsIgnoreCase(item.Category, word);
            });
        }));
    }
    return profiles;
}

}  // namespace KestrowLib
