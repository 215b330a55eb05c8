/*
 * Covers the screen during a travel with a loading screen and a coloured dim, and uncovers it
 * afterwards. PerformIntro starts both and keeps their joint task, so that travels which follow
 * share one cover until PerformOutro or CancelIntro forgets it. The loading screen belongs to a
 * list of named waiters, of which the travel is one, and goes when the list is empty. Depending on
 * the project's settings it is either a template made here or the travel popup.
 */
#include "client/shell/travel/travel_cover.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/shell/neighbours/i_travel_popup.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_reader.h"

namespace KestrowLib {
namespace {

constexpr char LoadingScreenTemplate[] = "templates/loading_screen";
constexpr char DimLayer[] = "System popups";
/// Beyond the edges of the screen, so that a moving camera shows none.
constexpr float DimMargin = 16;
constexpr char Travel[] = "Travel";  ///< waits, too

bool HasOwnLoadingScreen() { return Settings::BaseGameSettings::Current().UseCustomLoading; }

}  // namespace

engine::Task<> TravelCover::PerformIntro(TravelStyle style) {
    if (SplashScreen::IsSplashVisible()) co_return;  // covers everything already
    if (!intro_) {
        std::vector<engine::Task<>> parts;
        const bool isCovered = IsLoadingShown();  // and has to stay so, whoever goes
        // If somebody else's loading screen is up, the travel joins the waiters even when its
        // style shows none. Otherwise the screen would vanish in mid-travel as soon as that other
        // one is done.
        if (style.ShowLoading || isCovered)
            parts.push_back(ShowLoadingPopup(Travel, style.LoadingMsg, style.FadeTime < 1));
        if (style.FadeTime >= 1) parts.push_back(ShowLoadingDim(style));
        intro_ = engine::WhenAll(std::move(parts));
    }
    // The copy keeps the task alive for this coroutine when ForgetIntro resets the member during
    // the wait.
    const engine::Task<> shown = *intro_;  // it may be forgotten meanwhile
    co_await shown;
}

engine::Task<> TravelCover::PerformOutro() {
    ForgetIntro();  // a travel that begins while it grows bright again has to cover the screen itself
    HideLoadingDim();
    co_await HideLoadingPopup();
}

void TravelCover::CancelIntro() {
    ForgetIntro();
    HideLoadingDim();
    HideLoadingPopup(Travel);
}

bool TravelCover::Forget(const std::string& waiter) {
    return std::erase_if(waiters_, [&](const Waiter& one) { return one.name == waiter; }) > 0;
}

std::string TravelCover::Reason() const {
    // Searched from the back, past those without a reason: after "Saving" from one waiter and an
    // empty reason from the travel, the player still reads "Saving".
    const auto latest =
        std::find_if(waiters_.rbegin(), waiters_.rend(), [](const Waiter& one) { return !one.reason.empty(); });
    return latest == waiters_.rend() ? std::string() : latest->reason;
}

engine::Task<> TravelCover::ShowLoadingPopup(std::string waiter, std::string reason, bool isDark) {
    // Has to be asked before Forget, which may empty the list for a moment when the only waiter
    // calls again.
    const bool wasShown = IsLoadingShown();
    Forget(waiter);
    // Forgetting first keeps each name in the list once, and puts a waiter that calls again last,
    // so that its new reason counts as the latest.
    waiters_.push_back({waiter, reason});
    if (!HasOwnLoadingScreen()) {
        if (wasShown) co_return;
        co_await ITravelPopup::Current().Show(reason, isDark);
        co_return;
    }
    if (!loadingScreen_) {
        const auto original = engine::LoadTemplate(IRedirector::Current().Redirect(LoadingScreenTemplate));
        if (!original) co_return;  // the log has the reason
        loadingScreen_ = IOC::ActiveContainer::Instantiate(original.get(), parent_.Get()).Get<LoadingScreen>();
        if (!loadingScreen_) co_return;
    }
    if (!wasShown) loadingScreen_->Setup(true, isDark);
    loadingScreen_->Say(Reason());
    const bool isTravelling = waiter == Travel;
    // A travel calls Show even on a visible screen, to replace a slow fade with the quick one.
    // Other waiters leave a running fade alone.
    if (!wasShown || isTravelling) loadingScreen_->Show(isTravelling);
}

engine::Task<> TravelCover::HideLoadingPopup(std::string waiter) {
    // A name that isn't in the list uncovers nothing, so hiding twice does no harm to the screen.
    const bool isLast = Forget(waiter) && waiters_.empty();
    if (isLast) {
        co_await Uncover();
    } else if (loadingScreen_) {
        loadingScreen_->Say(Reason());
    }
}

engine::Task<> TravelCover::HideLoadingPopup() {
    // The list is emptied before the wait, so whoever starts waiting during Uncover stays listed.
    if (std::exchange(waiters_, {}).empty()) co_return;
    co_await Uncover();
}

engine::Task<> TravelCover::Uncover() {
    if (loadingScreen_) loadingScreen_->Hide();
    if (!HasOwnLoadingScreen()) co_await ITravelPopup::Current().Hide();
}

engine::Task<> TravelCover::ShowLoadingDim(TravelStyle style) {
    if (!dim_) {
        engine::SceneObject& object = engine::SceneObject::Create("TravelerLoadingDim", *parent_);
        object.SetTag("TransitionManager");
        dim_ = &object.Add<engine::ShapeRenderer>();
        dim_->SetSortingLayer(DimLayer);
        dim_->SetAlpha(0);
    }
    engine::KillTweensOf(*dim_);  // one that was about to go comes back
    // The colour changes at once but alpha is kept: a dim that had faded to 0.4 grows dark again
    // from there.
    dim_->SetColor(style.FadeColor.WithAlpha(dim_->Alpha()));
    PositionDim();
    // Remembered for HideLoadingDim, which takes as long to grow bright as this took to grow dark.
    fadeSeconds_ = float(style.FadeTime);
    co_await engine::FadeTo(*dim_, 1, fadeSeconds_).Done();
}

engine::Task<> TravelCover::HideLoadingDim() {
    const engine::Ref<engine::ShapeRenderer> dim = dim_;
    if (!dim) co_return;
    engine::KillTweensOf(*dim);
    co_await engine::FadeTo(*dim, 0, fadeSeconds_).Done();
    // During the wait the object may have been destroyed, or another ShowLoadingDim may have
    // brought the dim back. Only one that is still there and fully faded is removed.
    if (dim && dim->Alpha() <= 0) dim->Object().Destroy();
}

float TravelCover::TakeOverProgress() {
    SplashScreen::FinishEstLoading();
    return SplashScreen::IsSplashVisible() ? SplashScreen::LoadingProgress() : 0;
}

void TravelCover::SetProgress(float progress) {
    SplashScreen::UpdateLoadingProgress(progress);
    if (IsLoadingShown()) ITravelPopup::Current().SetProgress(progress);
}

void TravelCover::PositionDim() {
    const engine::Camera* camera = dim_ ? engine::Camera::Main() : nullptr;
    if (!camera) return;
    const engine::Rect view = camera->WorldView();
    dim_->Transform().SetPosition({view.Center().x, view.Center().y, 0});
    dim_->SetSize(view.Size() + engine::Vec2{DimMargin, DimMargin});
}

void TravelCover::Clear() {
    if (dim_) dim_->Object().Destroy();
    HideLoadingPopup();
    if (loadingScreen_) loadingScreen_->Object().Destroy();
}

}  // namespace KestrowLib
