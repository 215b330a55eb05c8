/*
 * Keeps one yes/no option in the preferences of the device and shows it on the switch beside it. A
 * tap plays the click, stores the opposite value, redraws and then tells the listeners, who
 * therefore find the new value already stored.
 */
#include "client/features/options/settings_corner_menu_button.h"

#include "client/base/core/neighbours/i_shouter.h"
#include "client/features/options/options_switch.h"
#include "client/servers/settings/prefs.h"
#include "engine/app/application.h"
#include "engine/files/preferences.h"
#include "engine/input/button.h"

namespace TandrelRudivirod::Presentation {
namespace {

engine::Preferences& Stored() { return engine::Application::Current().Get<engine::Preferences>(); }

}  // namespace

void SettingsCornerMenuButton::Describe(engine::ClassBuilder<SettingsCornerMenuButton>& type) {
    type.Base<Actor>()
        .Field("settingsKey", &SettingsCornerMenuButton::settingsKey_)
        .Field("text", &SettingsCornerMenuButton::text_);
}

void SettingsCornerMenuButton::OnStart() {
    Actor::OnStart();
    Object().GetOrAdd<engine::TapButton>().OnTap(
        engine::Delegate<void()>::Of<&SettingsCornerMenuButton::NotifyTouched>(this));
    Show();
}

bool SettingsCornerMenuButton::IsOn(const std::string& settingsKey) {
    // The default of 1 makes an option that was never stored count as on. The key is appended
    // after the braces: "chat" is looked up as "game.conf.settings.{0}chat".
    return Stored().GetInt(SETTINGS_PROP + settingsKey, 1) != 0;
}

// Saves and redraws but doesn't raise OnValueChanged; that happens in NotifyTouched, for taps.
void SettingsCornerMenuButton::SetSettingsValue(bool value) {
    Stored().Set(GetSettingsKey(), std::int32_t(value));
    KestrowLib::Prefs::RequestSave();
    Show();
}

void SettingsCornerMenuButton::NotifyTouched() {
    KestrowLib::IShouter::Current().Shout(KestrowLib::CommonShouterKeys::ButtonClick);
    SetSettingsValue(!SettingsValue());
    OnValueChanged.Invoke(*this, SettingsValue());
}

void SettingsCornerMenuButton::Show() {
    if (auto* const shown = Get<OptionsSwitch>()) shown->Show(SettingsValue(), text_);
}

}  // namespace TandrelRudivirod::Presentation
