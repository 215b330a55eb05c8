#include "client/features/battle_pass/screen/milestone_view.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/features/rewards/gifts/show_gift_service.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation::Ui::Scroll::BattlePass {
namespace {

using Kestrow::SDK::Services::Feature::BattlePass::BattlePassStatus;
using State = Kestrow::SDK::Services::Feature::BattlePass::Models::UserBattlePassDto::State;

constexpr engine::Color OnLight{0.17f, 0.13f, 0.25f, 1};

const BattlePassStatus* Status() { return BattlePassService::Get().Status(); }

}  // namespace

void MilestoneSide::Describe(ClassBuilder<MilestoneSide>& type) {
    type.Field("locked", &MilestoneSide::locked)
        .Field("collected", &MilestoneSide::collected)
        .Field("collect", &MilestoneSide::collect)
        .Field("reward", &MilestoneSide::reward);
}

void BattlePassMilestoneViewItem::Describe(ClassBuilder<BattlePassMilestoneViewItem>& type) {
    using Self = BattlePassMilestoneViewItem;
    type.Base<ScrollViewItem>()
        .Field("free", &Self::free_)
        .Field("vip", &Self::vip_)
        .Field("number", &Self::number_)
        .Field("unlockPrice", &Self::unlockPrice_)
        .Field("unlockButton", &Self::unlockButton_)
        .Field("balloon", &Self::balloon_)
        .Field("finalBalloon", &Self::finalBalloon_)
        .Field("way", &Self::way_)
        .Field("reached", &Self::reached_)
        .Field("ahead", &Self::ahead_);
}

void BattlePassMilestoneViewItem::OnAwake() {
    ScrollViewItem::OnAwake();
    free_.collect->OnClick.AddListener({*this, [this] { RequestCollect(false); }});
    vip_.collect->OnClick.AddListener({*this, [this] { RequestCollect(true); }});
    unlockButton_->OnClick.AddListener({*this, [this] {
                                            if (onUnlock_) onUnlock_();
                                        }});
}

void BattlePassMilestoneViewItem::SetData(std::int32_t milestone, std::function<void()> onUnlock) {
    milestone_ = milestone;
    onUnlock_ = std::move(onUnlock);
    Refresh();
}

bool BattlePassMilestoneViewItem::NextToUnlock() const {
    return Status() && milestone_ == Status()->User().CurrentMilestone + 1;
}
bool BattlePassMilestoneViewItem::LastUnlocked() const {
    return Status() && milestone_ == Status()->User().CurrentMilestone;
}

void BattlePassMilestoneViewItem::Refresh() {
    const BattlePassStatus* const status = Status();
    if (!status || milestone_ < 1 || milestone_ > std::int32_t(status->Milestones().size())) return;
    const std::int32_t current = status->User().CurrentMilestone;
    const bool isReached = milestone_ <= current;
    number_->SetText(std::to_string(milestone_));
    number_->SetColor(isReached ? OnLight : engine::Color::White());
    const bool parts[] = {isReached, isReached, milestone_ < current};
    for (std::size_t i = 0; i < reached_.size(); ++i) {
        reached_[i]->SetActive(parts[i]);
        ahead_[i]->SetActive(!parts[i]);
    }
    const float side = milestone_ % 2 == 0 ? 1.f : -1.f;
    way_->Transform().SetLocalScale({side, 1, 1});
    number_->Transform().SetLocalScale({side, 1, 1});
    for (const auto& [part, place] :
         {std::pair(&unlockButton_->Object(), -86.f), {balloon_.Get(), 4.f}, {finalBalloon_.Get(), 60.f}}) {
        auto& rectangle = dynamic_cast<engine::RectTransform&>(part->Transform());
        rectangle.SetAnchoredPosition({place * side, rectangle.AnchoredPosition().y});
    }
    ShowSide(free_, false);
    ShowSide(vip_, true);
    unlockPrice_->SetText(KestrowLib::Extensions::MiscExt::ToStringLocale(status->UnlockPriceAmount));
    unlockButton_->Object().SetActive(NextToUnlock());
    unlockButton_->ToggleInteractable(NextToUnlock());
}

void BattlePassMilestoneViewItem::ShowBalloon(bool isShown) {
    const bool isLastOfAll = LastUnlocked() && Status()->BattlePassCompleted();
    balloon_->SetActive(isShown && NextToUnlock());
    finalBalloon_->SetActive(isShown && isLastOfAll);
}

void BattlePassMilestoneViewItem::ShowSide(const MilestoneSide& side, bool premium) {
    const State state = Status()->User().GetMilestoneState(milestone_, premium);
    side.locked->SetActive(state == State::Locked);
    side.collected->SetActive(state == State::Collected);
    side.collect->Object().SetActive(state == State::Unlocked);
    const auto& milestone = Status()->Milestones()[std::size_t(milestone_ - 1)];
    const auto& benefits = milestone.BenefitsOf(premium);
    side.reward->Show(benefits.empty() ? nullptr : &benefits.front());
}

engine::Task<> BattlePassMilestoneViewItem::RequestCollect(bool premium) {
    const Ref<Kestrow::SDK::UI::Button> button = (premium ? vip_ : free_).collect;
    button->ToggleInteractable(false);
    const auto season = [] { return Status() ? Status()->Season().Id : 0; };
    const std::int32_t before = season();
    const auto response = co_await BattlePassService::Get().RequestCollect(milestone_, premium);
    button->ToggleInteractable(true);
    Refresh();
    if (response.HasError()) {
        auto& toasts = KestrowLib::IToasts::Current();
        const bool isOver = season() != before || !BattlePassService::Get().IsBattlePassActive();
        if (isOver) co_return toasts.SayThatItComesLater();  // as a present
        // By a tap whose answer got lost, or on another device.
        const bool isTaken = Status() && Status()->User().MilestoneAlreadyCollected(milestone_, premium);
        co_return toasts.SayWhatBecameOfIt(isTaken ? std::optional(true) : response.IsDone());
    }
    auto& display = KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::IShowGiftService>().Service();
    for (const auto& benefit : response.Benefits) {
        const auto reward = std::make_shared<const BenefitView::Benefit>(benefit);
        const engine::Task<> shown = display.ShowGift(reward, std::string(), engine::Delegate<void()>());
        co_await shown;
    }
}

}  // namespace TandrelRudivirod::Presentation::Ui::Scroll::BattlePass
