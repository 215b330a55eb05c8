/*
 * Ties the names under which the analytics settings arrive to the members that hold them. Each
 * Describe handles one type, and they nest: the group describes its providers and hooks, whose own
 * types describe what is inside them. The strings belong to the format of the data, so a member
 * can be renamed freely, but a string only together with whatever writes the data.
 */
#include "client/settings/server/analytics_server_settings.h"

namespace Kestrow::SDK::Analytics::Settings {

void AnalyticsProviderSettings::Describe(ClassBuilder<AnalyticsProviderSettings>& type) {
    type.Field("enabled", &AnalyticsProviderSettings::Enabled);
}

void PlayerAnalyticsKeysHash::Describe(ClassBuilder<PlayerAnalyticsKeysHash>& type) {
    type.Field("prod", &PlayerAnalyticsKeysHash::Production).Field("dev", &PlayerAnalyticsKeysHash::Development);
}

// Base brings the "enabled" of AnalyticsProviderSettings along, so it isn't listed again here.
void PlayerAnalyticsProviderSettings::Describe(ClassBuilder<PlayerAnalyticsProviderSettings>& type) {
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

// Each provider has a switch of its own. With "enabled" set to true under "attribution" alone,
// Attribution.Enabled is true while the other two keep their false.
void AnalyticsProviders::Describe(ClassBuilder<AnalyticsProviders>& type) {
    type.Field("playeranalytics", &AnalyticsProviders::PlayerAnalytics)
        .Field("pinpointer", &AnalyticsProviders::Pinpointer)
        .Field("attribution", &AnalyticsProviders::Attribution);
}

void AnalyticHook::Describe(ClassBuilder<AnalyticHook>& type) {
    type.Field("path", &AnalyticHook::Path).Field("active", &AnalyticHook::Active);
}

void AnalyticsServerSettings::Describe(ClassBuilder<AnalyticsServerSettings>& type) {
    type.With(NameAttribute("analytics"))
        .With(SettingAttribute())
        .Field("enabled", &AnalyticsServerSettings::Enabled)
        .Field("providers", &AnalyticsServerSettings::Providers)
        .Field("hooks", &AnalyticsServerSettings::Hooks);
}

}  // namespace Kestrow::SDK::Analytics::Settings
