#pragma once

#include <memory>

#include "client/features/campaigns/tree/campaign_data.h"

namespace Kestrow::SDK::Campaign::Actors {

/// One step of a running campaign.
struct ActionDecision {
    std::int32_t Id = 0;
    const ActionData* Action = nullptr;
    std::string Url;  ///< of its page, with the player's login: a secret
    std::map<ActionDecisionType, const ActionDecision*> DecisionsToMake;

    ActionType Type() const { return Action->type; }
};

/// A campaign that is on its way through its steps:
///   while (const ActionDecision* step = campaign.CurrentDecision()) campaign.DecisionWasMade(Show(*step));
class Campaign {
public:
    /// Nobody can go through more steps, nor so deep.
    static constexpr int MostDecisions = 1000, GreatestDepth = 64;

    /// The pages get the token and what the player was doing. Throws an engine::EngineException for a campaign that
    /// makes no sense: without a first step, with one that does nothing, or with pages that aren't the game's.
    Campaign(CampaignData data, const std::string& token, const engine::Table& clientData);
    Campaign(const Campaign&) = delete;

    std::int32_t Id() const { return data_.tree.idCampaign; }
    /// None at the end.
    const ActionDecision* CurrentDecision() const { return current_; }
    const ActionDecision* FindActionDecisionById(std::int32_t id) const;
    /// The steps that are pages, the first one of the campaign first.
    const std::vector<const ActionDecision*>& HtmlActionDecisions() const { return pages_; }

    /// Goes on to what follows the current step after this answer.
    void DecisionWasMade(ActionDecisionType answer);

private:
    const ActionDecision* Build(const ActionDecisionData& node, int depth, const std::string& token,
                                const engine::Table& clientData);

    const CampaignData data_;
    std::vector<std::unique_ptr<ActionDecision>> decisions_;
    std::vector<const ActionDecision*> pages_;
    const ActionDecision* current_ = nullptr;
};

/// The address of a step's page. The template may name the game and its environment. Throws an engine::EngineException
/// for one that leads away from the game's own host, or there without encryption.
std::string GetHtmlActionUrl(std::string urlTemplate, const std::string& token, const engine::Table& clientData);

/// What the page of campaigns has to know of its steps, as JSON.
std::string AsStringJsonArray(const std::vector<const ActionDecision*>& decisions);

}  // namespace Kestrow::SDK::Campaign::Actors
