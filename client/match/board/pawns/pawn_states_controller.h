#pragma once

#include <memory>
#include <optional>

#include "client/base/core/statemachine/state_machine.h"
#include "client/match/board/pawns/bonus_move_message.h"
#include "client/match/board/pawns/movements.h"
#include "client/match/board/pawns/pawn_side_effects_controller.h"
#include "client/match/board/pawns/pawn_states_provider.h"
#include "client/match/board/pawns/side_effects_feedback.h"
#include "client/match/board/positions/square_position_provider.h"
#include "client/match/model/neighbours/i_auto_move_data_transport.h"
#include "client/match/model/providers/config_provider.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/signals/turn_signals.h"
#include "client/screens/fx/players/animation_player.h"
#include "engine/anim/skeleton_player.h"
#include "engine/assets/data_asset.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

/// How pawns move.
class PawnValues : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<PawnValues>& type);

    int ShortMovementSteps = 6;        ///< that a pawn walks; for more it glides
    float DirectMovementSpeed = 0.5f;  ///< seconds for each square, as below
    float StepByStepMovementSpeed = 0.4f;
};

/// The parts of a pawn's view that its states play with.
struct PawnStatesControllerData {
    engine::Ref<engine::SkeletonPlayer> SkeletonAnimation;
    engine::Ref<Kestrow::SDK::Animation::SkeletonAnimationPlayer> AnimationPlayer;
    engine::Ref<Presentation::StepByStepMovement> StepMovement;
    engine::Ref<Presentation::DirectMovement> DirectMovement;
    engine::Ref<Presentation::TeleportMovement> TeleportMovement;
    engine::Ref<Presentation::SideEffectsFeedback> Feedback;
    std::shared_ptr<const Pawns::PawnValues> PawnValues;
    /// The player may choose it, or no longer.
    engine::Delegate<void(bool)> OnSelectionStateChanged;
    engine::Delegate<void(bool)> OnSelectedEvent;
};

/// What one pawn is doing. Turns what the turn flow announces into states of the pawn; the server has decided all of
/// it. Belongs to the pawn's view.
class PawnStatesController : public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<PawnStatesController>& type);
    void PostInjection() override;
    ~PawnStatesController() override;

    void Initialize(const Models::Pawn& pawn, PawnStatesControllerData figure);

    const Models::Pawn& Pawn() const { return pawn_; }
    const PawnStatesControllerData& Figure() const { return figure_; }
    const PawnStatesProvider& States() const { return *states_; }
    bool IsIn(const std::shared_ptr<PawnState>& state) const { return machine_.CurrentState() == state.get(); }
    void Change(PawnState& state, bool allowTransitionToSameState = true) {
        machine_.Change(&state, allowTransitionToSameState);
    }

    /// Takes the pose of its rest again, after something else than its states has moved the figure.
    void ShowPose() {
        if (IsIn(states_->Idle) || IsIn(states_->SelectionReady)) machine_.Change(machine_.CurrentState(), true);
    }

    /// The player taps it. False when it can't be chosen now.
    bool Select();
    void Unselect();
    /// The pawn's movement is over: there is nothing left to let go of.
    void ForgetSelection() { selected_.Selected = false; }

    /// Brings the pawn to rest on this square, where the server has it.
    void SyncPosition(const Models::SquareId& square);
    /// A movement got it there.
    void UpdateSquare(const Models::SquareId& square) { pawn_.SquareId = square; }
    /// The pawn reached the goal there.
    void ShowMovementMessage(const Models::SquareId& goal);

    /// Whose turn is seen: the server may be ahead, and in pairs it may be the partner who moves this pawn.
    int TurnZone() const { return turnZone_; }

    /// The pawn was put on another square without a movement.
    Kestrow::SDK::React::Event<const Models::SquareId&> PositionSynced;

    /// The one that is being played, as a record of its own; none when idle.
    std::shared_ptr<Models::Movement> LastMovement;
    /// Whom that one kills, when it was known from the start.
    std::optional<Models::KilledPawn> KilledPawn;
    bool IsSelectable = false;
    bool NoMoreMovements = false;

private:
    void OnSelectablePawns(const Signals::Game::SelectablePawnsSignal& signal);
    void OnNoSelectablePawns(const Signals::Game::NoSelectablePawnsSignal&);
    /// When the server tells late that nothing is left to move, a pawn has come to be offered again.
    void OnPrepareRoll(const Signals::Game::PrepareRollDiceSignal&);
    void OnEnteredInMandatoryMovement(const Signals::Game::EnteredInMandatoryMovementSignal&);
    void OnEnteredMove(const Signals::Game::EnteredMovementSignal& signal);
    void OnKillCompleted(const Signals::Game::KillAnimationCompletedSignal& signal);
    void OnAutoMoveStarted(const Signals::Game::AutoMoveStateStartedSignal&);
    void OnStartedTurn(const Signals::Game::StartedTurnSignal& signal) { turnZone_ = signal.PlayerTurnZone; }
    void OnEndedTurn(const Signals::Game::EndedTurnSignal&) { IsSelectable = false; }
    void Rest();
    void RedrawBridge(const Models::SquareId& square) const;
    void TellOfGoal() const;

    template <class Service>
    using Bridge = KestrowLib::IOC::ServiceBridge<Service>;
    Bridge<Kestrow::SDK::React::ISignalBus> signals_;
    Bridge<Board::ISquarePositionProvider> positions_;
    Bridge<Providers::IBoardProvider> board_;
    Bridge<Providers::IPawnsProvider> pawns_;
    Bridge<Providers::IDiceIndexProvider> dice_;
    Bridge<Requests::IAcceptDiceRequest> acceptDice_;
    Bridge<Game::IAutoMoveDataTransport> autoMove_;
    Bridge<Providers::IConfigProvider> config_;

    Models::Pawn pawn_;
    PawnStatesControllerData figure_;
    std::unique_ptr<PawnStatesProvider> states_;
    Kestrow::SDK::StateMachine::StateMachine machine_;
    std::shared_ptr<PawnSideEffectsController> sideEffects_;
    std::shared_ptr<BonusMoveMessage> message_;
    int turnZone_ = -1;
    Signals::Game::SelectedPawnSignal selected_;  ///< as it was published last
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
