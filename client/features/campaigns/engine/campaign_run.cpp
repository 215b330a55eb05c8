#include "client/features/campaigns/engine/campaign_run.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/base/util/json/json_extensions.h"
#include "client/features/campaigns/engine/accepted_question.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
#include "engine/tasks/patience.h"

namespace Kestrow::SDK::Campaign {

using Actors::ActionDecision;
using Actors::ActionDecisionType;
using Actors::ActionType;
using Diagnostics::CoreLogger;
using Extensions::JSONExtensions::ToJSONString;

namespace {

/// "/campaign/{0}/{1}/action/{2}", with the game, the environment and the step.
std::string CampaignPath(const char* format, const std::string& decision = "0") {
    using KestrowLib::ProjectSettings;
    return KestrowLib::RESTClient::MakePath(
        format, {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel(), decision});
}

}  // namespace

void RegisterUICampaignEvent(const std::string& decisionPoint, const std::string& name,
                             const std::string& actionDecisionId, const std::string& campaignId) {
    using namespace KestrowLib;
    IUIAnalytics::Current().RegisterUIEvent(UIAnalyticsEventBuilder(UIAction::SHOW, UIType::CAMPAIGN)
                                                .SetUILocation(decisionPoint)
                                                .SetWidgetName(name)
                                                .SetObjectId(actionDecisionId)
                                                .SetObjectDesc(campaignId));
}

/// Nothing else may ask for attention meanwhile.
CampaignRun::CampaignRun(KnockPtr knock, std::string token, ICampaignManagerWebView& view,
                         ICampaignManagerCommandProcessor& commands)
    : knock_(std::move(knock)),
      token_(std::move(token)),
      player_(KestrowLib::IGameClient::Current().GetPlayerKestrowId()),
      view_(view),
      commands_(commands) {
    KestrowLib::SceneMutexes::Current().MiniGame.Acquire();
}
CampaignRun::~CampaignRun() { KestrowLib::SceneMutexes::Current().MiniGame.Release(); }

engine::Task<> CampaignRun::Walk() {
    const bool hasCampaign = co_await Fetch();
    if (!hasCampaign) co_return;
    if (isFollowing_) {
        const std::function<bool()> hasArrived = [] { return !KestrowLib::Traveler::IsTraveling(); };
        co_await engine::Until(hasArrived);
        const bool isSamePlayer = player_ == KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        const KestrowLib::ICurrentScene& scene = KestrowLib::ICurrentScene::Current();
        if (scene.IsLogin() || !isSamePlayer) co_return;
        isForLobby_ = HasMoreThanCommands() && !scene.IsLobby();
        if (isForLobby_) co_return;
    }
    knock_->CampaignHandledKnock = true;
    CoreLogger::Campaigns().Debug()("Starting campaign");
    if (!campaign_->HtmlActionDecisions().empty()) co_await OpenPage();
    const AcceptedQuestion accepted(player_, knock_->DecisionPoint);
    bool followsQuestion = false;
    while (const ActionDecision* const decision = campaign_->CurrentDecision()) {
        if (decision->Type() == ActionType::UNDEFINED || (isLeft_ && !GoesOnAlone())) co_return;
        const Answer answer = co_await GetAnswer();
        CoreLogger::Campaigns().Debug()("Decision was made. Id: {0}, Type: {1}.", decision->Id, answer.type);
        hasBegun_ = true;
        wasSeen_ |= decision->Type() != ActionType::COMMAND;
        const engine::Table query{{"decision", std::to_string(int(answer.type))}};
        co_await Post("/campaign/{0}/{1}/action/{2}", decision->Id, query);
        campaign_->DecisionWasMade(answer.type);
        const bool isQuestion = decision->Type() == ActionType::NATIVE, isLast = !campaign_->CurrentDecision();
        // It may lead to another scene, or close the page, and so end this object: then this was its last step.
        RunCommand(*decision->Action, answer);
        if (isQuestion ? isLast : followsQuestion) accepted.Forget();
        followsQuestion = isQuestion;
        co_await engine::NextFrame();
    }
}

bool CampaignRun::HasMoreThanCommands() const {
    return !campaign_->HtmlActionDecisions().empty() || campaign_->CurrentDecision()->Type() != ActionType::COMMAND;
}

bool CampaignRun::GoesOnAlone() const {
    const ActionDecision* const decision = campaign_ ? campaign_->CurrentDecision() : nullptr;
    if (!decision) return false;
    return consumedDecisions_.contains(decision->Id) || (hasBegun_ && decision->Type() == ActionType::COMMAND);
}

engine::Task<bool> CampaignRun::Fetch() {
    RegisterUICampaignEvent(knock_->DecisionPoint, "CAMPAIGN_KNOCK_START");
    engine::Table query{{"decisionPoint", knock_->DecisionPoint}};
    if (!knock_->ClientData.IsEmpty()) query.Set("clientData", ToJSONString(knock_->ClientData).value_or("{}"));
    const auto answer = KestrowLib::Backend::Get<engine::Table>(CampaignPath("/campaign/{0}/{1}"), query);
    const bool isThere = co_await engine::EndsWithin(Patience, answer);
    if (!isThere) throw engine::EngineException("The backend doesn't answer");
    const engine::Table campaign = answer.Result();
    knock_->IsKnownToBackend = true;
    RegisterUICampaignEvent(knock_->DecisionPoint, "CAMPAIGN_KNOCK_RECEIVED");
    if (campaign.IsEmpty()) {
        CoreLogger::Campaigns().Debug()("DecisionPoint {0} came empty.", knock_->DecisionPoint);
        co_return false;
    }
    CoreLogger::Campaigns().Debug()("Received campaign data for decisionPoint {0}: {1}", knock_->DecisionPoint,
                                    [&] { return ToJSONString(campaign).value_or(""); });
    campaign_.emplace(Actors::CampaignData::CreateOrEmpty(campaign), token_, knock_->ClientData);
    co_return true;
}

engine::Task<> CampaignRun::OpenPage() {
    CoreLogger::Campaigns().Debug()("Open campaign.");
    const auto& steps = campaign_->HtmlActionDecisions();
    const CampaignPage page{.campaignId = campaign_->Id(),
                            .decisionPoint = knock_->DecisionPoint,
                            .firstDecision = steps.front()->Id,
                            .decisions = AsStringJsonArray(steps),
                            .metaData = knock_->MetaData};
    co_await view_.Open(page);
}

engine::Task<CampaignRun::Answer> CampaignRun::GetAnswer() {
    const ActionDecision& decision = *campaign_->CurrentDecision();
    const std::int32_t id = decision.Id;
    CoreLogger::Campaigns().Debug()("Processing new decisionPoint. Id: {0}, Type: {1}.", id, decision.Type());
    const std::function<bool()> isAnswered = [this, id] { return consumedDecisions_.contains(id); };
    if (!isAnswered() && decision.Type() == ActionType::COMMAND) co_return Answer{ActionDecisionType::ACCEPT};
    if (!isAnswered() && decision.Type() == ActionType::NATIVE) {
        const bool isAccepted = co_await commands_.ProcessNativeCommand(decision.Action->actionCommand.name);
        co_return Answer{isAccepted ? ActionDecisionType::ACCEPT : ActionDecisionType::REJECT};
    }
    // The page has them all, and may let the player answer one before its time, or before it says that it is seen.
    if (!isAnswered()) {
        const engine::Task<> shown = ShowPage(id);
        const std::function<bool()> isOver = [shown, isAnswered] {
            return isAnswered() || (shown.IsDone() && shown.Status() != engine::TaskStatus::Succeeded);
        };
        co_await engine::Until(isOver);
        if (!isAnswered()) co_await shown;
    }
    co_return consumedDecisions_.at(id);
}

engine::Task<> CampaignRun::ShowPage(std::int32_t id) {
    co_await view_.ShowActionDecision(id);
    hasBegun_ = true;
    Post("/campaign/{0}/{1}/show/{2}", id, {});
}

bool CampaignRun::DecisionWasMade(std::int32_t id, ActionDecisionType type, const engine::Table& data) {
    if (!campaign_ || !campaign_->FindActionDecisionById(id)) return false;
    consumedDecisions_.try_emplace(id, Answer{type, data});
    return true;
}

/// The backend hears of it if it can. The player goes on all the same.
engine::Task<> CampaignRun::Post(std::string step, std::int32_t decision, engine::Table query) {
    const auto posted = KestrowLib::Backend::Post(CampaignPath(step.c_str(), std::to_string(decision)), query);
    const bool isAnswered = co_await engine::EndsWithin(Patience, posted);
    if (!isAnswered)
        CoreLogger::Campaigns().Error()("Post campaign error: {0}", "The backend doesn't answer");
    else if (posted.Status() == engine::TaskStatus::Failed)
        CoreLogger::Campaigns().Error()("Post campaign error: {0}", posted.Error());
}

/// Nothing that the command gets belongs to this object, which may be gone before it ends.
void CampaignRun::RunCommand(const Actors::ActionData& action, const Answer& answer) {
    const bool isAccepted = answer.type == ActionDecisionType::ACCEPT || answer.type == ActionDecisionType::ALL;
    const std::string name = action.actionCommand.name;
    const engine::Table content = action.content;
    if (isAccepted && !name.empty()) commands_.ProcessCommand(name, content, answer.data);
}

}  // namespace Kestrow::SDK::Campaign
