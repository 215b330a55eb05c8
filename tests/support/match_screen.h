/*
 * Plays the part of the screen for the turn flow: each signal that would start an animation or
 * wait for a tap starts a coroutine here, which pauses and then publishes the signal that the flow
 * waits for. Open has to come first for each match, as it clears the book and announces the room.
 * The sources hand_, roll_ and move_ belong to taps, rolls and movements. The drawn squares in
 * pawns_ follow the movements and are compared with the provider's when a turn ends.
 */
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/model/model/match_result.h"
#include "client/match/model/providers/config_provider.h"
#include "client/match/model/providers/last_movement_provider.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/model/providers/step_provider.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/neighbours/i_pawns_position_sync.h"
#include "client/match/turn/signals/turn_signals.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "engine/base/random.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain {

/// Stands for the screen of a match and for the player in front of it: answers the turn flow as dice, pawns and taps
/// would, after the time that they would take, and keeps book of where the drawn pawns stand.
class MatchScreen : public StateMachines::Pawns::IPawnsPositionSync {
public:
    // The same seed gives the same choices as long as the signals come in the same order, since
    // all choices draw from one random_.
    struct Options {
        std::uint64_t seed = 1;
        /// Of each animation, and of each decision of the player. 0 answers inside the signal.
        float seconds = 0;
    };

    // Subscribes once for the life of the object, so one screen can serve several matches, each
    // begun by Open.
    MatchScreen() {
        using namespace Signals::Game;
        auto& signals = Get<Kestrow::SDK::React::ISignalBus>();
        signals.Subscribe<&MatchScreen::OnStatus>(this);
        signals.Subscribe<&MatchScreen::OnPrepareRollDice>(this);
        signals.Subscribe<&MatchScreen::OnRolled>(this);
        signals.Subscribe<&MatchScreen::OnTimer>(this);
        signals.Subscribe<&MatchScreen::OnRecovered>(this);
        signals.Subscribe<&MatchScreen::OnSelectablePawns>(this);
        signals.Subscribe<&MatchScreen::OnMovement>(this);
        signals.Subscribe<&MatchScreen::OnDeath>(this);
        signals.Subscribe<&MatchScreen::OnStartedTurn>(this);
        signals.Subscribe<&MatchScreen::OnEndedTurn>(this);
        signals.Subscribe<&MatchScreen::OnFinishedGame>(this);
        signals.Subscribe<&MatchScreen::OnWinners>(this);
        signals.Subscribe<&MatchScreen::OnManualAbsent>(this);
    }

    /// Puts a match together for the room that the player has joined, as the travel to it would.
    void Open(Options options) {
        options_ = options;
        random_ = engine::Random(options.seed);
        auto& modes = Get<GameFramework::IGameModeLoader>();
        auto& server = Get<KestrowLib::IGameServerClient>();
        isFinished_ = false;
        results_.clear();
        pawns_.clear();
        misplaced.clear();
        // The book is cleared before anything is announced, because signals that come while the
        // match is put together count already.
        localTurns = turns = localMovements = movements = movementsTold = kills = reRolls = recoveries = absences = 0;
        modes.GetGameModeProvider().Init();
        KestrowLib::SceneTravel::OnTravelComplete.InvokeSafe("start", "match");
        auto& match = Get<GameFramework::IGameModeController>();
        // Nothing is created here, so both waits for pawns and players are completed by hand
        // before the server hears that the client is ready.
        match.PawnsCreatedCompletionSource.Complete();
        match.PlayersCreatedCompletionSource.Complete();
        server.SendRoomRequest("game.clientReady", {{"id", server.GetPlayerKestrowId()}});
    }

    /// The screen has shown the match to its end.
    bool IsFinished() const { return isFinished_ && !results_.empty(); }
    const std::vector<Models::MatchResult>& Results() const { return results_; }
    /// The player doesn't touch anything.
    void SetAsleep(bool isAsleep) { isAsleep_ = isAsleep; }

    int localTurns = 0;
    int turns = 0;
    int localMovements = 0;
    int movements = 0;
    /// As the server tells them, before they are shown.
    int movementsTold = 0;
    int kills = 0;
    int reRolls = 0;
    /// The server took over because nothing came from here.
    int absences = 0;
    int recoveries = 0;
    /// Pawns that did not stand where the server had them when a turn ended.
    std::vector<std::string> misplaced;

private:
    template <class Service>
    static Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }
    template <class Signal>
    static void Publish(const Signal& signal) {
        Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
    }
    // With 0 seconds it doesn't wait at all, so the caller goes straight on within the same
    // signal.
    engine::Task<> Pause(engine::CancellationToken until = {}) {
        if (options_.seconds > 0) co_await engine::Delay(options_.seconds, until);
    }

    // The player

    void OnPrepareRollDice(const Signals::Game::PrepareRollDiceSignal&) {
        hand_ = engine::CancellationSource();
        if (!isAsleep_) TapDice(hand_.Token());
    }
    // Waits for a frame even when the options say 0 seconds, so the tap never comes inside the
    // signal that asks for it.
    engine::Task<> TapDice(engine::CancellationToken hand) {
        co_await engine::NextFrame(hand);  // nobody taps dice that are just being armed
        co_await Pause(hand);
        Publish(Signals::Game::DiceClickedSignal());
    }
    void OnSelectablePawns(const Signals::Game::SelectablePawnsSignal& signal) {
        hand_ = engine::CancellationSource();
        if (!isAsleep_ && !signal.SelectablePawns.empty()) ChooseMovement(signal, hand_.Token());
    }
    // Takes the offer by value, since the signal may be gone after the first pause. The pawn is
    // published first and the dice after a second pause, as two taps would come. The dice values
    // are picked before that, so nothing is read from the offer any more.
    engine::Task<> ChooseMovement(Signals::Game::SelectablePawnsSignal offer, engine::CancellationToken hand) {
        co_await Pause(hand);
        const auto& pawn = Any(offer.SelectablePawns);
        const auto* movements = offer.DiceRollToMovement->GetPossibleMovementsForPawn(pawn.PawnId);
        Signals::Game::SelectedDiceSignal dice;
        dice.DiceValues = Any(*movements).RollValues;
        Signals::Game::SelectedPawnSignal selected;
        selected.PawnId = pawn.PawnId;
        selected.Selected = true;
        Publish(selected);
        co_await Pause(hand);
        Publish(dice);
    }
    template <class T>
    const T& Any(const std::vector<T>& choices) {
        // The choices must not be empty, as the index isn't checked.
        return choices[std::size_t(random_.Below(int(choices.size())))];
    }

    // The dice

    void OnRolled(const Signals::Game::RolledDiceResultReceivedSignal&) {
        roll_ = engine::CancellationSource();
        ShowRoll(roll_.Token());
    }
    // Ends the dice animation and then settles the offer to roll again. Without such offers in the
    // config the decision is a rejection at once; with them, about half are rejected and the
    // others send a request with the present dice index.
    engine::Task<> ShowRoll(engine::CancellationToken roll) {
        Signals::Game::FinishedDiceAnimationSignal finished;
        // Asked before the pause, so that it tells whose turn it was when the roll came.
        finished.IsLocal = Get<Providers::IPlayerStatusProvider>().IsLocalTurn();
        co_await Pause(roll);
        Publish(finished);
        const bool isOffered = Get<Providers::IConfigProvider>().Config()->ReRollEnabled;
        auto& offer = Get<Providers::IReRollStateProvider>();
        // Offers are enabled but no timer runs for this roll, so there is nothing to decide and no
        // decision is published.
        if (isOffered && !offer.ActiveReRollTimer) co_return;
        if (isOffered) co_await Pause(roll);
        offer.ActiveReRollTimer = false;
        Signals::Game::ReRollDecisionTakenSignal decision;
        // Draws a random number only when there is an offer, so rolls without one don't shift the
        // later choices.
        decision.RejectedReRoll = !isOffered || random_.Below(2) == 0;
        Publish(decision);
        if (decision.RejectedReRoll) co_return;
        ++reRolls;
        Get<Requests::IAcceptDiceRequest>().SendAsync(Get<Providers::IDiceIndexProvider>().DiceIndex);
    }
    void OnTimer(const Signals::RoomVars::LastTimerChangedSignal& signal) {
        // Only switches the offer on; ShowRoll switches it off when it decides.
        if (signal.IsReRoll) Get<Providers::IReRollStateProvider>().ActiveReRollTimer = true;
    }

    // The pawns

    void OnMovement(const Signals::Game::EnteredMovementSignal& signal) {
        ++movements;
        // A movement that already brings its killed pawn is not counted as local, even in a local
        // turn.
        localMovements += !signal.KilledPawn && isLocalTurn_;
        // A new source for each movement, because RepositionAllPawns may have cancelled the one
        // before.
        move_ = engine::CancellationSource();
        MovePawn(signal, move_.Token());
    }
    // Shows one movement: first the kill, if there is one, then the arrival. The drawn square
    // changes only after the last pause, so a movement that is cancelled earlier leaves the pawn
    // where it was.
    engine::Task<> MovePawn(Signals::Game::EnteredMovementSignal signal, engine::CancellationToken move) {
        const auto& movement = *signal.SimulatedMovement;
        Signals::Game::FinishedMovementSignal finished;
        finished.Movement = signal.SimulatedMovement;
        finished.Pawn.PawnId = signal.SelectedPawn;
        finished.Pawn.SquareId = movement.ToSquare.SquareId;
        if (movement.HasKill()) {
            // A kill that starts from zone position 0 publishes the finished movement twice: here
            // with HasKill set, and at the end without it. Other kills publish it only at the end.
            finished.HasKill = movement.FromSquare.SquareId.ZonePosition == 0;
            if (finished.HasKill) Publish(finished);
            co_await Pause(move);
            auto killed = signal.KilledPawn;
            if (!killed) {
                // The movement was shown before the server told who was killed, so this looks
                // again until the answer is there or the movement is cancelled.
                co_await engine::Until([&] { return bool(killed = FindKilled(signal)); }, move);
            }
            ++kills;
            Signals::Game::DiePawnSignal die;
            die.Pawn = killed->Pawn;
            die.To = killed->To;
            Publish(die);
            finished.HasKill = false;
        }
        co_await Pause(move);
        pawns_[signal.SelectedPawn] = movement.ToSquare.SquareId;
        if (movement.ToSquare.Type == Models::SquareType::END) {
            Signals::Game::GoalReachedSignal goal;
            goal.PawnZone = signal.SelectedPawn.Zone;
            Publish(goal);
        }
        Publish(finished);
    }
    /// Told by the server after the movement that was shown ahead of it.
    static std::optional<Models::KilledPawn> FindKilled(const Signals::Game::EnteredMovementSignal& signal) {
        const auto last = Get<Providers::ILastMovementProvider>().LastMovement();
        // Pawn and target square must both fit; otherwise the last movement is still an older one,
        // and its killed pawn would be taken for this one's.
        const bool isThis = last && last->Pawn.PawnId == signal.SelectedPawn && !last->Movements.empty() &&
                            last->Movements.front().ToSquare == signal.SimulatedMovement->ToSquare;
        return isThis ? last->KilledPawn : std::nullopt;
    }
    // Also hears the signal that MovePawn publishes itself, which is how the killed pawn gets its
    // new square in the book.
    void OnDeath(const Signals::Game::DiePawnSignal& signal) { pawns_[signal.Pawn] = signal.To; }

    void RepositionAllPawns() override {
        // A movement still under way would otherwise write its target over the squares taken
        // below.
        move_.Cancel();
        for (const auto& pawn : Get<Providers::IPawnsProvider>().GetAllPawns()) {
            // Takes over the provider's square in any case, but reports a difference only at the
            // end of a turn. A pawn drawn on A that the provider has on B gives "pawn on A, not on
            // B", and from then on it stands on B.
            const auto before = std::exchange(pawns_[pawn.PawnId], pawn.SquareId);
            if (isTurnEnding_ && before != pawn.SquareId) {
                misplaced.push_back(pawn.PawnId.ToString() + " on " + before.ToString() + ", not on " +
                                    pawn.SquareId.ToString());
            }
        }
        // Only the first call after a turn's end compares; later ones just take over the squares.
        isTurnEnding_ = false;
    }

    // The match

    void OnRecovered(const Signals::Game::RecoveredFromBackgroundSignal&) { ++recoveries; }
    void OnStatus(const Signals::RoomVars::StatusChangeSignal& signal) {
        const int step = Get<Providers::IStepProvider>().Step();
        // The same step can be told more than once. Going from step 4 to 5 with a MOVE adds one to
        // movementsTold; another status for step 5 adds nothing.
        const bool isNew = std::exchange(step_, step) != step;
        movementsTold += isNew && signal.Status->CurrentAction == Models::GameActionType::MOVE;
    }
    void OnStartedTurn(const Signals::Game::StartedTurnSignal& signal) {
        ++turns;
        localTurns += signal.IsLocalTurn;
        isLocalTurn_ = signal.IsLocalTurn;
        // Once the next turn has begun, differences no longer belong to the end of the last one.
        isTurnEnding_ = false;
    }
    void OnEndedTurn(const Signals::Game::EndedTurnSignal&) { isTurnEnding_ = true; }
    void OnFinishedGame(const Signals::Game::FinishedGameSignal&) { isFinished_ = true; }
    void OnManualAbsent(const Signals::ManualAbsentSignal&) { ++absences; }
    void OnWinners(const Signals::WinnersReceivedSignal& signal) {
        results_ = Models::MatchResult::CreateFromArray(signal.MatchResults);
    }

    Options options_;
    engine::Random random_{1};
    engine::CancellationSource hand_, roll_, move_;
    std::map<Models::PawnId, Models::SquareId> pawns_;
    std::vector<Models::MatchResult> results_;
    int step_ = -1;
    bool isFinished_ = false;
    // Read when the signal for a tap comes, so a tap already under way still happens. Rolls and
    // movements are shown all the same.
    bool isAsleep_ = false;
    bool isLocalTurn_ = false;
    bool isTurnEnding_ = false;
};

}  // namespace TandrelRudivirod::Domain
