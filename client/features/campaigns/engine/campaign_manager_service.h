#pragma once

#include <map>
#include <optional>

#include "client/base/core/events/app_events.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/features/campaigns/engine/campaign_manager.h"

namespace Kestrow::SDK::Services::Campaign {

/// The campaigns as the game has them: it passes on what the rest of the game knocks, and knocks at the moments that
/// belong to nobody else: the first lobby after a login, the way back from a match, the end of a purchase.
///
/// What the player has asked for by a tap comes at once. Everything else waits in the ScreenQueue until the player is
/// free; and moments that come again and again bring no campaign too soon after the last one.
class CampaignManagerService : public KestrowLib::ICampaigns {
public:
    static CampaignManagerService& Get();
    /// From here on the game has campaigns.
    void Start();

    bool IsListAwaited() const override;
    bool GameFeaturesV2Campaigns() const override;
    void KnockDecisionPoint(const std::string& name, const engine::Table& data,
                            engine::Delegate<void(bool)> onComplete) override;
    /// Of a campaign that leads to another one: nobody has to wait for it.
    void KnockAtOnce(const std::string& name);

    // The server's settings name moments that bring a campaign only so many times in a run of the game. Later ones are
    // answered as if there were no campaign.

    static bool IsDecisionPointUnique(const std::string& name);
    /// This player has had all of them.
    bool IsConsumed(const std::string& name) const;
    /// Below 0 there are fewer left.
    void ConsumeCounter(const std::string& name, int usages);

    void ProcessCommand(const std::string& name, const engine::Table& content) override;
    void KnockMergeGuestDecisionPoint() override;
    void Initialize(const std::string& token) override { manager_->Initialize(token); }
    void HTML5CampaignFailed() override { manager_->HTML5CampaignFailed(); }
    void ForgetLastShown() override { manager_->ForgetLastShown(); }
    void KnockGameEndDecisionPoint(bool isWinner, const engine::Table& data,
                                   engine::Delegate<void(bool)> onComplete) override;
    void SetLastGameResult(const std::string& result) override;
    void KnockGameEventDecisionPoint(const std::string& event, const engine::Table& data) override;

    const SDK::Campaign::CampaignManager& Manager() const { return *manager_; }
    /// The player has tapped something that the present campaign answers, and waits for what it leads to.
    bool IsPlayersWish() const;

private:
    using KnockPtr = SDK::Campaign::KnockPtr;

    void Knock(KnockPtr knock);
    void KnockInTurn(KnockPtr knock, KestrowLib::ScreenMoment moment);
    engine::Task<> AnswerInTurn(std::weak_ptr<SDK::Campaign::KnockData> knock);
    bool IsTooSoon() const;

    void OnTravelStarted(const KestrowLib::Events::AppLifeCycleTravelStartedEvent&);
    void OnTravelOutroCompleted(const KestrowLib::Events::AppLifeCycleTravelOutroCompletedEvent&);
    void KnockLoginDecisionPoint();
    void KnockGameExitDecisionPoint();
    void OnPurchaseReceived(const KestrowLib::Services::InApps::StoreControllerOnPurchaseReceivedEvent&);
    void OnPurchaseCancelled(const KestrowLib::Services::InApps::StoreControllerOnPurchaseCancelledEvent& event);
    void OnPurchaseFailed(const KestrowLib::Services::InApps::StoreControllerOnPurchaseFailedEvent& event);

    std::optional<SDK::Campaign::CampaignManager> manager_;
    std::vector<KnockPtr> waiting_;                                 ///< for the player to be free
    std::map<std::pair<std::int64_t, std::string>, int> counters_;  ///< by account and decision point
    std::string lastGameResult_;
};

}  // namespace Kestrow::SDK::Services::Campaign
