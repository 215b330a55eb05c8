/*
 * Reads the guest rules and answers which of them applies to a widget. FromHash builds one matcher
 * for each hook, and FindHook walks both lists by the same index. Until the first FromHash there
 * are no matchers, so no hook is found.
 */
#include "client/servers/settings/server/guest_login_settings.h"

namespace KestrowLib::Settings {

std::vector<engine::EnumValue> EnumNames(GuestUIHookType*) { return {{"ButtonRestricted", 0}, {"ActivateWidget", 1}}; }
std::vector<engine::EnumValue> EnumNames(AutoLoginBehaviourType*) {
    return {{"None", 0}, {"Guest", 1}, {"Facebook", 2}};
}

void GuestLoginUIHook::Describe(ClassBuilder<GuestLoginUIHook>& type) {
    type.Field("path", &GuestLoginUIHook::Path)
        .Field("hookType", &GuestLoginUIHook::HookType)
        .Field("active", &GuestLoginUIHook::Active);
}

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

void GuestLoginSettings::FromHash(const engine::Table& hash, bool dataOnly) {
    SettingsGroup::FromHash(hash, dataOnly);
    // The matchers are rebuilt after the base has read Hooks, in the same order. Code that changes
    // Hooks in another way breaks the pairing.
    matchers_.clear();
    for (const GuestLoginUIHook& hook : Hooks) matchers_.emplace_back(hook.Path, engine::RegexOptions::IgnoreCase);
    // The choice was made from the former list, so it has to be made anew.
    ChosenAutoLogin.reset();
}

const GuestLoginUIHook* GuestLoginSettings::FindHook(const std::string& widgetPath, GuestUIHookType type) const {
    for (std::size_t i = 0; i < matchers_.size(); ++i)
        if (Hooks[i].HookType == type && matchers_[i].IsMatch(widgetPath)) return &Hooks[i];
    return nullptr;
}

bool GuestLoginSettings::IsWidgetEnabled(const std::string& path) const {
    const GuestLoginUIHook* hook = FindHook(path, GuestUIHookType::ActivateWidget);
    // A widget that no hook mentions stays enabled.
    return !hook || hook->Active;
}

}  // namespace KestrowLib::Settings
