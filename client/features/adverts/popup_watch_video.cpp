#include "client/features/adverts/popup_watch_video.h"

#include <algorithm>

#include "client/features/adverts/ad_service.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/scenes/current_scene.h"

namespace KestrowLib {
namespace {

/// It counts for the missions also when the popup has gone meanwhile.
engine::Task<AdShowResult> WatchForMissions() {
    const AdShowResult result = co_await AdService::Current().RequestAd(AdZone::AeroBox);
    if (result.Code == AdShowResultCode::Finished) {
        MissionsManager::Get().UnmuteNotifications(false);
        MissionsManager::Get().CreateNewAtoms(MissionsManager::TypeAtom::WatchAd, 1);
    }
    co_return result;
}

/// Some missions want more than one video.
bool IsRewardOnItsWay() {
    const auto missions =
        MissionsManager::Get().Missions().GetListUserMissions(MissionsManager::DecisionPointType::NONE);
    return std::ranges::any_of(missions, [](const Quests::UserMissionPtr& mission) {
        const bool isLastRound = mission->AmountOfQuestCompleted + 1 >= mission->Mission.AmountOfQuestToComplete;
        return isLastRound && mission->Status() == Quests::UserMission::MissionStatus::Active &&
               mission->LastEvaluationResult().Status == Quests::QuestStatus::Accepted;
    });
}

}  // namespace

void PopupWatchVideo::Describe(engine::ClassBuilder<PopupWatchVideo>& type) { type.Base<Popup>(); }

void PopupWatchVideo::OnAwake() {
    Popup::OnAwake();
    watch_ = OnChildTouched("ButtonWatchVideo", [this] { TryOpenAd(); });
    OnChildTouched("ButtonClose", [this] { Close(); });
    MissionsManager::Get().OnUserMissionCompleted.AddListener<&PopupWatchVideo::OnMissionCompleted>(this);
}

void PopupWatchVideo::OnStart() {
    Popup::OnStart();
    if (auto* const picture = GetChildWidget<RemoteSprite>("Picture"))
        picture->SetSprite(ProjectSettings::GetCDNCurrentGameResourceUrl("aeroBox"));
}

engine::Task<> PopupWatchVideo::TryOpenAd() {
    if (earned_) {
        co_await CollectMissionRewards(earned_);
        co_return;
    }
    const AdService& ads = AdService::Current();
    if (!ads.IsPlacementReady()) {
        ads.SayNotReady();
        Close();
        co_return;
    }
    if (watch_) watch_->SetWaiting(true);
    const AdShowResult result = co_await WatchForMissions();
    adTicket_ = result.Ticket;
    if (result.Code == AdShowResultCode::Finished && IsRewardOnItsWay()) co_return;  // another video would pay nothing
    if (watch_) watch_->SetWaiting(false);
    if (result.Code == AdShowResultCode::Failed) ads.SayNoVideo();
}

engine::Task<> PopupWatchVideo::CollectMissionRewards(Quests::UserMissionPtr mission) {
    if (!mission || mission->Family == MissionsManager::DecisionPointType::FILLMETERS) {
        Close();
        co_return;
    }
    earned_ = mission;
    if (watch_) watch_->SetWaiting(true);
    std::optional<bool> isCollected = co_await MissionsManager::Get().CollectMissionRewards(mission);
    if (isCollected == false) isCollected = co_await MissionsManager::Get().HasGone(mission);
    if (isCollected != true) {
        if (watch_) watch_->SetWaiting(false);
        co_return IToasts::Current().SayWhatBecameOfIt(isCollected);
    }
    AddAdRewardTracks(*mission);
    Close();
    if (auto* const scene = CurrentScene::Get()) scene->CheckChests();
}

void PopupWatchVideo::AddAdRewardTracks(const Quests::UserMission& mission) const {
    if (!adTicket_) return;
    std::vector<BenefitWrapper> benefits;
    for (const auto& benefit : mission.Mission.Benefits)
        benefits.push_back(BenefitWrapper::CreateOrEmpty(engine::Table{{"id", benefit.Id},
                                                                       {"name", benefit.Description},
                                                                       {"description", benefit.Description},
                                                                       {"type", benefit.Type},
                                                                       {"value", benefit.Value},
                                                                       {"amount", benefit.Amount()}}));
    AdService::Current().OnRewarded.InvokeSafe(*adTicket_, benefits);
}

}  // namespace KestrowLib
