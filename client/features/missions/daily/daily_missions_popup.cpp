#include "client/features/missions/daily/daily_missions_popup.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/screens/legacy_ui/controls/notification_progress.h"
#include "client/shell/neighbours/i_toasts.h"

namespace TandrelRudivirod::Presentation::Ui::Popups {
namespace {

using Domain::DailyMissions::DailyMissionsCacheProgress;
using Kestrow::SDK::ApiRest::Common::Models::BenefitDesc;
using KestrowLib::MissionsManager;
using KestrowLib::Quests::DecisionPointType;
using KestrowLib::Quests::UserMission;
using MissionStatus = UserMission::MissionStatus;

constexpr const char* CATEGORY_PATH = "graphicsResources/mobile/crossvane/missions/missions_archetype/";
/// In the order of the blocks that show them.
constexpr BenefitDesc Rewards[] = {BenefitDesc::LobbyCoins, BenefitDesc::LobbyCredits, BenefitDesc::GenericCurrency3};

/// How full the bar is, in colours.
constexpr engine::Color UnderWay{0.66f, 0.54f, 0.93f, 1}, Done{0.18f, 0.71f, 0.45f, 1};
/// Of the card, in canvas units: what stands around the missions, and what stays free above it for the lobby's
/// counters, and below it.
constexpr float HeightWithoutMissions = 236, RoomForCounters = 116, RoomBelow = 24;

bool IsCompleted(const KestrowLib::Quests::UserMissionPtr& mission) {
    return mission->Status() == MissionStatus::Completed;
}

const KestrowLib::Quests::UserMissionsGroup* Daily() {
    return MissionsManager::Get().Missions().FindGroup(DecisionPointType::DAILY);
}

bool CancellationsAvailable() { return Daily() && Daily()->CancellationsAvailable(); }

}  // namespace

void DailyMissionItem::Describe(ClassBuilder<DailyMissionItem>& type) {
    type.Base<Actor>()
        .Field("description", &DailyMissionItem::description_)
        .Field("progressText", &DailyMissionItem::progressText_)
        .Field("slider", &DailyMissionItem::slider_)
        .Field("fill", &DailyMissionItem::fill_)
        .Field("newMark", &DailyMissionItem::newMark_)
        .Field("completedLayer", &DailyMissionItem::completedLayer_)
        .Field("inProgressLayer", &DailyMissionItem::inProgressLayer_)
        .Field("rewards", &DailyMissionItem::rewards_)
        .Field("rewardTexts", &DailyMissionItem::rewardTexts_)
        .Field("collectButton", &DailyMissionItem::collectButton_)
        .Field("cancelButton", &DailyMissionItem::cancelButton_)
        .Field("categoryImage", &DailyMissionItem::categoryImage_);
}

void DailyMissionItem::OnAwake() {
    Actor::OnAwake();
    collectButton_->OnClick.AddListener({*this, [this] { CollectMission(); }});
    cancelButton_->OnClick.AddListener({*this, [this] { CancelMission(); }});
}

void DailyMissionItem::SetData(KestrowLib::Quests::UserMissionPtr mission) {
    mission_ = std::move(mission);
    const bool isCompleted = IsCompleted(mission_);
    categoryImage_->SwitchTo(CATEGORY_PATH + mission_->Mission.Category.Uid);
    description_->SetText(mission_->Mission.Translated.Description);
    completedLayer_->SetActive(isCompleted);
    inProgressLayer_->SetActive(!isCompleted);
    newMark_->SetActive(DailyMissionsCacheProgress::Get().IsNew(*mission_));
    if (auto* const notices = KestrowLib::NotificationProgressManager::Instance())
        notices->Withdraw(mission_->Mission.Uid);
    cancelButton_->Object().SetActive(!isCompleted && CancellationsAvailable());
    cancelButton_->ToggleInteractable(true);
    collectButton_->ToggleInteractable(true);
    ShowProgress();
    ShowRewards();
}

void DailyMissionItem::ShowProgress() {
    std::int32_t ofRound = mission_->GetMaxEvents();
    if (ofRound == 0) {
        KestrowLib::KWLog::F(KestrowLib::CommonLogCategories::Missions)("Max missions events are 0");
        ofRound = 1;
    }
    const std::int32_t total = std::max(1, mission_->Mission.AmountOfQuestToComplete) * ofRound;
    const std::int32_t achieved = mission_->GetNumEventsAchieved() + mission_->AmountOfQuestCompleted * ofRound;
    const std::int32_t value = std::min(achieved, total);
    progressText_->SetText(std::to_string(value) + "/" + std::to_string(total));
    slider_->SetProgress(float(value) / float(total));
    fill_->SetColor(IsCompleted(mission_) ? Done : UnderWay);
}

void DailyMissionItem::ShowRewards() {
    constexpr float Gap = 8;
    float left = 0;
    for (std::size_t i = 0; i < rewards_.size(); ++i) {
        const auto& benefits = mission_->Mission.Benefits;
        const auto reward =
            std::ranges::find_if(benefits, [i](const auto& benefit) { return benefit.GiveDesc() == Rewards[i]; });
        rewards_[i]->SetActive(reward != benefits.end());
        if (reward == benefits.end()) continue;
        rewardTexts_[i]->SetText(reward->CastedValue<std::string>());
        auto& place = dynamic_cast<engine::RectTransform&>(rewards_[i]->Transform());
        place.SetAnchoredPosition({left, 0});
        left += place.Size().x + Gap;
    }
}

/// What the mission becomes shows the popup.
engine::Task<> DailyMissionItem::CollectMission() {
    const auto mission = mission_;
    collectButton_->ToggleInteractable(false);
    std::optional<bool> isPaid = co_await MissionsManager::Get().CollectMissionRewards(mission);
    if (isPaid == false) isPaid = co_await MissionsManager::Get().HasGone(mission);
    if (isPaid != true) KestrowLib::IToasts::Current().SayWhatBecameOfIt(isPaid);
    collectButton_->ToggleInteractable(true);
}

engine::Task<> DailyMissionItem::CancelMission() {
    const auto mission = mission_;
    cancelButton_->ToggleInteractable(false);
    std::optional<bool> isChanged = co_await MissionsManager::Get().CancelMission(mission);
    if (isChanged == false) isChanged = co_await MissionsManager::Get().HasGone(mission);
    if (isChanged != true) KestrowLib::IToasts::Current().SayWhatBecameOfIt(isChanged);
    cancelButton_->ToggleInteractable(CancellationsAvailable());
}

// The popup

void DailyMissionsPopup::Describe(ClassBuilder<DailyMissionsPopup>& type) {
    type.Base<BaseUIView>()
        .Inject(&DailyMissionsPopup::signals_)
        .Field("container", &DailyMissionsPopup::container_)
        .Field("card", &DailyMissionsPopup::card_)
        .Field("itemTemplate", &DailyMissionsPopup::itemTemplate_)
        .Field("allCompleted", &DailyMissionsPopup::allCompleted_)
        .Field("allCompletedText", &DailyMissionsPopup::allCompletedText_)
        .Field("cancellations", &DailyMissionsPopup::cancellations_)
        .Field("closeButton", &DailyMissionsPopup::closeButton_);
}

engine::Task<> DailyMissionsPopup::Initialize(const Kestrow::SDK::Views::ViewParameters& parameters) {
    closeButton_->OnClick.AddListener({*this, [this] { Quit(); }});
    signals_->Subscribe<&DailyMissionsPopup::OnMissions>(this);
    MissionsManager::Get().HurryReports();
    Refresh();
    return BaseUIView::Initialize(parameters);
}

void DailyMissionsPopup::OnDie() {
    BaseUIView::OnDie();
    DailyMissionsCacheProgress::Get().ConsumeNewMissions();
}

void DailyMissionsPopup::OnMissions(const KestrowLib::MissionsUpdatedSignal& signal) {
    if (signal.DecisionPointType == DecisionPointType::DAILY) Refresh();
}

void DailyMissionsPopup::Refresh() {
    const auto& places = MissionsManager::Get().GetMissionsProviderForDecisionPoint(DecisionPointType::DAILY);
    std::vector<KestrowLib::Quests::UserMissionPtr> missions;
    for (const auto& place : places.GetListData())
        if (place->UserMission) missions.push_back(place->UserMission);

    while (items_.size() < missions.size()) {
        SceneObject& item = KestrowLib::IOC::ActiveContainer::Instantiate(itemTemplate_, &container_->Object(),
                                                                          engine::Vec3(), true, false);
        items_.push_back(item.Get<DailyMissionItem>());
    }
    for (std::size_t i = 0; i < items_.size(); ++i) {
        items_[i]->Object().SetActive(i < missions.size());
        if (i < missions.size()) items_[i]->SetData(missions[i]);
    }
    const auto* const group = Daily();  // none before the backend's first answer
    allCompleted_->SetActive(missions.empty());
    if (missions.empty() && group)
        allCompletedText_->SetLabelText("DailyMissionsPopup.AllMissionsCompleted", {places.Count(), places.Count()});
    else if (missions.empty())
        allCompletedText_->SetLabelText("Friends.ListFailed");

    cancellations_->Object().SetActive(group);
    if (group && group->DecisionPoint.AmountOfDiscardsPerPeriod != 0)
        cancellations_->SetLabelText("DailyMissionsPopup.RerollsLeft",
                                     {std::max(0, group->GetNumCancellationsAvailable())});
    else
        cancellations_->SetLabelText("DailyMissionsPopup.NoRerollLimit");
    Fit();
}

void DailyMissionsPopup::Fit() {
    container_->Rebuild();
    const float height = HeightWithoutMissions + container_->Height(), middle = card_->AnchoredPosition().y;
    const float free = 2 * std::min(room_ / 2 - middle - RoomForCounters, room_ / 2 + middle - RoomBelow);
    card_->SetSize({card_->Size().x, std::min(height, free)});
}

void DailyMissionsPopup::Frame() {
    const float room = dynamic_cast<const engine::RectTransform&>(Object().Parent()->Transform()).Size().y;
    if (std::exchange(room_, room) != room) Fit();
}

}  // namespace TandrelRudivirod::Presentation::Ui::Popups
