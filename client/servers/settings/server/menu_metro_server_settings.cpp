/*
 * Decides whether a tile belongs in the menu for the present platform, scene and player, and binds
 * the keys of the menu's rows and tiles. IsValid joins the four checks below and stops at the
 * first that fails. The scene, the login and the game client are looked up anew at each call, so
 * an answer holds only for that moment. Enabled takes no part in these checks.
 */
#include "client/servers/settings/server/menu_metro_server_settings.h"

#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/util/text/string_extensions.h"
#include "engine/culture/culture.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

// The invariant culture keeps the result the same on every device; under Turkish rules "I" would
// turn into a dotless letter and the name would no longer match.
std::string MetroPropertiesCellHash::ElementName() const { return engine::Culture::Invariant().ToLower(Name); }

bool MetroPropertiesCellHash::IsPlatformValid() const {
    // Any other platform, an empty one included, hides the tile.
    return EqualsIgnoreCase(Platform, "all") || EqualsIgnoreCase(Platform, "mobile");
}

bool MetroPropertiesCellHash::IsValidScene() const {
    // Without a scene even a tile for "all" is refused, and Current isn't called.
    if (!ICurrentScene::HasCurrent()) return false;
    const ICurrentScene& scene = ICurrentScene::Current();
    return Scene == "all" || (Scene == "lobby" && scene.IsLobby()) || (Scene == "game" && scene.IsGame());
}

bool MetroPropertiesCellHash::IsGuestValid() const {
    if (Guest == GuestOption::None) return true;
    const ILoginState& login = ILoginState::Current();
    // From here on the tile is for members only.
    if (Guest == GuestOption::GuestOnly) return login.IsGuest();
    // A member without a valid token sees a NotForGuest tile but not a NotForGuestValidToken one;
    // the token is asked for only in the latter case.
    return !login.IsGuest() && (Guest == GuestOption::NotForGuest || login.HasValidToken());
}

// The game client is asked only about tiles marked for administrators.
bool MetroPropertiesCellHash::IsAdminValid() const { return !Admin || IGameClient::Current().IsPlayerAdmin(); }

void MetroPropertiesCellHash::Describe(ClassBuilder<MetroPropertiesCellHash>& type) {
    using Self = MetroPropertiesCellHash;
    type.Field("name", &Self::Name)
        .Field("platform", &Self::Platform)
        .Field("scene", &Self::Scene)
        .Field("admin", &Self::Admin)
        .Field("guest", &Self::Guest)
        .Field("column_size", &Self::ColumnSize)
        .Field("row_size", &Self::RowSize)
        .Field("title", &Self::Title)
        .Field("type", &Self::Type)
        .Field("default_value", &Self::DefaultValue)
        .Field("remote_resource", &Self::RemoteResource)
        .Field("has_notifications", &Self::HasNotifications)
        .Field("notification_type", &Self::NotificationType)
        .Field("external_image", &Self::ExternalImage)
        .Field("background", &Self::Background)
        .Field("has_sprite_band", &Self::HasSpriteBand)
        .Field("link", &Self::Link)
        .Field("enabled", &Self::Enabled)
        .Field("decision_point", &Self::DecisionPoint);
}

void MetroPropertiesRowHash::Describe(ClassBuilder<MetroPropertiesRowHash>& type) {
    type.Field("elements", &MetroPropertiesRowHash::Elements);
}

void MenuMetroServerSettings::Describe(ClassBuilder<MenuMetroServerSettings>& type) {
    type.With(NameAttribute("menu_metro"))
        .With(SettingAttribute())
        .Field("version", &MenuMetroServerSettings::Version)
        .Field("rows", &MenuMetroServerSettings::Rows);
}

}  // namespace KestrowLib::Settings
