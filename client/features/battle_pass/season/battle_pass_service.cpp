#include "client/features/battle_pass/season/battle_pass_service.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/extensions/ranges.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/goods/wallet/user_wallet_service.h"
#include "client/features/lobby/doors.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/server/feature_service.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace Kestrow::SDK::Services::Feature::BattlePass {
namespace {

using Diagnostics::CoreLogger;
using Diagnostics::LogLevels;
using Kestrow::SDK::Http::Exceptions::RestResponseException;
using KestrowLib::IOC::ActiveContainer;

/// Seconds after which the backend is asked again whether the player's pass is premium.
constexpr float PremiumRetries[] = {1, 5, 30};

Wallet::IUserWalletService& PlayersWallet() { return ActiveContainer::Resolve<Wallet::IUserWalletService>().Service(); }

bool IsFeatureOn() {
    return ActiveContainer::Resolve<KestrowLib::Settings::IFeatureService>()->IsEnabled("battle.pass.enabled");
}

BattlePassResponse Refuse(const std::string& error, LogLevels level = LogLevels::Debug) {
    CoreLogger::BattlePass().Log(level, nullptr, nullptr)("{0}", error);
    return {error, {}};
}

template <class T>
struct Answer {
    std::optional<T> value;
    std::string error;
    bool isGone = false;     ///< the player who has asked
    bool isMissing = false;  ///< what was asked for isn't there any more
    bool isRefused = false;  ///< by the backend; any other failure may have been done, and only the answer got lost
};

template <class T, class Refusal>
engine::Task<T> Post(std::string path, engine::Table query) {
    try {
        co_return co_await KestrowLib::Backend::Post<T>(path, query, KestrowLib::BackendWebService::McMiniGames);
    } catch (const RestResponseException& problem) {
        constexpr std::int64_t PreconditionFailed = 412;
        if (!problem.Response || !problem.Response->CheckResponseCode(PreconditionFailed)) throw;
        throw Refusal(*problem.Response);
    }
}

template <class T, class Refusal = RestResponseException>
engine::Task<Answer<T>> Ask(std::string path, engine::Table query = {}) {
    Answer<T> answer;
    try {
        answer.value = co_await Post<T, Refusal>(path, query);
    } catch (const engine::OperationCanceledException&) {  // somebody else plays by now
        answer.error = "[bp] The player has gone";
        answer.isGone = true;
    } catch (const std::exception& problem) {
        answer.isMissing = dynamic_cast<const Kestrow::SDK::Http::Exceptions::RestResponseNotFoundException*>(&problem);
        answer.isRefused = Kestrow::SDK::Http::Exceptions::IsRefusal(problem);
        answer.error = "[bp] Received error " + engine::ReadableTypeName(typeid(problem));
        CoreLogger::BattlePass().Debug()("{0}: {1}", answer.error, problem.what());
    }
    co_return answer;
}

const char* NameOf(BattlePassStatus::State state) {
    return state == BattlePassStatus::State::Advanceable ? "Advanceable" : "NoAdvanceable";
}

}  // namespace

std::int64_t BattlePassStatus::GetRemainingTimeForExpiration() const {
    return EndDate - TimeUtils::CurrentAdjustedServerTimeMillis();
}

std::int64_t BattlePassStatus::GetCurrentMilestoneProgression() const {
    return PlayersWallet().CurrencyAmount(Season().GetProgressPriceType());
}

bool BattlePassStatus::HasEnoughUnlockCurrency() const {
    return PlayersWallet().HasEnoughCurrency(Season().GetUnlockPriceType(), UnlockPriceAmount);
}

BattlePassService& BattlePassService::Get() { return engine::Application::Current().Get<BattlePassService>(); }

void BattlePassService::Start() {
    auto& commands = ActiveContainer::Resolve<KestrowLib::Events::ICommandService>().Service();
    commands.Register<&BattlePassService::OnGranted>(this);
    commands.Register<&BattlePassService::OnCurrency>(this);
    using KestrowLib::ConnectionEvents;
    for (auto* login : {&ConnectionEvents::OnLoginComplete, &ConnectionEvents::OnPostMerge})
        login->AddListener<&BattlePassService::OnLogin>(this);
    ConnectionEvents::OnPlayerGone.AddListener<&BattlePassService::OnPlayerGone>(this);
    KestrowLib::ILocales::OnLocalesUpdated.AddListener<&BattlePassService::OnLocalesUpdated>(this);
}

/// At once: what the next player brings along would pay for a step of this one's pass.
void BattlePassService::OnPlayerGone() {
    wasShown_ = wasShown_ || status_;
    player_ = {};
    status_.reset();
    nextFetch_ = {};
    again_.Settle();
}

/// Who links a guest with an account stays in the lobby, and sees that account's pass. Whoever comes back after a lost
/// line may have paid for theirs meanwhile, and nobody has told this device.
void BattlePassService::OnLogin() {
    if (std::exchange(wasShown_, false) || status_) GetBattlePassStatus(true);
}

bool BattlePassService::IsBattlePassActive() const {
    return status_ && status_->GetRemainingTimeForExpiration() >= 0 && IsFeatureOn();
}

// One wish after the other

BattlePassService::Response BattlePassService::GetBattlePassStatus(bool forceUpdate) {
    const Turn turn;
    co_await Begin(turn);
    const bool isOver = status_ && status_->GetRemainingTimeForExpiration() < 0;
    if (status_ && !isOver && !forceUpdate) co_return Refuse("[bp] Already initialized");
    BattlePassResponse response;
    response.Error = co_await Fetch();
    co_return response;
}

engine::Task<std::string> BattlePassService::Fetch() {
    language_ = KestrowLib::ILocales::Current().LocaleCode();
    auto answer = co_await Ask<Models::CurrentActiveBattlePassResponse>("/battle-pass/current");
    const bool mayComeLater = !answer.value && !answer.isGone && !answer.isMissing;
    mayComeLater ? again_.Later() : again_.Settle();
    if (!answer.value) co_return answer.error;
    if (answer.value->ActiveBattlePass.BattlePass.Id == 0) co_return "[bp] Received no battle pass";
    status_ = BattlePassStatus{std::move(answer.value->ActiveBattlePass), answer.value->ProgressPriceAmount,
                               answer.value->UnlockPriceAmount};
    status_->EndDate = status_->Season().EndMilliseconds();
    CoreLogger::BattlePass().Debug()("[bp] Battle Pass id: '{0}'\nDescription: '{1}'\nMilestone '{2}'",
                                     status_->Season().Id, status_->Season().Translated.Description,
                                     status_->User().CurrentMilestone);
    nextFetch_ = {};
    Expire(nextFetch_.Token());
    TellDoor();
    Activated.InvokeSafe();
    co_return "";
}

BattlePassService::Response BattlePassService::FindOut(std::string error, bool isRefused,
                                                       std::function<bool()> isDone) {
    BattlePassResponse response{.Error = error};
    const std::int32_t season = status_->Season().Id;
    const std::string problem = co_await Fetch();
    if (isRefused) co_return response;
    const bool isKnown = problem.empty() && status_->Season().Id == season;  // the next one says nothing of the last
    if (isKnown && isDone()) response.Error.clear();
    response.IsUnknown = !isKnown;
    co_return response;
}

BattlePassService::Response BattlePassService::RequestAdvance() { return Step(false); }
BattlePassService::Response BattlePassService::RequestUnlock() { return Step(true); }

BattlePassService::Response BattlePassService::Step(bool isPaid) {
    const Turn turn;
    co_await Begin(turn);
    if (!status_)
        co_return Refuse(isPaid ? "[bp] Unable to unlock. BP does not exists"
                                : "[bp] Unable to advance. BP does not exists");
    if (status_->BattlePassCompleted()) {
        const std::string state = NameOf(status_->CurrentState());
        if (!isPaid) co_return Refuse("[bp] Unable to advance. Current state: " + state);
        CoreLogger::BattlePass().Warning()("[bp] Unable to unlock. The current state is {0}", state);
        co_return Refuse("[bp] Unable to advance. The current state is " + state);
    }
    const bool hasEnough = isPaid ? status_->HasEnoughUnlockCurrency()
                                  : status_->GetCurrentMilestoneProgression() >= status_->ProgressPriceAmount;
    if (!hasEnough && isPaid) co_return Refuse("[bp] Unable to unlock. Not enough currency", LogLevels::Warning);
    if (!hasEnough) co_return Refuse("[bp] Unable to advance. Not enough currency");

    const std::string path =
        "/battle-pass/" + std::to_string(status_->Season().Id) + "/path/" + (isPaid ? "unlock" : "advance");
    const std::int32_t before = status_->User().CurrentMilestone;
    const auto answer = co_await Ask<Models::BattlePassStepResponse, BattlePassUnableToAdvancePathException>(path);
    if (answer.isGone) co_return BattlePassResponse{answer.error};
    if (!answer.value) {
        const std::function<bool()> isDone = [this, before] { return status_->User().CurrentMilestone > before; };
        const BattlePassResponse response = co_await FindOut(answer.error, answer.isRefused, isDone);
        if (!response.HasError()) Advanced.InvokeSafe();
        co_return response;
    }
    status_->ActiveBattlePass.UserBattlePass = answer.value->UserBattlePass;
    status_->ProgressPriceAmount = answer.value->ProgressPriceAmount;
    status_->UnlockPriceAmount = answer.value->UnlockPriceAmount;
    CoreLogger::BattlePass().Debug()(isPaid ? "[bp] Unlocked path '{0}' positions until milestone '{1}'"
                                            : "[bp] Advanced path '{0}' positions until milestone '{1}'",
                                     answer.value->PositionsToAdvance, status_->User().CurrentMilestone);
    TellDoor();
    Advanced.InvokeSafe();
    co_return BattlePassResponse();
}

BattlePassService::Response BattlePassService::RequestCollect(std::int32_t milestone, bool premium) {
    const Turn turn;
    co_await Begin(turn);
    if (!status_) co_return Refuse("[bp] Unable to collect. BP does not exists");
    if (status_->User().MilestoneAlreadyCollected(milestone, premium))
        co_return Refuse("[bp] This milestone has been already collected", LogLevels::Warning);

    const std::string path =
        "/battle-pass/" + std::to_string(status_->Season().Id) + "/milestone/" + std::to_string(milestone);
    const engine::Table query{{"premium", premium ? "True" : "False"}};
    std::vector<Models::Benefit> offered;
    if (KestrowLib::Extensions::MiscExt::InRange(status_->Milestones(), milestone - 1))
        offered = status_->Milestones()[std::size_t(milestone - 1)].BenefitsOf(premium);
    using Collected = Models::BattlePassCollectMilestoneResponse;
    auto answer = co_await Ask<Collected, BattlePassMilestoneAlreadyCollectedException>(path, query);
    if (answer.isGone) co_return BattlePassResponse{answer.error};
    if (!answer.value) {
        const std::function<bool()> isDone = [this, milestone, premium] {
            return status_->User().MilestoneAlreadyCollected(milestone, premium);
        };
        BattlePassResponse response = co_await FindOut(answer.error, answer.isRefused, isDone);
        if (!response.HasError()) {
            response.Benefits = offered;
            RewardCollected.InvokeSafe();
        }
        co_return response;
    }
    status_->ActiveBattlePass.UserBattlePass = answer.value->UserBattlePass;
    TellDoor();
    RewardCollected.InvokeSafe();
    co_return BattlePassResponse{"", std::move(answer.value->Benefits)};
}

// What happens meanwhile

void BattlePassService::TellDoor() const {
    KestrowLib::Doors::Current().SetBadge("season", IsBattlePassActive() ? status_->User().PendingPrizes() : 0);
}

/// The season has a name in each language.
void BattlePassService::OnLocalesUpdated(const std::string& language) {
    if (status_ && language != language_) GetBattlePassStatus(true);
}

/// By the server's clock: the game may sleep in the meantime.
engine::Task<> BattlePassService::Expire(engine::CancellationToken isLatest) {
    if (status_->GetRemainingTimeForExpiration() < 0) co_return;
    const std::int64_t end = status_->Season().EndMilliseconds();  // asked for in every frame
    const std::function<bool()> isDue = [this, end] {
        return TimeUtils::CurrentAdjustedServerTimeMillis() > end && !isHeld_;
    };
    co_await engine::Until(isDue, isLatest);
    co_await GetBattlePassStatus(true);
    TellDoor();
    Expired.InvokeSafe();
}

void BattlePassService::OnCurrency(const KestrowLib::Events::UserCurrencyUpdatedEvent& event) {
    if (status_ && event.CurrencyType == status_->Season().GetProgressPriceType() && IsFeatureOn()) RequestAdvance();
}

void BattlePassService::OnGranted(const Items::Events::GrantInventoryItemsEvent& event) {
    if (!status_ || status_->User().PremiumPath || !IsFeatureOn()) return;
    const auto isPass = [this](const auto& item) { return item.IdItem == status_->Season().IdPremiumPathItem; };
    if (std::ranges::any_of(event.Data.AddedItems, isPass)) BecomePremium();
}

/// Nobody celebrates over locked rewards: the backend may need a moment, or not answer at first.
engine::Task<> BattlePassService::BecomePremium() {
    const auto isPremium = [this] { return status_ && status_->User().PremiumPath; };
    const engine::CancellationToken buyer = player_.Token();
    co_await GetBattlePassStatus(true);
    for (const float seconds : PremiumRetries) {
        if (isPremium()) break;
        co_await engine::Delay(seconds, buyer);
        co_await GetBattlePassStatus(true);
    }
    if (!buyer.IsCancelled() && isPremium()) UpdatedToPremium.InvokeSafe();
}

}  // namespace Kestrow::SDK::Services::Feature::BattlePass
