#include "client/settings/options/options_button.h"

#include "engine/app/application.h"
#include "engine/audio/audio.h"
#include "engine/input/button.h"

namespace TandrelRudivirod::Presentation {

void OptionsButton::Describe(engine::ClassBuilder<OptionsButton>& type) { type.Base<Actor>(); }

void OptionsButton::OnStart() {
    Actor::OnStart();
    Object().GetOrAdd<engine::TapButton>().OnTap(engine::Delegate<void()>::Of<&OptionsButton::Open>(this));
}

void OptionsButton::Open() {
    auto& application = engine::Application::Current();
    if (application.Scenes().Find("options")) return;
    application.Get<engine::Audio>().Play("panel_open");
    application.Scenes().LoadAdditive("options");
}

}  // namespace TandrelRudivirod::Presentation
