#pragma once

#include "client/base/core/ioc/service.h"
#include "client/base/core/react/event.h"
#include "client/features/campaigns/tree/campaign.h"
#include "engine/tasks/task.h"

// What the campaigns need of the game that they run in.

namespace Kestrow::SDK::Campaign {

/// All that the page of a campaign is told.
struct CampaignPage {
    std::int32_t campaignId = 0;
    std::string decisionPoint;
    std::int32_t firstDecision = 0;
    std::string decisions;  ///< its steps as JSON, see AsStringJsonArray: a secret
    engine::Table metaData;
};

/// The page on which a campaign shows its steps, one after the other.
class ICampaignManagerWebView : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<ICampaignManagerWebView>& type);

    /// Ends when there is a place for it on the screen, and fails when there can't be.
    virtual engine::Task<> Open(CampaignPage page) = 0;
    /// Ends when the page shows that step, and fails when it can't.
    virtual engine::Task<> ShowActionDecision(std::int32_t id) = 0;
    /// Ends when nothing is left of it.
    virtual engine::Task<> CleanUpAndClose() = 0;

    /// What the player has answered to a step, which needn't be the one that is shown.
    React::Event<std::int32_t, Actors::ActionDecisionType, const engine::Table&> OnDecisionMade;
    /// The page is of no use, or wants to end.
    React::Event<> OnFailed;
    /// The player has left it.
    React::Event<> OnClosed;
};

/// What campaigns, their pages and the backend's buttons can make the game do: a table of commands by their names, and
/// nothing else. A folder adds what belongs to it where it starts:
///   commands.Add("show.aerobox", {*this, [this](const engine::Table& content, const engine::Table&) { … }});
class ICampaignManagerCommandProcessor : public KestrowLib::IOC::IService {
public:
    /// The content is the maker's; the data says what the player did on the page.
    using Command = engine::Delegate<void(const engine::Table& content, const engine::Table& data)>;
    /// One that the player answers: complete it with what they say.
    using Question = engine::Delegate<void(engine::CompletionSource<bool> answer)>;

    static void Describe(engine::ClassBuilder<ICampaignManagerCommandProcessor>& type);

    virtual void Add(const std::string& name, Command command) = 0;
    virtual void AddNative(const std::string& name, Question question) = 0;

    virtual void ProcessCommand(const std::string& name, const engine::Table& content, const engine::Table& data) = 0;
    /// False also for a question that nobody knows, or answers.
    virtual engine::Task<bool> ProcessNativeCommand(std::string name) = 0;
};

}  // namespace Kestrow::SDK::Campaign
