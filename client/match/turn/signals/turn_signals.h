#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "client/base/core/react/i_signal_bus.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/model/model/movement.h"

// How the turn flow, the dice, the board and the pawns of a match tell one another what happened. A publisher may keep
// one record and fill it anew each time: read it during the call, and keep copies.

namespace Kestrow::SDK::Services::Chat {
class IChatMessageItem;
}

namespace TandrelRudivirod::Domain::Signals::Game {

// The turn

struct StartedTurnSignal : Signal {
    bool IsLocalTurn = false;
    /// Whose turn is seen now. The server may be ahead.
    int PlayerTurnZone = -1;
};

/// The local player may roll now.
struct PrepareRollDiceSignal : Signal {};

/// The local player's roll shows doubles. `IsReRoll`: it was paid for.
struct RolledDoublesSignal : Signal {
    bool RolledDoubles = true;
    bool IsReRoll = false;
};

/// The roll that is shown now doesn't.
struct RolledNonDoublesSignal : Signal {};

/// Values for the dice to show. `AutoRoll`: nobody taps them.
struct RolledDiceResultReceivedSignal : Signal {
    std::shared_ptr<const Models::DiceRoll> DiceRoll;
    bool AutoRoll = false;
};

/// The roll moves no pawn, or it ends the turn.
struct NoSelectablePawnsSignal : Signal {};

struct MarkBothDiceUsedSignal : Signal {};

/// The roll leaves no choice.
struct EnteredInMandatoryMovementSignal : Signal {};

/// A pawn was chosen or let go. `Mandatory`: there was no other choice.
struct SelectedPawnSignal : Signal {
    Models::PawnId PawnId;
    bool Selected = false;
    bool Mandatory = false;
};

/// The dice that the chosen movement uses.
struct SelectedDiceSignal : Signal {
    std::vector<int> DiceValues;
};

/// The movement was requested.
struct SelectedDiceFinishSignal : Signal {};

struct DiePawnSignal : Signal {
    Models::PawnId Pawn;
    Models::SquareId To;
};

struct EndedTurnSignal : Signal {};

/// Shows auto-move as on or off.
struct ChangeAutoMoveStateSignal : Signal {
    bool Activate = false;
};

// The dice

/// The local player tapped them.
struct DiceClickedSignal : Signal {};

/// The dice wait for the roll of a new turn.
struct DiceReadySignal : Signal {};

struct FinishedDiceAnimationSignal : Signal {
    bool IsAutoActive = false;
    bool IsLocal = false;
};

/// The answer to the offer to roll again: the player keeps the dice, or paid.
struct ReRollDecisionTakenSignal : Signal {
    bool RejectedReRoll = false;
};

struct ChangeDiceActivationStateSignal : Signal {
    bool Activate = false;
};

// Movements

/// A movement begins to be drawn.
struct EnteredMovementSignal : Signal {
    std::shared_ptr<const Models::Movement> SimulatedMovement;
    Models::PawnId SelectedPawn;
    /// Whom it kills, as soon as the server has told: not yet for a movement that is shown ahead of it.
    std::optional<Models::KilledPawn> KilledPawn;
};

/// A pawn leaves its square.
struct EnterMovementSignal : Signal {
    Models::PawnId Pawn;
    Models::SquareId ToSquare;
    Models::SquareId FromSquare;
    bool HasKill = false;
    bool Teleport = false;
};

/// A pawn arrived.
struct FinishedMovementSignal : Signal {
    std::shared_ptr<const Models::Movement> Movement;
    Models::Pawn Pawn;
    bool HasKill = false;
};

/// A pawn that will strike stands before its victim. Whoever waits for arrivals doesn't hear of it.
struct FinishedPreKillMovementSignal : FinishedMovementSignal {};

struct KillAnimationCompletedSignal : Signal {
    Models::PawnId PawnIdKiller;
};

/// What the local player's movement still waits for once the pawn has arrived, a kill or the server, isn't waited for.
struct ForceLocalMoveCompletionSignal : Signal {};

/// A pawn stands there now.
struct PlacePawnSignal : Signal {
    Models::PawnId PawnId;
    Models::SquareId SquareId;
};

struct BoardBridgeHighlightSignal : Signal {
    bool Enable = false;
    Models::SquareId Square;
};

/// Two pawns of a seat bar a square together, or no longer do.
struct BridgeSignal : Signal {
    Models::PawnId MovedPawn;
    std::vector<Models::Pawn> PawnsInBridge;
    Models::SquareId BridgeSquare;
    bool Entered = false;
    bool Killing = false;
};

// Auto-move, pause and connection

/// The server plays the local turn from now on.
struct AutoMoveStateStartedSignal : Signal {};

/// The player takes the seat back.
struct ManualAutoMoveDeactivationSignal : Signal {};

/// The match is shown again after a pause or a lost connection.
struct RecoveredFromBackgroundSignal : Signal {};

struct GamePauseChangeSignal : Signal {
    bool IsPaused = false;
};

/// The player touched a pawn that can't be chosen before a bridge has been opened.
struct BridgeHasToOpenSignal : Signal {};

}  // namespace TandrelRudivirod::Domain::Signals::Game

namespace TandrelRudivirod::Domain::StateMachines::Game::Signals {

using Kestrow::SDK::React::Signal;

/// The local player paid for another roll.
struct RejectedDiceSignal : Signal {};

/// After a movement the dice allow others. `ToSelectingPawnState`: the player chooses among them; else they are there
/// without a movement having been made, and the turn is taken up anew.
struct ChangeToOtherMovementSelectionSignal : Signal {
    std::shared_ptr<Models::DiceRollToMovement> DiceRollToMovement;
    bool ToSelectingPawnState = false;
};

/// A movement has been seen to its end and nothing is left to choose here.
struct FinishTurnSignal : Signal {};

/// Look at the server's status and go on from there.
struct SyncServerSignal : Signal {};

/// Somebody at the table says something.
struct InstantChatMessageReceivedSignal : Signal {
    std::shared_ptr<const Kestrow::SDK::Services::Chat::IChatMessageItem> MessageItem;
};

/// The server refused what was shown ahead of it: everything goes back to where it stands.
struct RequestRefusedSignal : Signal {};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game::Signals
