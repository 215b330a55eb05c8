/*
 * Moves a box across the screen and decides when one may appear. A campaign's "show.aerobox" makes
 * AeroManager ask for the missions, clone its template if one of them is active, and set the delay
 * on the clone. The flight then goes on from frame to frame in Fly and Place, until the crossings
 * are done or a tap has opened the popup; both lead to End, which destroys the box.
 */
#include "client/features/adverts/aero_box.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/campaigns/engine/host.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/screens/views/kit/button.h"
#include "engine/app/application.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib {
namespace {

/// The missions that no list shows: what a video of the box brings is one of them.
constexpr auto Family = MissionsManager::DecisionPointType::DEFAULT;

/// What was earned, and not taken because the popup or the program had gone, is taken now.
bool HasSomethingToEarn() {
    using Status = Quests::UserMission::MissionStatus;
    bool hasSome = false;
    for (const auto& mission : MissionsManager::Get().Missions().GetListUserMissions(Family)) {
        if (mission->Status() == Status::Completed) MissionsManager::Get().CollectMissionRewards(mission);
        hasSome = hasSome || mission->Status() == Status::Active;
    }
    return hasSome;
}

}  // namespace

// The flight

void AeroFlight::Init() {
    engine::Random& random = engine::Application::Current().Random();
    x_ = -horizontalOffset_;
    firstHeight_ = random.Unit();
    lastHeight_ = random.Unit();
    Place();
}

void AeroFlight::Place() {
    const engine::Vec2 sky = Sky();
    const float way = sky.x + 2 * horizontalOffset_;
    // The way runs from one offset left of the sky to one offset right of it. With a width of 800
    // and an offset of 50 it is 900 long, so x_ = 400 gives 0.5 and x_ = 850 gives 1. A way of no
    // length counts as crossed, which avoids a division by zero.
    const float part = way > 0 ? std::clamp((x_ + horizontalOffset_) / way, 0.f, 1.f) : 1;
    const float room = std::max(0.f, sky.y - verticalOffsetBottom_ - verticalOffsetTop_);
    MoveTo({x_, verticalOffsetBottom_ + (firstHeight_ + (lastHeight_ - firstHeight_) * part) * room});
    if (part < 1) return;
    // cycle_ goes up only for a box that may repeat. A cycleCount_ of 3 makes three crossings,
    // each with new heights from Init.
    if (!cyclable_ || ++cycle_ >= cycleCount_) return End(AeroState::REACHED_END);
    Init();
}

void AeroFlight::Fly() {
    const float passed = engine::Application::Current().Clock().Delta();
    if (state_ == AeroState::INIT && delay_ && (*delay_ -= passed) <= 0) state_ = AeroState::MOVING;
    if (state_ != AeroState::MOVING) return;
    x_ += moveSpeed_ * passed;
    Place();
}

void AeroFlight::Select() {
    if (IPopups::Current().Open({.popup = "PopupWatchVideo", .unique = true})) End(AeroState::SELECTED);
}

void AeroFlight::End(AeroState state) {
    state_ = state;
    // The flight is part of the box, so nothing of it may be touched after Destroy.
    Box().SetActive(false);
    Box().Destroy();
}

// On newer screens

void AeroWidgetCanvas::Describe(engine::ClassBuilder<AeroWidgetCanvas>& type) {
    type.Base<Actor>();
    DescribeFlight(type);
}

void AeroWidgetCanvas::OnAwake() {
    Actor::OnAwake();
    Get<Kestrow::SDK::UI::Button>()->OnClick.AddListener<&AeroWidgetCanvas::Select>(this);
}

void AeroWidgetCanvas::OnStart() {
    Actor::OnStart();
    Init();
}

engine::Vec2 AeroWidgetCanvas::Sky() const { return Object().Parent()->Transform().AsRect()->Size(); }

void AeroWidgetCanvas::MoveTo(engine::Vec2 place) { Transform().AsRect()->SetAnchoredPosition(place); }

// Where it flies

void AeroManager::Describe(engine::ClassBuilder<AeroManager>& type) {
    type.Base<Actor>().Field("aeroWidget", &AeroManager::template_);
}

void AeroManager::OnAwake() {
    Actor::OnAwake();
    using Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor;
    const auto show = [this](const engine::Table& content, const engine::Table&) {
        const int least = Extensions::MiscExt::GetInt(content, "delayMinInSec", 60);
        const int most = Extensions::MiscExt::GetInt(content, "delayMaxInSec", 120);
        // With the defaults this adds a random part of the 60 seconds between 60 and 120. If most
        // isn't above least, as with 80 and 90, the delay is simply least, 90.
        const int more = most > least ? engine::Application::Current().Random().Below(most - least) : 0;
        ShowAeroWidget(float(least + more));
    };
    IOC::ActiveContainer::Resolve<ICampaignManagerCommandProcessor>()->Add("show.aerobox", {*this, show});
}

engine::Task<> AeroManager::ShowAeroWidget(float delay) {
    if (widget_ || isAsking_) co_return;
    // widget_ is still empty while the missions are fetched, so this flag keeps a second command
    // from making a second box. Commands that come meanwhile are dropped, not kept.
    isAsking_ = true;
    const bool isKnown = co_await MissionsManager::Get().RequestMissions(Family);
    isAsking_ = false;
    if (!isKnown || !HasSomethingToEarn()) co_return;
    widget_ = &engine::Application::Current().Scenes().Clone(*template_, &Object());
    widget_->Get<AeroFlight>()->SetMovingDelay(delay);
}

}  // namespace KestrowLib
