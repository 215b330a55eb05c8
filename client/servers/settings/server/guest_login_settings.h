#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/base/util/text/wildcard.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

enum class GuestUIHookType : std::int32_t {
    ButtonRestricted,  ///< a guest may not press it
    ActivateWidget     ///< a guest sees it, or doesn't
};
std::vector<engine::EnumValue> EnumNames(GuestUIHookType*);

enum class AutoLoginBehaviourType : std::int32_t { None, Guest, Facebook };
std::vector<engine::EnumValue> EnumNames(AutoLoginBehaviourType*);

/// What holds for guests on the older screens. The path of the objects may hold "*" and "?".
struct GuestLoginUIHook : Record<GuestLoginUIHook> {
    std::string Path;
    GuestUIHookType HookType = GuestUIHookType::ActivateWidget;
    bool Active = true;

    static void Describe(ClassBuilder<GuestLoginUIHook>& type);
};

struct GuestLoginSettingsChangedEvent : BaseSettingsChangedEvent<class GuestLoginSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// How guests get into the game, and what they may do there.
class GuestLoginSettings : public SettingsGroup<GuestLoginSettings, GuestLoginSettingsChangedEvent> {
public:
    std::vector<GuestLoginUIHook> Hooks;
    bool EnableAdditionalProviders = true;
    bool EnableGuestButtonABTest = false;
    bool IsChatAvailable = false;
    bool ShowInitialLoginConfirmation = false;
    std::vector<AutoLoginBehaviourType> AutoLoginBehaviour;  ///< one for each group of players
    std::string LoginSceneBackgroundName;                    ///< a theme
    /// Of those above, once it was asked for: it stays until the settings change.
    mutable std::optional<AutoLoginBehaviourType> ChosenAutoLogin;

    /// The first of that type which means the widget with these names from the root down; none for most.
    const GuestLoginUIHook* FindHook(const std::string& widgetPath, GuestUIHookType type) const;
    bool IsButtonPermitted(const std::string& path) const { return !FindHook(path, GuestUIHookType::ButtonRestricted); }
    bool IsWidgetEnabled(const std::string& path) const;

    static void Describe(ClassBuilder<GuestLoginSettings>& type);
    void FromHash(const engine::Table& hash, bool dataOnly = false) override;

private:
    std::vector<Wildcard> matchers_;  ///< of the hooks
};

}  // namespace KestrowLib::Settings
