#include "client/features/battle_pass/screen/milestone_list.h"

#include "client/features/battle_pass/screen/unlock_popups.h"
#include "client/shell/currency_helper.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/anim/tween.h"
#include "engine/render/canvas.h"
#include "engine/scene/rect_transform.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation::Ui::Scroll::BattlePass {
namespace {

using Kestrow::SDK::Tweening::EasingFunction;
using Kestrow::SDK::UI::ScrollViewLoopDirection;

constexpr float FAST_MOVE_TIME = 0.2f, REGULAR_MOVE_TIME = 1, FAST_MOVE_SPEED = 2, REGULAR_MOVE_SPEED = 1;
constexpr float StopThreshold = 0.1f;
/// Canvas units a second.
constexpr float BALLOON_SPEED = 250;
/// Seconds after which the list is where it is going, whatever it says.
constexpr double LongestMove = 4;

const auto* Season() { return BattlePassService::Get().Status(); }

}  // namespace

struct BattlePassScrollViewController::Journey {
    explicit Journey(BattlePassScrollViewController& list) : list(&list) {
        list.isAnimating_ = true;
        list.canvasGroup_->SetTakesTouches(false);
    }
    Journey(const Journey&) = delete;
    ~Journey() {
        if (!list || !list->IsAlive()) return;
        list->isAnimating_ = false;
        list->canvasGroup_->SetTakesTouches(true);
        list->travellingBalloon_->SetActive(false);
        list->RefreshData();
    }
    Ref<BattlePassScrollViewController> list;
};

void BattlePassScrollViewController::Describe(ClassBuilder<BattlePassScrollViewController>& type) {
    using Self = BattlePassScrollViewController;
    type.Base<UIActor>()
        .Field("scrollView", &Self::scrollView_)
        .Field("rowTemplate", &Self::rowTemplate_)
        .Field("canvasGroup", &Self::canvasGroup_)
        .Field("travellingBalloon", &Self::travellingBalloon_);
}

void BattlePassScrollViewController::OnAwake() {
    UIActor::OnAwake();
    scrollView_->Controller = this;
    travellingBalloon_->SetActive(false);
}

// The rows: the last milestone is the first of the list

int BattlePassScrollViewController::Count(const BaseScrollView&) const {
    return Season() ? int(Season()->Milestones().size()) : 0;
}

float BattlePassScrollViewController::Size(const BaseScrollView&, int) const {
    return dynamic_cast<const engine::RectTransform&>(rowTemplate_->Transform()).Size().y;
}

Kestrow::SDK::UI::IScrollViewItem& BattlePassScrollViewController::GetViewItem(BaseScrollView& scrollView,
                                                                               int dataIndex, int) {
    Row& row = scrollView.GetViewItem(*rowTemplate_->Get<Row>());
    row.SetData(Count(scrollView) - dataIndex, [this] { Unlock(); });
    row.ShowBalloon(!isAnimating_);
    return row;
}

std::vector<BattlePassMilestoneViewItem*> BattlePassScrollViewController::Rows() const {
    std::vector<Row*> rows;
    for (const auto& item : scrollView_->VisibleViewItems())
        if (auto* const row = dynamic_cast<Row*>(item.Get())) rows.push_back(row);
    return rows;
}

void BattlePassScrollViewController::LoadData() {
    scrollView_->RefreshData(0);
    MoveToCurrentMilestone(Pace::Instant);
}

void BattlePassScrollViewController::RefreshData() {
    scrollView_->RefreshVisibleViewItems();
    ShowCurrentBalloon(!isAnimating_);
}

// The player's place

void BattlePassScrollViewController::ShowCurrentBalloon(bool isShown) {
    for (Row* const row : Rows()) row->ShowBalloon(isShown);
}

std::optional<engine::Vec3> BattlePassScrollViewController::CurrentBalloonPosition() const {
    for (Row* const row : Rows())
        if (row->NextToUnlock() || (row->LastUnlocked() && Season()->BattlePassCompleted()))
            return row->Balloon()->Transform().Position();
    return {};
}

engine::Task<> BattlePassScrollViewController::MoveToCurrentMilestone(Pace pace) {
    if (!Season()) co_return;
    const int current = Season()->User().CurrentMilestone;
    const int index = std::max(0, Count(*scrollView_) - 1 - current);
    constexpr float Middle = 0.5f;
    scrollView_->SetVelocity({});
    const auto hasArrived = std::make_shared<bool>(false);
    const std::function<void()> onArrived = [hasArrived] { *hasArrived = true; };
    const bool isFast = pace == Pace::Fast;
    if (pace == Pace::Instant)
        scrollView_->MoveToByTime(index, Middle, Middle, true, EasingFunction::None, 0,
                                  ScrollViewLoopDirection::Nearest, onArrived);
    else if (current < 2)
        scrollView_->MoveToByTime(index, Middle, Middle, true, EasingFunction::EaseInOutSine,
                                  isFast ? FAST_MOVE_TIME : REGULAR_MOVE_TIME, ScrollViewLoopDirection::Nearest,
                                  onArrived);
    else
        scrollView_->MoveToBySpeed(index, Middle, Middle, true, EasingFunction::EaseInOutSine,
                                   isFast ? FAST_MOVE_SPEED : REGULAR_MOVE_SPEED, ScrollViewLoopDirection::Nearest,
                                   StopThreshold, onArrived);
    const std::function<bool()> isThere = [hasArrived] { return *hasArrived; };
    co_await engine::UntilOrAfter(LongestMove, isThere);
}

// A milestone is skipped

/// Who is short of money is shown where to get some.
bool BattlePassScrollViewController::CanPay() {
    const auto check = Helpers::CurrencyHelper::GetCurrencyChecker(Season()->Season().GetUnlockPriceType());
    const auto data = [] { return engine::Table{{"feature", "battlePass"}, {"action", "unlockMilestone"}}; };
    return check && check(Season()->UnlockPriceAmount, true, data);
}

engine::Task<> BattlePassScrollViewController::Unlock() {
    if (isAnimating_ || !Season() || !CanPay()) co_return;
    const Journey journey(*this);
    co_await MoveToCurrentMilestone(Pace::Fast);
    const auto start = CurrentBalloonPosition();
    travellingBalloon_->SetActive(start.has_value());
    if (start) travellingBalloon_->Transform().SetPosition(*start);
    ShowCurrentBalloon(false);

    const auto response = co_await BattlePassService::Get().RequestUnlock();
    if (response.HasError()) co_return KestrowLib::IToasts::Current().SayWhatBecameOfIt(response.IsDone());
    RefreshData();
    Popups::UnlockSkipLevelPopup::Open();
    co_await MoveToCurrentMilestone(Pace::Regular);
    if (const auto end = CurrentBalloonPosition()) co_await Travel(*end);
}

engine::Task<> BattlePassScrollViewController::Travel(engine::Vec3 to) {
    engine::Transform& pawn = travellingBalloon_->Transform();
    const auto* const canvas = travellingBalloon_->GetInAncestors<engine::Canvas>();
    const float distance = (to - pawn.Position()).Xy().Length() / (canvas ? canvas->Scale() : 1);
    co_await engine::MoveTo(pawn, to, distance / BALLOON_SPEED).SetEase(engine::Ease::InOutSine).Done();
}

}  // namespace TandrelRudivirod::Presentation::Ui::Scroll::BattlePass
