/*
 * Shows the daily missions on a button: a clock with the time left, a background for a waiting
 * reward, a badge with the number of new missions, and a bubble for each mission that has moved.
 * OnStart takes the progress from the cache into the queue toShow_, and the coroutine
 * ShowProgression plays it one bubble at a time. Pressing the button cancels replay_ and empties
 * the queue, which ends the show. Changes in the cache go through Refresh, which touches
 * background and badge but not the bubble.
 */
#include "client/features/missions/daily/daily_missions_button.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/controls/notification_progress.h"
#include "client/screens/views/kit/button.h"
#include "client/screens/views/screen_queue.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/anim/tween.h"
#include "engine/app/application.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation::Ui {
namespace {

using Domain::DailyMissions::DailyMissionsCacheProgress;

/// Seconds that a bubble stays, and those before the first one.
constexpr float PROGRESSION_BUBBLE_TIME = 3, CHECK_PROGRESSION_DELAY = 1;
// Both the tweens and the waits in ShowProgression use these, so that a changed length keeps them
// in step.
constexpr float BubbleIn = 0.18f, BubbleOut = 0.12f;
constexpr float BubblePivot = 0.92f;  ///< the bubble lies to the left of the button
constexpr const char *BUTTON_NAME = "daily_missions_button", *BUTTON_DESC = "Button that opens Daily Missions Panel";

}  // namespace

void DailyMissionsClock::Describe(ClassBuilder<DailyMissionsClock>& type) {
    type.Base<Actor>().Field("frame", &DailyMissionsClock::frame_).Field("text", &DailyMissionsClock::text_);
}

void DailyMissionsClock::Frame() {
    using TimeUtils::DisplayType;
    const auto seconds = std::int64_t(Domain::DailyMissions::GetDailyMissionsExpirationTime().value_or(Unknown));
    // Stores the new value and compares the old one, so that text and frame are touched only when
    // the number of seconds has changed.
    if (std::exchange(shown_, seconds) == seconds) return;
    const bool isKnown = seconds != Unknown;
    text_->SetText(isKnown ? TimeUtils::ParseTime(seconds, DisplayType::HoursMinutesSecondsSpecial) : "");
    frame_->SetActive(isKnown);
}

namespace Buttons {

void DailyMissionsButton::Describe(ClassBuilder<DailyMissionsButton>& type) {
    type.Base<Actor>()
        .Inject(&DailyMissionsButton::features_)
        .Field("background", &DailyMissionsButton::background_)
        .Field("defaultSprite", &DailyMissionsButton::defaultSprite_)
        .Field("specialSprite", &DailyMissionsButton::specialSprite_)
        .Field("badge", &DailyMissionsButton::badge_)
        .Field("badgeText", &DailyMissionsButton::badgeText_)
        .Field("bubble", &DailyMissionsButton::bubble_)
        .Field("description", &DailyMissionsButton::description_)
        .Field("progressText", &DailyMissionsButton::progressText_)
        .Field("slider", &DailyMissionsButton::slider_);
}

void DailyMissionsButton::OnAwake() {
    Actor::OnAwake();
    // Stands before the early return, so the bubble is hidden even where the feature is off.
    bubble_->SetActive(false);
    const bool isThere = features_->IsEnabled("DailyMissions");
    KestrowLib::Doors::Current().SetClosed("missions", !isThere);
    if (!isThere) return;
    Get<Kestrow::SDK::UI::Button>()->OnClick.AddListener<&DailyMissionsButton::OpenDailyMissionsPopup>(this);
    DailyMissionsCacheProgress::Get().OnChanged.AddListener<&DailyMissionsButton::Refresh>(this);
}

void DailyMissionsButton::OnStart() {
    Actor::OnStart();
    Refresh();
    const auto moved = DailyMissionsCacheProgress::Get().ConsumeProgression();
    // Copied, because the loop below still goes through `moved` while the queue is used up later.
    toShow_.assign(moved.begin(), moved.end());
    if (auto* const notices = KestrowLib::NotificationProgressManager::Instance())
        for (const Progress& progress : moved) notices->Withdraw(progress.Uid);  // the bubble tells it
    ShowProgression();
}

void DailyMissionsButton::Refresh() {
    using KestrowLib::MissionsManager;
    const bool hasReward = MissionsManager::Get().HasAnyMissionCompleted(KestrowLib::Quests::DecisionPointType::DAILY);
    background_->SetSprite(hasReward ? specialSprite_ : defaultSprite_);
    const int count = DailyMissionsCacheProgress::Get().NewMissionsAmount();
    // With no new missions the badge disappears, so the 0 written below isn't seen.
    badge_->SetActive(count > 0);
    badgeText_->SetText(std::to_string(count));
}

// What has moved

engine::Task<> DailyMissionsButton::ShowProgression() {
    if (toShow_.empty()) co_return;
    // All waits below take this token, so a press of the button reaches whichever of them is
    // running.
    const engine::CancellationToken token = replay_.Token();
    // Lives as long as the coroutine, which holds back other news until the last bubble is gone.
    // Taken after the check for an empty queue, so that nothing is held back for no reason.
    const std::shared_ptr<const void> turn = KestrowLib::IToasts::Current().HoldNews();
    co_await engine::Delay(CHECK_PROGRESSION_DELAY, token);
    // The guide of a tutorial says something else in the same place, and what lies in front hides it.
    const std::function<bool()> isSeen = [] {
        return !Domain::IMatchTutorial::Current().IsStepShown() && !Kestrow::SDK::Views::IsSceneCovered();
    };
    while (!toShow_.empty()) {
        // Asked before each bubble, not while one is up: a bubble already shown stays for its full
        // time.
        co_await engine::Until(isSeen, token);
        Show(toShow_.front());
        // Leaves the queue before the wait, because a press of the button may clear the queue
        // meanwhile, and popping from an empty one is undefined.
        toShow_.pop_front();
        // The time to grow is added, so the bubble stands for three full seconds, 3.18 in all.
        co_await engine::Delay(BubbleIn + PROGRESSION_BUBBLE_TIME, token);
        HideBubble();
        // Lets the bubble shrink fully before the next one takes over the same object.
        co_await engine::Delay(BubbleOut, token);
    }
}

void DailyMissionsButton::Show(const Progress& progress) {
    description_->SetText(progress.Description);
    progressText_->SetText(std::to_string(progress.NumEventsAfter) + " / " + std::to_string(progress.MaxEvents));
    // A mission without a maximum counts as full, which also avoids a division by zero; 3 of 4
    // gives 0.75.
    slider_->SetProgress(progress.MaxEvents > 0 ? float(progress.NumEventsAfter) / float(progress.MaxEvents) : 1);
    bubble_->SetActive(true);
    // The bubble needs a RectTransform, since a failed cast to a reference throws.
    auto& place = dynamic_cast<engine::RectTransform&>(bubble_->Transform());
    // On phones that lie the button stands at the left edge.
    const bool isLying = engine::Application::Current().Get<engine::Screen>().Aspect() > 1;
    // With the pivot at 0.92 most of the bubble lies to the left of it, with 0.08 most lies to the
    // right, so it opens away from the edge.
    place.SetPivot({isLying ? 1 - BubblePivot : BubblePivot, 1});
    // A bubble that is still shrinking would otherwise go on, and its OnComplete would switch off
    // the one that is just opening.
    engine::KillTweensOf(place);
    place.SetLocalScale({0, 0, 1});
    engine::ScaleTo(place, engine::Vec3{1, 1, 1}, BubbleIn).SetEase(engine::Ease::OutBack);
}

void DailyMissionsButton::HideBubble() {
    engine::Transform& place = bubble_->Transform();
    // Stops a bubble that is still growing, as two tweens would pull at the same scale.
    engine::KillTweensOf(place);
    // The reference is captured by value and checked, since the bubble may be gone when the tween
    // ends. It is switched off only then, or the shrinking wouldn't be seen.
    engine::ScaleTo(place, engine::Vec3{0, 0, 1}, BubbleOut).OnComplete([bubble = bubble_] {
        if (bubble) bubble->SetActive(false);
    });
}

void DailyMissionsButton::OpenDailyMissionsPopup() {
    KestrowLib::IUIAnalytics::Current().RegisterUIEvent(BUTTON_NAME, BUTTON_DESC, KestrowLib::UIType::BUTTON);
    // Whoever presses the button no longer needs the bubbles: the wait is cancelled, the rest of
    // the queue dropped, and a bubble that is up goes away at once.
    replay_.Cancel();
    toShow_.clear();
    if (bubble_->IsActive()) HideBubble();
    // Stays off until the next Refresh counts the new missions again.
    badge_->SetActive(false);
}

}  // namespace Buttons
}  // namespace TandrelRudivirod::Presentation::Ui
