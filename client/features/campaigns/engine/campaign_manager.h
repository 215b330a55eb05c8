#pragma once

#include <deque>

#include "client/base/core/events/managed_event.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/features/campaigns/engine/campaign_run.h"

namespace Kestrow::SDK::Campaign {

// Told to everybody by the global event manager.

/// Somebody has knocked, before anything comes of it.
struct CampaignKnockValidateEvent : KestrowLib::Events::IManagedEvent {
    explicit CampaignKnockValidateEvent(const KnockData& knock) : Knock(knock) {}
    const KnockData& Knock;  ///< for as long as the event is told
};
/// A knock is being answered: nothing else may ask for attention until the next event.
struct CampaignStarted : KestrowLib::Events::IManagedEvent {};
struct CampaignFinished : KestrowLib::Events::IManagedEvent {};

/// Answers knocks one after the other. While one is being answered, others wait, each sort once:
///   manager.KnockDecisionPoint(std::make_shared<KnockData>("NO_COINS", data, onCompleted));
/// Where the backend has no campaign, or can't be asked, the game answers itself, see own_answers.h.
class CampaignManager : public virtual engine::Tracked {
public:
    CampaignManager();
    ~CampaignManager() override;

    /// With the token of the player's login, each time it changes. Before the first one nobody is asked.
    void Initialize(std::string token) { token_ = std::move(token); }
    void KnockDecisionPoint(KnockPtr knock);

    /// Ends the campaign that is on as soon as it has given what the player has accepted; the next one comes.
    void EndCampaign();
    /// Ends a campaign whose page is of no use.
    void HTML5CampaignFailed();
    /// The player is elsewhere: nothing of what was on or waits will come. Only what the backend is just being asked
    /// for still does: it may be a reward. What has pages waits for the next lobby, since a match is no place for them.
    void ResetCampaign();
    /// Nobody has to wait for that one.
    void KeepForLobby(const KnockData& knock);
    /// To be knocked again there.
    std::vector<KnockPtr> TakeKnocksForLobby() { return std::exchange(forLobby_, {}); }

    /// What is being answered; none while nothing is.
    const KnockData* CurrentKnockData() const { return run_ ? &run_->Knock() : nullptr; }
    const std::deque<KnockPtr>& QueuedDecisions() const { return queuedDecisions_; }
    /// When the last campaign was over, on the application's clock; 0 before the first one.
    double LastShown() const { return lastShown_; }
    void ForgetLastShown() { lastShown_ = 0; }

private:
    engine::Task<> ServeKnocks();
    bool GoesOnWithoutPage();
    void Finish();
    void Fail();
    void DecisionWasMade(std::int32_t id, Actors::ActionDecisionType type, const engine::Table& data);

    KestrowLib::IOC::ServiceBridge<ICampaignManagerWebView> view_;
    KestrowLib::IOC::ServiceBridge<ICampaignManagerCommandProcessor> commands_;
    std::string token_;
    std::deque<KnockPtr> queuedDecisions_;
    std::vector<KnockPtr> forLobby_;
    std::unique_ptr<CampaignRun> run_;
    bool isServing_ = false;
    double lastShown_ = 0;
};

}  // namespace Kestrow::SDK::Campaign
