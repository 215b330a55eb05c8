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
        .Field("shade", &LoadingScreen::shade_)
        .Field("text", &LoadingScreen::text_)
        .Field("emblem", &LoadingScreen::emblem_);
}

void LoadingScreen::Setup(bool isDark) {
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

void LoadingScreen::Show(bool isTravelling) {
    Object().SetActive(true);
    if (auto* const group = Get<engine::CanvasGroup>()) group->SetAlpha(0);
    FadeIn(isTravelling);
    if (!emblem_) return;
    engine::KillTweensOf(*emblem_);
    emblem_->SetAnchoredPosition({});
    engine::MoveAnchoredTo(*emblem_, {0, HopHeight}, HopSeconds)
        .SetEase(engine::Ease::OutQuad)
        .SetLoops(-1, engine::LoopKind::Yoyo);
}

void LoadingScreen::FadeIn(bool isTravelling) {
    auto* const group = Get<engine::CanvasGroup>();
    if (!group) return;
    engine::KillTweensOf(*group);
    auto fade = engine::FadeTo(*group, 1, isTravelling ? AppearSeconds : AppearSlowlySeconds);
    if (!isTravelling) fade.SetEase(engine::Ease::InCubic);
}

}  // namespace KestrowLib
