/*
 * Drives one match by what the server reports. Signals about the room and its users mark a check,
 * the base class turns FindState's answer into StartMatch or FinishMatch, and Disable closes
 * everything down. Beside this runs the claim of a win: a departed opponent or a mended connection
 * arms canClaimWin_, ClaimWin spends it once the own seat allows it, and AcceptWin repeats what
 * was refused. After isOver_ is set, neither path does anything more.
 */
#include "client/match/model/composition/game_mode_controller.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/match/model/requests/pending_calls.h"
#include "client/match/model/service/room_variables.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::GameFramework {
namespace {

using Kestrow::SDK::Gameplay::MatchState;
using KestrowLib::ConnectionEvents;
using KestrowLib::SceneTravel;
using KestrowLib::ServerObject;

// The pause after a claim that wasn't accepted, before AcceptWin tries again.
constexpr float BetweenClaims = 2;
/// The longest that the end of a match waits for its last pawn.
constexpr float LastMoveSeconds = 10;

}  // namespace

void GameModeController::Describe(engine::ClassBuilder<GameModeController>& type) {
    using Self = GameModeController;
    type.Base<BaseGameMode>()
        .Implements<IGameModeController>()
        .Inject(&Self::signals_)
        .Inject(&Self::game_)
        .Inject(&Self::status_)
        .Inject(&Self::config_)
        .Inject(&Self::seats_)
        .Inject(&Self::players_)
        .Inject(&Self::lastTimer_)
        .Inject(&Self::autoMove_)
        .Inject(&Self::turns_)
        .Inject(&Self::endRule_)
        .Inject(&Self::acceptWin_);
}

void GameModeController::PostInjection() {
    BaseGameMode::PostInjection();
    // Both listen from now on.
    turns_.Service();
    endRule_.Service();
    subscriptions_ = {signals_->Subscribe<&GameModeController::OnGoalReached>(this),
                      signals_->Subscribe<&GameModeController::OnRoomVariables>(this),
                      signals_->Subscribe<&GameModeController::OnUserVariables>(this),
                      signals_->Subscribe<&GameModeController::OnUserEnteredGame>(this),
                      signals_->Subscribe<&GameModeController::OnUserLeftGame>(this),
                      signals_->Subscribe<&GameModeController::OnPlayerStatusChanged>(this)};
    SceneTravel::OnTravelComplete.AddListener<&GameModeController::OnTravelComplete>(this);
    ConnectionEvents::OnRecoveredConnection.AddListener<&GameModeController::OnLineMended>(this);

    if (!game_->RoomVariables()) game_->CreateRoomVariables();
    if (!game_->UserVariables()) game_->CreateUserVariables();
    // This only marks a check for the late pass, so lastMatchStatus_ is already set below when
    // FindState first compares against it.
    UpdateState();
    const auto status = status_->Status();
    const auto room = game_->RoomVariables();
    // The room has variables but no status of its own yet, so whatever the provider holds belongs
    // to an earlier match. FindState ignores that very object until the provider gives another
    // one.
    if (room && !room->Status()) {
        lastMatchStatus_ = status;
    } else if (status && !status->IsNewGame()) {
        OnLineMended();  // the player comes back into it
    }
}

// After a match that finished by itself, Disable runs here a second time, so whatever it calls has
// to bear being repeated.
void GameModeController::Reset() {
    BaseGameMode::Reset();
    Disable();
    for (const auto& subscription : subscriptions_) signals_->Unsubscribe(subscription);
}

std::optional<MatchState> GameModeController::FindState() const {
    const auto status = status_->Status();
    // No answer leaves the base class's check pending, so a status that comes later is still
    // picked up without a new signal.
    if (isOver_ || !status || status == lastMatchStatus_) return {};
    switch (status->CurrentState) {
        case Models::GameStateType::NEW_GAME:
            return MatchState::PreMatch;
        case Models::GameStateType::PREPARING_MOVE:
        case Models::GameStateType::MOVING:
        case Models::GameStateType::END_TURN:
            return MatchState::InProgress;
        case Models::GameStateType::FINISH:
            return MatchState::PostMatch;
    }
    // A server state that none of the cases names ends up here; GoTo logs it and throws if it is a
    // change.
    return MatchState::Invalid;
}

// The pawns and the players' boxes may be completed in either order, as both are awaited before
// the first turn.
engine::Task<> GameModeController::StartMatch() {
    game_->ForceUpdateRoomAndUserVariables();
    co_await PawnsCreatedCompletionSource.Task();
    co_await PlayersCreatedCompletionSource.Task();
    turns_->StartMatch();
}

engine::Task<> GameModeController::FinishMatch() {
    // With the opponent gone there is no last move to wait for.
    if (!leaver_ && !IsLastMoveSeen()) {
        // OnGoalReached completes this source for every goal of the match, so a fresh one is
        // needed; an earlier goal would otherwise end the wait at once. What comes first, the next
        // goal or the timer after 10 seconds, lets the match finish.
        endOfMoves_ = {};
        engine::TaskScheduler::Current().Call(LastMoveSeconds, [end = endOfMoves_]() mutable { end.Complete(); });
        co_await endOfMoves_.Task();
    }
    // Published before Disable, which resets the game data and disposes of the providers that
    // listeners may still want to read.
    signals_->Publish(Signals::Game::FinishedGameSignal());
    Disable();
}

/// Whether no pawn is on its way into the goal: the server is ahead of the screen.
bool GameModeController::IsLastMoveSeen() const {
    // Not checked for null: FinishMatch is reached through FindState, which gives PostMatch only
    // when there is a status.
    const auto status = status_->Status();
    const auto& last = status->LastMovement;
    if (!last || status->CurrentAction != Models::GameActionType::MOVE) return true;
    const bool isIntoGoal = std::any_of(last->Movements.begin(), last->Movements.end(), [](const auto& movement) {
        return movement.ToSquare.Type == Models::SquareType::END;
    });
    // A move that ends on a plain square needs no wait. If a pawn of zone 2 moves onto an END
    // square, the answer is true only once the rule counts all pawns of zone 2 in the goal.
    return !isIntoGoal || endRule_->AreAllPawnsInGoal(last->Pawn.PawnId.Zone);
}

void GameModeController::Disable() {
    // Comes first, so that whatever the calls below set off finds the match over in FindState and
    // ClaimWin.
    isOver_ = true;
    ForgetState();
    game_->ResetData();
    MatchOver.Invoke();
    autoMove_->Dispose();
    lastTimer_->Dispose();
    players_->Dispose();
    seats_->Dispose();
    leaver_.reset();
    canClaimWin_ = false;
    for (auto* source :
         {&TravelCompletionSource, &PawnsCreatedCompletionSource, &PlayersCreatedCompletionSource, &endOfMoves_})
        source->Cancel();
    SceneTravel::OnTravelComplete.RemoveListener<&GameModeController::OnTravelComplete>(this);
    ConnectionEvents::OnRecoveredConnection.RemoveListener<&GameModeController::OnLineMended>(this);
}

void GameModeController::OnTravelComplete(const std::string&, const std::string&) {
    TravelCompletionSource.Complete();
    // What is left of another match ends here. In this one the server may be playing for whoever comes back.
    autoMove_->Dispose();
    const auto room = game_->RoomVariables();
    if (room && room->AutoMove()) autoMove_->OnAutoMoveReceived(true);
}

// The opponent

void GameModeController::OnUserLeftGame(const Signals::UserExitSignal& signal) {
    const auto config = config_->Config();
    // Only a duel can be won by a departure. With 2 seats taken the check goes on, with 3 or 4 it
    // stops here; without a seat list the amount is 0 and it goes on as well.
    if (signal.User->isItMe || (config && config->Pairs) || GetCurrentPlayersAmount() > 2) return;
    if (IsOpponentHere(signal.Id)) return;  // it was a spectator
    // Arms the claim without sending it. OnPlayerStatusChanged sends it when the own seat shows
    // CanAcceptWin.
    canClaimWin_ = true;
    // Before the start somebody else takes the seat, and after the end everybody leaves.
    const auto state = FindState();
    // Without a state the match may well be in progress, so that counts as a departure too. The
    // first name is kept.
    if (!leaver_ && (!state || state == MatchState::InProgress)) leaver_ = signal.User->name;
}

/// The seat may have been given to the server before the news that its player has left.
bool GameModeController::IsOpponentHere(std::int32_t leaver) const {
    // Looks for a seat that is neither the own one nor the leaver's and whose player is in the
    // room. With player 7 as opponent, the exit of 9 finds 7 and gives true; the exit of 7 finds
    // nobody. A seat taken over by somebody who isn't among the room's users doesn't count either.
    const auto seats = seats_->Status();
    const auto room = game_->GetLastJoinedRoom();
    return seats && room && std::any_of(seats->Players.begin(), seats->Players.end(), [&](const auto& seat) {
               return seat.KestrowId != GetPlayerKestrowId() && seat.PlayerId != leaver &&
                      room->FindUser(seat.PlayerId);
           });
}

void GameModeController::OnUserEnteredGame(const Signals::UserEnterSignal& signal) {
    // An empty leaver_ equals no name, so this also returns when nobody is missed.
    if (signal.User->name != leaver_) return;
    leaver_.reset();
    canClaimWin_ = false;
}

void GameModeController::OnLineMended() {
    canClaimWin_ = true;
    ClaimWin();
}

void GameModeController::ClaimWin() {
    const auto* own = seats_->GetPlayerWithPosition(seats_->GetLocalPlayerZone());
    if (isOver_ || !own || !own->CanAcceptWin) return;
    // The exchange spends the flag before the request goes out, so further status signals
    // meanwhile don't send a second claim. An early return above leaves the flag armed for the
    // next signal.
    if (std::exchange(canClaimWin_, false)) AcceptWin();
    UpdateState();
}

/// A server that has just gone on with the match refuses, and is asked again.
engine::Task<> GameModeController::AcceptWin() {
    bool isAccepted = false;
    try {
        isAccepted = co_await acceptWin_->SendAsync(true);
    } catch (const Requests::GameServerResultException& refusal) {
        RudivirodLogger::Rudivirod().Warning()("The win isn't given yet: {0}", refusal);
    }
    if (isAccepted) co_return;
    co_await engine::Delay(BetweenClaims);
    // Goes back through ClaimWin instead of sending directly, so the flag is armed again and the
    // seat checked anew. If the match is over or the offer withdrawn by then, nothing is sent. An
    // answer of false takes this way just like a refusal.
    OnLineMended();
}

// The room

bool GameModeController::IsRoomPairs() const {
    return ServerObject(game_->GetRoomVariables("r")).GetBool("pairs", false);
}

std::int64_t GameModeController::GetRoomBagCoins() const {
    return ServerObject(game_->GetRoomVariables("r")).GetLong("bal", 0);
}

int GameModeController::GetMaxPlayers() const {
    const auto room = game_->GetLastJoinedRoom();
    return room ? room->maxUsers : 0;
}

int GameModeController::GetCurrentPlayersAmount() const {
    const auto seats = seats_->Status();
    return seats ? int(seats->Players.size()) : 0;
}

std::string GameModeController::GetCurrentGameType() const {
    // Pairs go before the seat count, so a pairs room with 4 seats is "PAIRS" and not
    // "FOURPLAYERS".
    if (IsRoomPairs()) return "PAIRS";
    // Counts the seats of the room, not those taken: 3 players in a room for 4 still give
    // "FOURPLAYERS". No room gives 0 and so "OTHER".
    switch (GetMaxPlayers()) {
        case 4:
            return "FOURPLAYERS";
        case 2:
            return "TWOPLAYERS";
        default:
            return "OTHER";
    }
}

}  // namespace TandrelRudivirod::Domain::GameFramework
