#include "client/match/frame/results/end_game_popup_handler.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/match/frame/results/end_game_popup.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {
namespace {

/// Between the last pawn's arrival and the results.
constexpr float SecondsToCheer = 1;
/// The longest that they wait for the board.
constexpr float LongestWait = 10;

}  // namespace

void EndGamePopUpHandler::Describe(engine::ClassBuilder<EndGamePopUpHandler>& type) {
    using Self = EndGamePopUpHandler;
    type.Implements<IEndGamePopUpHandler>()
        .Inject(&Self::signals_)
        .Inject(&Self::status_)
        .Inject(&Self::winners_)
        .Inject(&Self::views_)
        .Inject(&Self::players_)
        .Inject(&Self::seats_)
        .Inject(&Self::sounds_)
        .Inject(&Self::match_)
        .Inject(&Self::endRule_);
}

void EndGamePopUpHandler::PostInjection() {
    subscriptions_ = {signals_->Subscribe<&EndGamePopUpHandler::OnWinnersReceived>(this),
                      signals_->Subscribe<&EndGamePopUpHandler::OnFinishedGame>(this)};
    const auto results = winners_->MatchResults();
    if (!results || !status_->IsInState(Domain::Models::GameStateType::FINISH)) return;
    isFinished_ = true;
    OnWinnersReceived({.MatchResults = results});
}

void EndGamePopUpHandler::Dispose() {
    matchOver_.Cancel();
    for (const auto& subscription : subscriptions_) signals_->Unsubscribe(subscription);
}

/// The server may tell them again, to somebody who comes back; the first list with the player in it counts.
void EndGamePopUpHandler::OnWinnersReceived(const Domain::Signals::WinnersReceivedSignal& signal) {
    if (isOpened_ || FindResult(match_->GetPlayerKestrowId())) return;
    results_ = MatchResult::CreateFromArray(signal.MatchResults);
    if (std::exchange(isTold_, true)) return;
    const auto* const player = KestrowLib::IGameClient::Current().PlayerVariables();
    coinsBefore_ = player ? player->Coins : 0;
    OpenWhenSeen();
}

engine::Task<> EndGamePopUpHandler::OpenWhenSeen() {
    const engine::CancellationToken match = matchOver_.Token();
    if (!match_->HasOpponentLeft()) {
        const double end = engine::TaskScheduler::Current().Clock().Time() + LongestWait;
        const std::function<bool()> isSeen = [this, end] {
            return isFinished_ || IsLastPawnHome() || engine::TaskScheduler::Current().Clock().Time() >= end;
        };
        co_await engine::Until(isSeen, match);
        co_await engine::Until([] { return !KestrowLib::ITraveler::Current().IsOnTheWay(); }, match);
        if (endRule_->HasGameEnded()) co_await engine::Delay(SecondsToCheer, match);
    }
    isOpened_ = true;
    Kestrow::SDK::Views::CloseScreens();
    OpenPopup();
}

/// Of two partners the first one to arrive waits for the other.
bool EndGamePopUpHandler::IsLastPawnHome() const { return !match_->IsRoomPairs() && endRule_->HasGameEnded(); }

const Domain::Models::MatchResult* EndGamePopUpHandler::FindResult(std::int64_t account) const {
    const auto found = std::find_if(results_.begin(), results_.end(),
                                    [account](const MatchResult& result) { return result.IdUser == account; });
    return found == results_.end() ? nullptr : &*found;
}

void EndGamePopUpHandler::OpenPopup() {
    const MatchResult* const local = FindResult(match_->GetPlayerKestrowId());
    if (!local) {  // there is nothing to show to somebody who hasn't played
        exit_ = KestrowLib::IOC::ActiveContainer::CreateInstance<MatchExit>();
        exit_->Leave();
        return;
    }
    std::vector<EndGameReward> rewards;
    for (const auto& reward : local->Rewards)
        rewards.emplace_back(reward.Base, reward.Total, reward.ParsedCurrency,
                             std::make_shared<const std::vector<Domain::Models::MatchBonus>>(reward.Bonuses));

    using enum Application::Shouter::ZuruvevShouterKeys;
    sounds_->PlaySound(local->IsWinner ? Victory : Defeat);
    KestrowLib::IShouter::Current().EnableMusic(false);  // until the next scene

    const MatchResult* const partner = GetPartnerData();
    views_->UnblockViews();  // what a step of the guide keeps closed never comes: the match would have no end
    const auto request = views_->CreateViewRequest<EndGamePopup>();
    request->AddViewParameter("localResult", *local)
        .AddViewParameter("matchResults", results_)
        .AddViewParameter("reason", local->Reason)
        .AddViewParameter("partnerResult", partner ? std::optional(*partner) : std::nullopt)
        .AddViewParameter("rewards", rewards)
        .AddViewParameter("team", GetTeamLabel(*local, partner));
    request->Execute(views_.Service());
}

/// None outside a match in pairs, or when the partner isn't known.
const Domain::Models::MatchResult* EndGamePopUpHandler::GetPartnerData() const {
    const auto* const seat = match_->IsRoomPairs() ? seats_->GetPlayerWithId(match_->GetPlayerKestrowId()) : nullptr;
    const auto* const player = seat ? players_->GetPlayerWithZone(seat->Position) : nullptr;
    const auto* const partner = player ? seats_->GetPlayerWithPosition(player->PartnerZone) : nullptr;
    return partner ? FindResult(partner->KestrowId) : nullptr;
}

EndGamePopUpHandler::Teams EndGamePopUpHandler::GetTeamLabel(const MatchResult& local,
                                                             const MatchResult* partner) const {
    if (!partner) return Teams::None;
    const auto isFirst = [this](const MatchResult& result) {
        const auto* const seat = seats_->GetPlayerWithId(result.IdUser);
        return seat && seat->Position == 0;
    };
    return isFirst(local) || isFirst(*partner) ? Teams::A : Teams::B;
}

void ResultsModule::Describe(engine::ClassBuilder<ResultsModule>& type) { type.Base<MatchModule>(); }

/// A match that is played without a screen has nowhere to show its end.
void ResultsModule::AddServices(KestrowLib::IOC::BucketBuilder& services, Domain::GameFramework::GameMode) {
    isShown_ = KestrowLib::ICurrentScene::Current().IsGame();
    if (isShown_) services.Add<IEndGamePopUpHandler, EndGamePopUpHandler>();
}

/// It listens from the start of the match.
void ResultsModule::OnMatchCreated() {
    if (isShown_) KestrowLib::IOC::ActiveContainer::Resolve<IEndGamePopUpHandler>().Service();
}

}  // namespace TandrelRudivirod::Presentation
