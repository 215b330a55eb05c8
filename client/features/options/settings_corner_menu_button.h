#pragma once

#include <string>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/react/event.h"

namespace TandrelRudivirod::Presentation {

/// On an OptionsSwitch: an option that this device alone remembers. It is on until the player switches it off.
class SettingsCornerMenuButton : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<SettingsCornerMenuButton>& type);

    /// Earlier versions never filled the place in it, and what they stored is still to be found.
    static constexpr const char* SETTINGS_PROP = "game.conf.settings.{0}";
    std::string GetSettingsKey() const { return SETTINGS_PROP + settingsKey_; }
    /// For those whom the option is about.
    static bool IsOn(const std::string& settingsKey);

    bool SettingsValue() const { return IsOn(settingsKey_); }
    void SetSettingsValue(bool value);
    /// The player has switched it.
    Kestrow::SDK::React::Event<SettingsCornerMenuButton&, bool> OnValueChanged;

protected:
    void OnStart() override;

private:
    void NotifyTouched();
    void Show();

    std::string settingsKey_;
    std::string text_;
};

}  // namespace TandrelRudivirod::Presentation
