#pragma once

#include <optional>

#include "client/features/campaigns/engine/host.h"
#include "client/features/campaigns/engine/knock_data.h"

namespace Kestrow::SDK::Campaign {

/// What becomes of one knock: the backend is asked, and the player is led through the steps of the campaign that it
/// answers with. All of that ends with this object, so that no late answer reaches the next one.
class CampaignRun : public virtual engine::Tracked {
public:
    /// Seconds that a player waits for the backend. What comes later doesn't count.
    static constexpr double Patience = 10;

    CampaignRun(KnockPtr knock, std::string token, ICampaignManagerWebView& view,
                ICampaignManagerCommandProcessor& commands);
    ~CampaignRun() override;

    /// Until the campaign is over, if there is one. Fails when the backend or the page doesn't do its part.
    engine::Task<> Walk();
    /// Of the player; only the first one to each step counts. False for a step that isn't of this campaign.
    bool DecisionWasMade(std::int32_t id, Actors::ActionDecisionType type, const engine::Table& data);

    /// The player goes elsewhere. Before the backend has answered it goes with them; later that is false.
    bool Follow() { return isFollowing_ = !campaign_; }
    bool IsFollowing() const { return isFollowing_; }
    /// It followed the player into a match, and has something to show that would lie over the board.
    bool IsForLobby() const { return isForLobby_; }
    /// The page ends. What the player has answered still comes true, until a step needs them again; false when there is
    /// nothing like that.
    bool Leave() { return isLeft_ = GoesOnAlone(); }

    KnockData& Knock() const { return *knock_; }
    /// Something has come of the knock.
    bool HasBegun() const { return hasBegun_; }
    /// More than a command.
    bool WasSeen() const { return wasSeen_; }

private:
    struct Answer {
        Actors::ActionDecisionType type = Actors::ActionDecisionType::UNDEFINED;
        engine::Table data = {};
    };

    /// False when the backend has nothing for this moment.
    engine::Task<bool> Fetch();
    engine::Task<> OpenPage();
    bool GoesOnAlone() const;
    bool HasMoreThanCommands() const;
    /// To the current step.
    engine::Task<Answer> GetAnswer();
    /// Ends when the player sees that step; fails when it can't be shown.
    engine::Task<> ShowPage(std::int32_t id);
    engine::Task<> Post(std::string step, std::int32_t decision, engine::Table query);
    void RunCommand(const Actors::ActionData& action, const Answer& answer);

    KnockPtr knock_;
    std::string token_;
    std::int64_t player_;
    ICampaignManagerWebView& view_;
    ICampaignManagerCommandProcessor& commands_;
    std::optional<Actors::Campaign> campaign_;
    std::map<std::int32_t, Answer> consumedDecisions_;  ///< by the steps
    bool hasBegun_ = false, wasSeen_ = false, isFollowing_ = false, isForLobby_ = false, isLeft_ = false;
};

/// Tells the analytics what the player sees of campaigns.
void RegisterUICampaignEvent(const std::string& decisionPoint, const std::string& name,
                             const std::string& actionDecisionId = {}, const std::string& campaignId = {});

}  // namespace Kestrow::SDK::Campaign
