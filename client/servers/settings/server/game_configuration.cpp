/*
 * Ties the names under which settings arrive in a hash table to the members of the records for
 * addresses, outside services and login. Each Describe hands its builder pairs of a key and a
 * member pointer, and the list of GameConfiguration takes in the smaller records as fields of
 * their own. Of the records here, only NotificationsConfiguration adds a step to the reading: it
 * fills a language list that came out empty.
 */
#include "client/servers/settings/server/game_configuration.h"

#include "client/base/core/neighbours/i_locales.h"

namespace KestrowLib::Settings {

void NotificationsConfiguration::FromHash(const engine::Table& hash, bool dataOnly) {
    // The base has to read first, as the test below judges what the hash left in KnownLangs.
    Record::FromHash(hash, dataOnly);
    // A list that was sent empty counts the same as one that wasn't sent. With "en" and "de" in
    // the list the string tables aren't asked at all.
    if (KnownLangs.empty()) KnownLangs = ILocales::Current().NotificationLocales();
}

void NotificationsConfiguration::Describe(ClassBuilder<NotificationsConfiguration>& type) {
    type.Field("always_enabled", &NotificationsConfiguration::AlwaysEnabled)
        .Field("in_app_enabled", &NotificationsConfiguration::InAppEnabled)
        .Field("known_langs", &NotificationsConfiguration::KnownLangs);
}

void ReporterConfiguration::Describe(ClassBuilder<ReporterConfiguration>& type) {
    type.Field("enabled", &ReporterConfiguration::Enabled).Field("log_lines", &ReporterConfiguration::LogLines);
}

void VideoAdsConfiguration::Describe(ClassBuilder<VideoAdsConfiguration>& type) {
    type.Field("init", &VideoAdsConfiguration::Init)
        .Field("game_id", &VideoAdsConfiguration::GameId)
        .Field("test_mode", &VideoAdsConfiguration::TestMode);
}

void FacebookPermissionConfiguration::Describe(ClassBuilder<FacebookPermissionConfiguration>& type) {
    type.Field("scope", &FacebookPermissionConfiguration::Scope)
        .Field("enabled", &FacebookPermissionConfiguration::Enabled);
}

void FacebookConfiguration::Describe(ClassBuilder<FacebookConfiguration>& type) {
    type.Field("permissions.read", &FacebookConfiguration::ReadPermissions)
        .Field("permissions.publish", &FacebookConfiguration::PublishPermissions);
}

GameConfiguration::GameConfiguration() = default;

void GameConfiguration::Describe(ClassBuilder<GameConfiguration>& type) {
    using Self = GameConfiguration;
    // The sender knows the key, not the member: a member can be renamed freely, while a changed
    // key no longer meets the one that is sent.
    type.Field("hostroutes", &Self::HostRoutes)
        .Field("static_content_server_url", &Self::StaticContentServerUrl)
        .Field("static_content_addressables_url", &Self::StaticContentAddressablesUrl)
        .Field("item_store_server_url", &Self::ItemStoreServerUrl)
        .Field("avatar_api_url", &Self::AvatarApiUrl)
        .Field("zendesk_url", &Self::ZendeskUrl)
        .Field("microservices_url", &Self::MicroservicesUrl)
        .Field("microservices_temporal_pets_url", &Self::MicroservicesTemporalPetsUrl)
        .Field("use_temporal_microservices_pets_url", &Self::UseTemporalMicroservicesPetsUrl)
        .Field("store_currency_pack_images_url", &Self::StoreCurrencyPackImagesUrl)
        .Field("notifications", &Self::Notifications)
        .Field("reporter", &Self::Reporter)
        .Field("chat", &Self::Chat)
        .Field("video_ads", &Self::VideoAds)
        .Field("facebook", &Self::Facebook)
        .Field("auto_login_config", &Self::AutoLoginConfig)
        .Field("store_max_init_time", &Self::StoreMaxInitTime)
        .Field("load_initial_bundle_in_entry", &Self::LoadInitialBundleInEntry);
}

}  // namespace KestrowLib::Settings
