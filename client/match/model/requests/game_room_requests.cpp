/*
 * Sends the player's commands to the game server and turns each answer into a task. SendAsync
 * gives PendingCalls a lambda that calls the matching method of IGameServiceController with the
 * callback for the answer. The commands of a turn pass IsExpected first and are held back when the
 * server doesn't wait for them; the other requests go out in any state. The lambdas capture by
 * reference, which holds because Start runs them before it returns.
 */
#include "client/match/model/requests/game_room_requests.h"

#include "client/base/core/ioc/bucket.h"

namespace TandrelRudivirod::Domain::Requests {
namespace {

using engine::Task;
using Models::GameStateType;

/// There was nothing to send, and nothing is wrong: the caller goes on as if the server had accepted.
Task<bool> HeldBack() { return Task<bool>::Done(true); }

}  // namespace

// While the first call is on its way, or once it was accepted, a second one gets the same task and
// its index is ignored. After a refusal or a failure the roll is sent again.
Task<bool> AcceptDiceRequest::SendAsync(int diceIndex) {
    if (!IsExpected(GameStateType::PREPARING_MOVE)) return HeldBack();
    // The result is read only when the task has succeeded, since a failed one has none.
    const bool isRefused =
        sent_ && sent_->IsDone() && (sent_->Status() != engine::TaskStatus::Succeeded || !sent_->Result());
    if (!sent_ || isRefused) {
        sent_ = calls_.Start([&](Callback callback) { game_->RequestAcceptDice(diceIndex, std::move(callback)); });
    }
    return *sent_;
}

// Dropping sent_ as well keeps a cancelled task from being handed out later.
void AcceptDiceRequest::Dispose() {
    CancelAllPending();
    Reset();
}

void RolledDiceRequest::Describe(engine::ClassBuilder<RolledDiceRequest>& type) {
    type.Base<StateMachineCommonRequest>().Inject(&RolledDiceRequest::config_);
}

Task<bool> RolledDiceRequest::SendAsync() {
    if (!IsExpected(GameStateType::PREPARING_MOVE) || !config_->IsReRollEnabled()) return HeldBack();
    return calls_.Start([&](Callback callback) { game_->RequestRolledDice(std::move(callback)); });
}

void MoveRequest::Describe(engine::ClassBuilder<MoveRequest>& type) {
    type.Base<StateMachineCommonRequest>().Inject(&MoveRequest::modes_);
}

Task<bool> MoveRequest::SendAsync(MoveRequestData data) {
    if (!IsExpected(GameStateType::MOVING)) return HeldBack();
    // OnAnswered runs before the task completes, so whoever awaits the move finds the match
    // already updated.
    return calls_.Start(
        [&](Callback callback) { game_->RequestMove(data.DiceValues, data.PawnId, std::move(callback)); },
        engine::Delegate<void(bool)>::Of<&MoveRequest::OnAnswered>(this));
}

// Runs after a refusal too, and after an answer to a cancelled call.
void MoveRequest::OnAnswered(bool) {
    // The match may be over by now.
    if (auto* match = modes_->GetGameModeProvider().CurrentGameMode()) match->UpdateState();
}

Task<bool> EndTurnRequest::SendAsync() {
    if (!IsExpected(GameStateType::END_TURN)) return HeldBack();
    return calls_.Start([&](Callback callback) { game_->RequestEndTurn(std::move(callback)); });
}

// Not checked with IsExpected, which would hold it back during an auto move.
Task<bool> ManualAbsentRequest::SendAsync(bool isAbsent) {
    return calls_.Start([&](Callback callback) { game_->RequestManualAbsent(isAbsent, std::move(callback)); });
}

Task<bool> AcceptWinRequest::SendAsync(bool accept) {
    return calls_.Start([&](Callback callback) { game_->RequestAcceptWin(accept, std::move(callback)); });
}

Task<bool> PlayGameRequest::SendAsync(PlayGameRequestData data) {
    return calls_.Start([&](Callback callback) { game_->RequestPlayGame(data.Token, data.Mode, std::move(callback)); });
}

Task<bool> ExitGameRequest::SendAsync(bool notPlaying) {
    return calls_.Start([&](Callback callback) { game_->RequestExitGame(notPlaying, std::move(callback)); });
}

Task<bool> DestroyRookieRequest::SendAsync() {
    return calls_.Start([&](Callback callback) { game_->RequestDestroyRookie(std::move(callback)); });
}

void AddMatchRequests(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<IManualAbsentRequest, ManualAbsentRequest>()
        .Add<IAcceptDiceRequest, AcceptDiceRequest>()
        .Add<IRolledDiceRequest, RolledDiceRequest>()
        .Add<IEndTurnRequest, EndTurnRequest>()
        .Add<IAcceptWinRequest, AcceptWinRequest>()
        .Add<IMoveRequest, MoveRequest>();
}

}  // namespace TandrelRudivirod::Domain::Requests
