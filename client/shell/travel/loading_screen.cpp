#include "client/shell/travel/loading_screen.h"

#include "engine/anim/tween.h"

namespace KestrowLib {
namespace {

constexpr float AppearSeconds = 0.18f;
constexpr float HopSeconds = 0.32f;
constexpr float HopHeight = 36;

}  // namespace

void LoadingScreen::Describe(engine::ClassBuilder<LoadingScreen>& type) {
    type.Base<Actor>()
        .Field("dim", &LoadingScreen::dim_)
        .Field("loadingText", &LoadingScreen::loadingText_)
        .Field("emblem", &LoadingScreen::emblem_);
}

void LoadingScreen::Setup(bool isTravelling) {
    if (dim_) dim_->SetActive(isTravelling);
    if (loadingText_) loadingText_->SetActive(isTravelling);
}

void LoadingScreen::Show() {
    Object().SetActive(true);
    if (auto* const group = Get<engine::CanvasGroup>()) {
        group->SetAlpha(0);
        engine::FadeTo(*group, 1, AppearSeconds);
    }
    if (!emblem_) return;
    engine::KillTweensOf(*emblem_);
    emblem_->SetAnchoredPosition({});
    engine::MoveAnchoredTo(*emblem_, {0, HopHeight}, HopSeconds)
        .SetEase(engine::Ease::OutQuad)
        .SetLoops(-1, engine::LoopKind::Yoyo);
}

}  // namespace KestrowLib
