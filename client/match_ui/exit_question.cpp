#include "client/match_ui/exit_question.h"

#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {

using Application::Shouter::ZuruvevShouterKeys;

void ExitQuestion::Describe(ClassBuilder<ExitQuestion>& type) {
    type.Base<Actor>()
        .Inject(&ExitQuestion::sounds_)
        .Inject(&ExitQuestion::exit_)
        .Field("panel", &ExitQuestion::panel_)
        .Field("exitButton", &ExitQuestion::exitButton_)
        .Field("stay", &ExitQuestion::stay_)
        .Field("leave", &ExitQuestion::leave_);
}

void ExitQuestion::OnStart() {
    Actor::OnStart();
    exitButton_->OnTap(engine::Delegate<void()>::Of<&ExitQuestion::Ask>(this));
    stay_->OnTap(engine::Delegate<void()>::Of<&ExitQuestion::Stay>(this));
    leave_->OnTap(engine::Delegate<void()>::Of<&ExitQuestion::Leave>(this));
    panel_->Object().SetActive(false);
}

void ExitQuestion::Ask() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    panel_->Object().SetActive(true);
    panel_->SetAlpha(0);
    engine::FadeTo(*panel_, 1, 0.18f);
}

void ExitQuestion::Stay() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    panel_->Object().SetActive(false);
}

/// The way to the start screen replaces this one. When the server refuses, the question stays.
void ExitQuestion::Leave() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    exit_->SendAsync(false);
}

}  // namespace TandrelRudivirod::Presentation
