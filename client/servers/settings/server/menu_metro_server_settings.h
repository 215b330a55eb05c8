#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// To whom a tile is shown.
enum class GuestOption : std::int32_t { None, GuestOnly, NotForGuest, NotForGuestValidToken };
inline auto EnumNames(GuestOption*) {
    return std::vector<engine::EnumValue>{
        {"None", 0}, {"GuestOnly", 1}, {"NotForGuest", 2}, {"NotForGuestValidToken", 3}};
}

/// A tile of the older menu.
struct MetroPropertiesCellHash : Record<MetroPropertiesCellHash> {
    std::string Name;  ///< what the tile opens or switches
    std::string Platform = "all";
    std::string Scene = "all";  ///< "lobby", "game"
    bool Admin = false;         ///< for administrators only
    GuestOption Guest = GuestOption::None;
    std::int32_t ColumnSize = 1, RowSize = 1;
    std::string Title;  ///< its key in the string tables
    /// "checkbox", "popup", "knock_campaign", "zendesk", "minigame", "link_store", "widget" or "action"
    std::string Type;
    std::string DefaultValue;
    std::string RemoteResource;
    bool HasNotifications = false;
    std::string NotificationType;
    std::string ExternalImage;
    std::string Background = "blue";
    bool HasSpriteBand = false;
    std::string Link;
    bool Enabled = true;
    std::string DecisionPoint = "NONE";

    /// In small letters.
    std::string ElementName() const;

    /// Whether it belongs in the menu here, now and for this player.
    bool IsValid() const { return IsPlatformValid() && IsValidScene() && IsGuestValid() && IsAdminValid(); }
    bool IsPlatformValid() const;
    bool IsValidScene() const;
    bool IsGuestValid() const;
    bool IsAdminValid() const;

    static void Describe(ClassBuilder<MetroPropertiesCellHash>& type);
};

struct MetroPropertiesRowHash : Record<MetroPropertiesRowHash> {
    std::vector<MetroPropertiesCellHash> Elements;

    static void Describe(ClassBuilder<MetroPropertiesRowHash>& type);
};

struct MenuMetroSettingsChangedEvent : BaseSettingsChangedEvent<class MenuMetroServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class MenuMetroServerSettings : public SettingsGroup<MenuMetroServerSettings, MenuMetroSettingsChangedEvent> {
public:
    std::int32_t Version = 1;
    std::vector<MetroPropertiesRowHash> Rows;

    static void Describe(ClassBuilder<MenuMetroServerSettings>& type);
};

}  // namespace KestrowLib::Settings
