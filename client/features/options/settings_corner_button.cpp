/*
 * Loads the scene named in popup_ on top of the current ones when its button is tapped. The tap
 * button is added if the object has none.
 */
#include "client/features/options/settings_corner_button.h"

#include "client/base/core/neighbours/i_shouter.h"
#include "engine/app/application.h"
#include "engine/input/button.h"

namespace TandrelRudivirod::Presentation {

void SettingsCornerButton::Describe(engine::ClassBuilder<SettingsCornerButton>& type) {
    type.Base<Actor>().Field("popup", &SettingsCornerButton::popup_);
}

void SettingsCornerButton::OnStart() {
    Actor::OnStart();
    Object().GetOrAdd<engine::TapButton>().OnTap(
        engine::Delegate<void()>::Of<&SettingsCornerButton::NotifyTouched>(this));
}

void SettingsCornerButton::NotifyTouched() {
    auto& application = engine::Application::Current();
    // While the scene is there, further taps do nothing and make no sound, so it isn't loaded
    // twice.
    if (application.Scenes().Find(popup_)) return;
    KestrowLib::IShouter::Current().Shout(KestrowLib::CommonShouterKeys::ButtonClick);
    application.Scenes().LoadAdditive(popup_);
}

}  // namespace TandrelRudivirod::Presentation
