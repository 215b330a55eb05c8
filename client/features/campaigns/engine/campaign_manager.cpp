#include "client/features/campaigns/engine/campaign_manager.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/ioc/active_container.h"
#include "client/features/campaigns/engine/own_answers.h"
#include "client/servers/net/rest/rest_exceptions.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Campaign {

using Diagnostics::CoreLogger;
using Http::Exceptions::PlayerGoneException;
using KestrowLib::Events::GlobalEventManager;

CampaignManager::CampaignManager()
    : view_(KestrowLib::IOC::ActiveContainer::Resolve<ICampaignManagerWebView>()),
      commands_(KestrowLib::IOC::ActiveContainer::Resolve<ICampaignManagerCommandProcessor>()) {
    view_->OnDecisionMade.AddListener<&CampaignManager::DecisionWasMade>(this);
    view_->OnFailed.AddListener<&CampaignManager::HTML5CampaignFailed>(this);
    view_->OnClosed.AddListener<&CampaignManager::EndCampaign>(this);
}

/// The walk that ends here still finds everything in its place.
CampaignManager::~CampaignManager() {
    queuedDecisions_.clear();
    run_.reset();
}

void CampaignManager::KnockDecisionPoint(KnockPtr knock) {
    const std::string& name = knock->DecisionPoint;
    const auto isSame = [&](const KnockPtr& other) { return other->DecisionPoint == name; };
    CoreLogger::Campaigns().Debug()("({0}) Trying to knock decision point.", name);
    GlobalEventManager::TriggerEvent(CampaignKnockValidateEvent(*knock));
    if (name == KnockData::None) return CoreLogger::Campaigns().Warning()("Or instance null or NONE");
    if (token_.empty()) {
        CoreLogger::Campaigns().Error()("The campaign system is not initialized");
        return ProcessFallbackDecision(*knock);
    }
    if (isServing_)
        CoreLogger::Campaigns().Debug()("({0}) There seems to be an active campaign. Already knocking? {1}.", name,
                                        run_ && !run_->Knock().CampaignHandledKnock);
    if ((run_ && run_->Knock().DecisionPoint == name) || std::ranges::any_of(queuedDecisions_, isSame)) {
        knock->CampaignHandledKnock = true;  // by the answer to the first one: two taps aren't worth another one
        return;
    }
    if (isServing_) CoreLogger::Campaigns().Debug()("({0}) Enqueued.", name);
    queuedDecisions_.push_back(std::move(knock));
    if (!std::exchange(isServing_, true)) ServeKnocks();
}

/// Whatever ends a campaign, this goes on: a run that is destroyed leaves its walk as a cancelled one.
engine::Task<> CampaignManager::ServeKnocks() {
    const std::weak_ptr<const void> self = Watch();
    GlobalEventManager::TriggerEvent(CampaignStarted());
    while (!queuedDecisions_.empty()) {
        KnockPtr knock = std::move(queuedDecisions_.front());
        queuedDecisions_.pop_front();
        run_ = std::make_unique<CampaignRun>(std::move(knock), token_, view_.Service(), commands_.Service());
        try {
            co_await run_->Walk();
            if (self.expired()) co_return;
            Finish();
        } catch (const PlayerGoneException&) {
            if (self.expired()) co_return;
            if (run_) run_->Knock().CampaignHandledKnock = true;  // also by the game itself: the next one wants nothing
            run_.reset();
        } catch (const std::exception& error) {
            if (self.expired()) co_return;
            if (run_)
                CoreLogger::Campaigns().Error()(
                    run_->Knock().CampaignHandledKnock ? "({0}) {1}" : "({0}) Failed to request campaign. Error: {1}",
                    run_->Knock().DecisionPoint, error.what());
            Fail();
        }
        co_await engine::NextFrame();  // whoever is answered now may have something to say about the next one
        if (self.expired()) co_return;
        co_await view_->CleanUpAndClose();
        if (self.expired()) co_return;
    }
    isServing_ = false;
    GlobalEventManager::TriggerEvent(CampaignFinished());
}

void CampaignManager::DecisionWasMade(std::int32_t id, Actors::ActionDecisionType type, const engine::Table& data) {
    if (run_ && !run_->DecisionWasMade(id, type, data)) EndCampaign();
}

void CampaignManager::EndCampaign() {
    if (!GoesOnWithoutPage()) Finish();
}
void CampaignManager::HTML5CampaignFailed() {
    if (!GoesOnWithoutPage()) Fail();
}

bool CampaignManager::GoesOnWithoutPage() {
    const bool goesOn = run_ && run_->Leave();
    if (goesOn) view_->CleanUpAndClose();
    return goesOn;
}

void CampaignManager::Finish() {
    const std::unique_ptr<CampaignRun> run = std::move(run_);
    if (!run) return;
    CoreLogger::Campaigns().Debug()("Ending campaign.");
    if (run->HasBegun()) {
        if (run->WasSeen()) lastShown_ = engine::Application::Current().Clock().PreciseTime();
    } else if (run->IsFollowing()) {
        KnockData& knock = run->Knock();
        knock.CampaignHandledKnock = true;  // what the game itself would do belongs to where the player was
        if (run->IsForLobby()) KeepForLobby(knock);
    } else {
        run->Knock().CampaignHandledKnock = false;
        ProcessFallbackDecision(run->Knock());
    }
}

void CampaignManager::KeepForLobby(const KnockData& knock) {
    forLobby_.push_back(
        std::make_shared<KnockData>(knock.DecisionPoint, knock.ClientData, KnockData::Completed(), knock.MetaData));
}

void CampaignManager::Fail() {
    if (run_) run_->Knock().CampaignHandledKnock = false;
    Finish();
}

void CampaignManager::ResetCampaign() {
    const auto knocks = std::exchange(queuedDecisions_, {});
    for (const KnockPtr& knock : knocks) knock->CampaignHandledKnock = true;
    if (run_ && run_->Follow()) return;
    const std::unique_ptr<CampaignRun> run = std::move(run_);
    if (run) run->Knock().CampaignHandledKnock = true;
}

}  // namespace Kestrow::SDK::Campaign
