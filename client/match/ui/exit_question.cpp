#include "client/match/ui/exit_question.h"

#include "client/base/core/ioc/active_container.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/input/input.h"

namespace TandrelRudivirod::Presentation {

using Application::Shouter::ZuruvevShouterKeys;
using OnTap = engine::Delegate<void()>;

void ExitQuestion::Describe(ClassBuilder<ExitQuestion>& type) {
    type.Base<Actor>()
        .Inject(&ExitQuestion::sounds_)
        .Field("panel", &ExitQuestion::panel_)
        .Field("exitButton", &ExitQuestion::exitButton_)
        .Field("stay", &ExitQuestion::stay_)
        .Field("leave", &ExitQuestion::leave_);
}

void ExitQuestion::OnStart() {
    Actor::OnStart();
    way_ = KestrowLib::IOC::ActiveContainer::CreateInstance<MatchExit>();
    exitButton_->OnTap(OnTap::Of<&ExitQuestion::Ask>(this));
    stay_->OnTap(OnTap::Of<&ExitQuestion::Stay>(this));
    leave_->OnTap({*this, [this] { Leave(); }});
    panel_->Object().SetActive(false);
}

void ExitQuestion::Frame() {
    auto& application = engine::Application::Current();
    if (!application.Get<engine::Input>().WentDown(engine::Key::Escape)) return;
    // What lies on top, the options say, takes the key for itself.
    if (application.Scenes().Scenes().back().get() != Object().Scene()) return;
    if (exitButton_->IsInteractable()) return;  // and so does the menu that has the button, while it is open
    if (panel_->Object().IsActive())
        Stay();
    else
        Ask();
}

void ExitQuestion::Ask() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    panel_->Object().SetActive(true);
    panel_->SetInteractable(true);
    panel_->SetAlpha(0);
    engine::FadeTo(*panel_, 1, 0.18f);
}

void ExitQuestion::Stay() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    panel_->Object().SetActive(false);
}

/// The way to the lobby replaces this screen.
engine::Task<> ExitQuestion::Leave() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    panel_->SetInteractable(false);
    const bool isOut = co_await way_->Leave();
    if (!isOut) panel_->SetInteractable(true);
}

}  // namespace TandrelRudivirod::Presentation
