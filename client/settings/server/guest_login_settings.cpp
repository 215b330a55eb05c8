/*
 * Ties the guest login settings and their two enums to the names used in the data. The group
 * describes its hooks through GuestLoginUIHook.
 */
#include "client/settings/server/guest_login_settings.h"

namespace KestrowLib::Settings {

// The pointer is never read; its type alone picks the overload. The numbers are written out by
// hand and have to match the order in the enum, so a new enumerator needs an entry here as well.
std::vector<engine::EnumValue> EnumNames(GuestUIHookType*) { return {{"ButtonRestricted", 0}, {"ActivateWidget", 1}}; }
std::vector<engine::EnumValue> EnumNames(AutoLoginBehaviourType*) {
    return {{"None", 0}, {"Guest", 1}, {"Facebook", 2}};
}

void GuestLoginUIHook::Describe(ClassBuilder<GuestLoginUIHook>& type) {
    type.Field("path", &GuestLoginUIHook::Path)
        .Field("hookType", &GuestLoginUIHook::HookType)
        .Field("active", &GuestLoginUIHook::Active);
}

// The names don't follow from the members: IsChatAvailable, for one, is read from
// "chat_available".
void GuestLoginSettings::Describe(ClassBuilder<GuestLoginSettings>& type) {
    using Self = GuestLoginSettings;
    type.With(NameAttribute("guest_login"))
        .With(SettingAttribute())
        .Field("hooks", &Self::Hooks)
        .Field("enable_additional_providers", &Self::EnableAdditionalProviders)
        .Field("enable_guest_button_abtest", &Self::EnableGuestButtonABTest)
        .Field("chat_available", &Self::IsChatAvailable)
        .Field("show_initial_login_confirmation", &Self::ShowInitialLoginConfirmation)
        .Field("auto_login_behaviour", &Self::AutoLoginBehaviour)
        .Field("login_scene_background_name", &Self::LoginSceneBackgroundName);
}

}  // namespace KestrowLib::Settings
