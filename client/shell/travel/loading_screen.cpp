/*
 * Shows and hides the cover of a wait, with a fade and a hopping emblem. Setup picks the parts
 * that are seen and Say the text, while Show activates the object and starts the animations. The
 * back key follows the activation: it is claimed when the object becomes active and released when
 * Hide deactivates it.
 */
#include "client/shell/travel/loading_screen.h"

#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/input/input.h"

namespace KestrowLib {
namespace {

constexpr float AppearSeconds = 0.18f, AppearSlowlySeconds = 0.6f;
constexpr float HopSeconds = 0.32f;
constexpr float HopHeight = 36;

}  // namespace

void LoadingScreen::Describe(engine::ClassBuilder<LoadingScreen>& type) {
    type.Base<Actor>()
        .Field("dim", &LoadingScreen::dim_)
        .Field("loadingText", &LoadingScreen::loadingText_)
        .Field("shade", &LoadingScreen::shade_)
        .Field("text", &LoadingScreen::text_)
        .Field("emblem", &LoadingScreen::emblem_);
}

void LoadingScreen::Setup(bool isTravelling, bool isDark) {
    if (dim_) dim_->SetActive(isTravelling);
    if (loadingText_) loadingText_->SetActive(isTravelling);
    if (shade_) shade_->SetActive(isDark);
}

void LoadingScreen::Say(const std::string& reason) {
    if (!text_) return;
    if (reason.empty())
        text_->SetLabelText("PopupLoading.loading");
    else
        text_->SetPlainText(reason);
}

void LoadingScreen::OnActiveChanged(bool active) {
    Actor::OnActiveChanged(active);
    auto& input = engine::Application::Current().Get<engine::Input>();
    const auto taker = engine::Delegate<bool()>::Of<&LoadingScreen::TakeBackKey>(this);
    active ? input.OnBack(taker) : input.RemoveOnBack(taker);
}

void LoadingScreen::Hide() {
    isShown_ = false;
    Object().SetActive(false);
}

void LoadingScreen::Show(bool isTravelling) {
    const bool wasShown = std::exchange(isShown_, true);
    Object().SetActive(true);
    if (auto* const group = Get<engine::CanvasGroup>()) {
        engine::KillTweensOf(*group);
        // Only a screen that was hidden starts from zero. One that is still fading in goes on from
        // its present alpha, so a travel can speed up a slow fade without a flicker.
        if (!wasShown) group->SetAlpha(0);
        auto fade = engine::FadeTo(*group, 1, isTravelling ? AppearSeconds : AppearSlowlySeconds);
        // InCubic keeps it faint for long: after 0.3 of the 0.6 seconds alpha is only 0.5 cubed,
        // 0.125.
        if (!isTravelling) fade.SetEase(engine::Ease::InCubic);
    }
    if (!emblem_ || wasShown) return;
    // Hide doesn't stop the endless hop itself, so an earlier one is ended here before the next
    // starts from the resting place.
    engine::KillTweensOf(*emblem_);
    emblem_->SetAnchoredPosition({});
    engine::MoveAnchoredTo(*emblem_, {0, HopHeight}, HopSeconds)
        .SetEase(engine::Ease::OutQuad)
        .SetLoops(-1, engine::LoopKind::Yoyo);
}

}  // namespace KestrowLib
