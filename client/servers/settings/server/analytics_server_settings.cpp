/*
 * Maps the analytics settings of the server to records and decides which places in the game report
 * events. Deserialize reads the hooks, removes repeated paths and forgets old answers.
 * IsPathEnabled then asks FindPriorityHook once for each new path and keeps the result in
 * answers_, so the hooks aren't matched again until the next Deserialize.
 */
#include "client/servers/settings/server/analytics_server_settings.h"

#include <algorithm>

#include "client/base/util/text/wildcard.h"

namespace Kestrow::SDK::Analytics::Settings {

void AnalyticsProviderSettings::Describe(ClassBuilder<AnalyticsProviderSettings>& type) {
    type.Field("enabled", &AnalyticsProviderSettings::Enabled);
}

void PlayerAnalyticsKeysHash::Describe(ClassBuilder<PlayerAnalyticsKeysHash>& type) {
    type.Field("prod", &PlayerAnalyticsKeysHash::Production).Field("dev", &PlayerAnalyticsKeysHash::Development);
}

void PlayerAnalyticsProviderSettings::Describe(ClassBuilder<PlayerAnalyticsProviderSettings>& type) {
    // The base brings in "enabled", so it lies beside the provider's own keys.
    type.Base<AnalyticsProviderSettings>()
        .Field("collect_url", &PlayerAnalyticsProviderSettings::CollectUrl)
        .Field("engage_url", &PlayerAnalyticsProviderSettings::EngageUrl)
        .Field("keys", &PlayerAnalyticsProviderSettings::Keys);
}

void PinpointerProviderSettings::Describe(ClassBuilder<PinpointerProviderSettings>& type) {
    type.Base<AnalyticsProviderSettings>()
        .Field("apple_developer_id", &PinpointerProviderSettings::AppleDeveloperId)
        .Field("app_store_id", &PinpointerProviderSettings::AppStoreId);
}

void AttributionProviderSettings::Describe(ClassBuilder<AttributionProviderSettings>& type) {
    type.Base<AnalyticsProviderSettings>().Field("app_id", &AttributionProviderSettings::AppId);
}

void AnalyticsProviders::Describe(ClassBuilder<AnalyticsProviders>& type) {
    type.Field("playeranalytics", &AnalyticsProviders::PlayerAnalytics)
        .Field("pinpointer", &AnalyticsProviders::Pinpointer)
        .Field("attribution", &AnalyticsProviders::Attribution);
}

void AnalyticHook::Describe(ClassBuilder<AnalyticHook>& type) {
    type.Field("path", &AnalyticHook::Path).Field("active", &AnalyticHook::Active);
}

// The hook's Path is the pattern and the argument is the plain text; they can't be swapped.
bool AnalyticHook::IsMatch(const std::string& path) const {
    return KestrowLib::Wildcard(Path, engine::RegexOptions::IgnoreCase).IsMatch(path);
}

void AnalyticsServerSettings::Describe(ClassBuilder<AnalyticsServerSettings>& type) {
    type.With(NameAttribute("analytics"))
        .With(SettingAttribute())
        .Field("enabled", &AnalyticsServerSettings::Enabled)
        .Field("providers", &AnalyticsServerSettings::Providers)
        .Field("hooks", &AnalyticsServerSettings::Hooks);
}

void AnalyticsServerSettings::Deserialize(const engine::Table& hash) {
    // The base must fill Hooks first, as the steps below work on the new list.
    SettingsGroup::Deserialize(hash);
    // The old answers came from the old hooks and may no longer hold.
    answers_.clear();
    std::vector<AnalyticHook> unique;
    for (const AnalyticHook& hook : Hooks) {
        // Compares letter by letter, unlike IsMatch: "Shop" and "shop" both stay. Of "a" on, "b"
        // off, "a" off, the first two remain, in that order.
        const auto isSame = [&hook](const AnalyticHook& earlier) { return earlier.Path == hook.Path; };
        if (std::none_of(unique.begin(), unique.end(), isSame)) unique.push_back(hook);
    }
    Hooks = std::move(unique);
}

bool AnalyticsServerSettings::IsPathEnabled(const std::string& path, KestrowLib::UIType type) {
    using KestrowLib::UIType;
    static constexpr UIType AvoidPathBlock[] = {UIType::CAMPAIGN, UIType::UNLOCK, UIType::TUTORIAL, UIType::TUTORIAL_V2,
                                                UIType::GAME_EVENT};
    const bool isAlwaysWanted =
        std::find(std::begin(AvoidPathBlock), std::end(AvoidPathBlock), type) != std::end(AvoidPathBlock);
    // These cases return before the cache is touched. That lets answers_ use the path alone as its
    // key, although the type matters too.
    if (!Instance() || path.empty() || isAlwaysWanted) return true;
    // Adds false for a new path and leaves a known one as it is; isNew tells which happened.
    const auto [answer, isNew] = Instance()->answers_.try_emplace(path);
    if (isNew) {
        const AnalyticHook* const hook = FindPriorityHook(path);
        // A path without a hook is off, and that answer is kept as well.
        answer->second = hook && hook->Active;
    }
    return answer->second;
}

const AnalyticHook* AnalyticsServerSettings::FindPriorityHook(const std::string& path) {
    if (!Instance() || path.empty()) return nullptr;
    const auto& hooks = Instance()->Hooks;
    const auto last = std::find_if(hooks.rbegin(), hooks.rend(), [&](const auto& hook) { return hook.IsMatch(path); });
    // Points into Hooks, so the result is valid only until that list changes.
    return last == hooks.rend() ? nullptr : &*last;
}

}  // namespace Kestrow::SDK::Analytics::Settings
