#pragma once

#include <optional>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/adverts/ad_ticket.h"
#include "client/features/goods/records/older_benefit.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/shell/neighbours/extra_bonus_reward_ticket_event.h"
#include "engine/ports/video_ads.h"

namespace KestrowLib {

/// The one door to videos that pay:
///   const AdShowResult result = co_await AdService::Current().RequestAd(AdZone::AeroBox);
///   if (result.Code == AdShowResultCode::Finished) …
/// One at a time: a second one fails at once. Whoever has asked goes on first, then everybody else hears of the end.
class AdService : public virtual engine::Tracked {
public:
    static constexpr double LONGEST_SHOW = 180;  ///< seconds: one that hasn't ended by then has failed

    static AdService& Current();

    /// Once the services are there. The network is started with the server's settings.
    void Start();

    engine::Task<AdShowResult> RequestAd(AdZone zone, AdPlacement placement = AdPlacement::Rewarded,
                                         std::string campaignDecisionPoint = "NONE");
    /// As the network has it.
    static engine::VideoAds::State GetPlacementState(AdPlacement placement = AdPlacement::Rewarded);
    /// There is a video, and none is on.
    bool IsPlacementReady(AdPlacement placement = AdPlacement::Rewarded) const;
    /// Tells the player that there is none, or none that could be shown.
    static void SayNoVideo();
    /// Tells why IsPlacementReady says no.
    static void SayNotReady();

    Kestrow::SDK::React::Event<const AdTicket&> OnRequested, OnStarted;
    Kestrow::SDK::React::Event<const AdShowResult&> OnFinished;
    /// Told by those who turn videos into rewards.
    Kestrow::SDK::React::Event<const AdTicket&, const std::vector<BenefitWrapper>&> OnRewarded;

private:
    void OnServerSettingsSynced(const Settings::ServerSettingsSyncedEvent& event);
    void OnWheelTicketRewarded(const ExtraBonusRewardTicketEvent& event);
    void StartNetwork();
    engine::Task<> Run(AdTicket ticket, engine::CompletionSource<AdShowResult> answer);
    engine::Task<AdShowResultCode> Show(AdTicket ticket);
    void AddCommands();
    engine::Task<> AnswerCampaign(engine::CompletionSource<bool> answer);

    bool isStarted_ = false, isShowing_ = false;
    std::optional<AdTicket> wheelTicket_;  ///< of a video for the wheel, until the backend tells what it has brought
};

}  // namespace KestrowLib
