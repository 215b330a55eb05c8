#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/settings/settings_group.h"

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

    static void Describe(ClassBuilder<GuestLoginSettings>& type);
};

}  // namespace KestrowLib::Settings
