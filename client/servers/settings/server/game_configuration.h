/*
 * Holds the records for addresses, notifications, reports, video ads, Facebook and automatic
 * login, with the values that stand until a hash replaces them. GameConfiguration owns the others
 * by value, so copying it copies the whole tree and no part can be null. Each record passes itself
 * to Record as the template argument and lists its keys in a static Describe.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/server/chat_configuration.h"

namespace KestrowLib::Settings {

/// How the player is logged in without being asked.
enum class AutoLoginConfiguration : std::int32_t { All, FacebookOnly, FacebookOrGuest };
// The pointer is never read; its type alone picks the overload for this enum. The return type is
// deduced, so the body has to be visible wherever the function is used.
inline auto EnumNames(AutoLoginConfiguration*) {
    // The numbers repeat the order of the enumerators, so a new one in the middle shifts those
    // after it: FacebookOrGuest is 2 only as long as it stands third.
    return std::vector<engine::EnumValue>{{"All", 0}, {"FacebookOnly", 1}, {"FacebookOrGuest", 2}};
}

struct NotificationsConfiguration : Record<NotificationsConfiguration> {
    bool AlwaysEnabled = true;
    bool InAppEnabled = true;
    std::vector<std::string> KnownLangs;  ///< those of the string tables where the server names none

    // The languages are filled in here and not by the constructor, so a record that was never read
    // has an empty KnownLangs.
    void FromHash(const engine::Table& hash, bool dataOnly = false) override;
    static void Describe(ClassBuilder<NotificationsConfiguration>& type);
};

struct ReporterConfiguration : Record<ReporterConfiguration> {
    bool Enabled = false;
    std::int32_t LogLines = -1;

    static void Describe(ClassBuilder<ReporterConfiguration>& type);
};

struct VideoAdsConfiguration : Record<VideoAdsConfiguration> {
    bool Init = false;
    std::string GameId;
    bool TestMode = true;

    static void Describe(ClassBuilder<VideoAdsConfiguration>& type);
};

struct FacebookPermissionConfiguration : Record<FacebookPermissionConfiguration> {
    std::string Scope;
    bool Enabled = true;

    static void Describe(ClassBuilder<FacebookPermissionConfiguration>& type);
};

struct FacebookConfiguration : Record<FacebookConfiguration> {
    FacebookPermissionConfiguration ReadPermissions, PublishPermissions;

    static void Describe(ClassBuilder<FacebookConfiguration>& type);
};

/// Where things are, and how the outside services are set up.
struct GameConfiguration : Record<GameConfiguration> {
    GameConfiguration();

    engine::Table HostRoutes;
    std::string StaticContentServerUrl;
    std::string StaticContentAddressablesUrl;
    // The only address with a default, and a relative one: it names no host.
    std::string ItemStoreServerUrl = "html5/itemshop/index.html";
    std::string AvatarApiUrl;
    std::string ZendeskUrl;
    std::string MicroservicesUrl;
    std::string MicroservicesTemporalPetsUrl;
    bool UseTemporalMicroservicesPetsUrl = false;
    std::string StoreCurrencyPackImagesUrl;
    NotificationsConfiguration Notifications;
    ReporterConfiguration Reporter;
    ChatConfiguration Chat;
    VideoAdsConfiguration VideoAds;
    FacebookConfiguration Facebook;
    // Named explicitly because a zeroed value would mean All.
    AutoLoginConfiguration AutoLoginConfig = AutoLoginConfiguration::FacebookOnly;
    std::int32_t StoreMaxInitTime = 15;
    bool LoadInitialBundleInEntry = false;

    static void Describe(ClassBuilder<GameConfiguration>& type);
};

}  // namespace KestrowLib::Settings
