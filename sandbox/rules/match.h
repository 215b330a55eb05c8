#pragma once

#include <optional>
#include <span>
#include <vector>

#include "sandbox/rules/dice.h"
#include "sandbox/rules/movement.h"

namespace sandbox::rules {

enum class State { NewGame, PreparingMove, Moving, EndTurn, Finish };
enum class Action { AddPlayer, RemovePlayer, StartGame, AcceptDice, Move, EndTurn };
enum class EndTurnReason { None, NoMovements, MaxDices };

/// Why a match does not do what it was asked.
enum class Refusal { None, NotOnTurn, WrongState, NoSuchRoll, NotOffered };

struct Die {
    int value = 0;
    bool used = false;
};
using Roll = std::vector<Die>;

/// The movements that a roll allows.
struct Offer {
    Roll roll;
    std::vector<Movement> movements;

    /// Nothing when it was not offered.
    const Movement* Find(PawnId pawn, std::span<const int> values) const;
    /// All ways lead from one square to one other, so there is nothing to choose.
    bool IsForced() const;
};

struct Seat {
    int zone = -1;
    std::optional<int> partner{};
    std::vector<Roll> pending{};  ///< the roll that waits to be accepted, then the one that a paid re-roll would give
    Roll current{};
    Roll last{};
    int rerollsTaken = 0;
    std::optional<PawnId> lastMoved{};
};

/// Where a match stands after an action. Every action makes exactly one new status.
struct Status {
    int step = 0;
    State state = State::NewGame;
    State previousState = State::NewGame;
    Action action = Action::AddPlayer;
    int zoneOnTurn = -1;
    EndTurnReason endTurnReason = EndTurnReason::None;
    int lostBonus = 0;  ///< steps that no pawn could use
    std::optional<Movement> lastMovement;
    /// The pawn that lastMovement sent home: named in the status of the kill alone, a penalty's also in the next one.
    std::optional<PawnId> killed;
};

struct MatchOptions {
    Game game = Game::Rudivirod;
    int seats = 2;
    bool pairs = false;
    int firstSeat = 0;
    std::vector<int> rerollPrices{};  ///< what the first, second ... re-roll of a seat costs; none: no re-rolls
    std::vector<std::pair<PawnId, SquareId>> placed{};  ///< pawns that don't begin at home
};

/// A match from its first roll to its winner, as a state machine that its players drive:
///
///     PreparingMove --AcceptDice--> Moving --Move--> Moving ... EndTurn --EndTurn--> PreparingMove of the next seat
///
/// with the short cuts of doubles, of rolls without a movement and of the last pawn home. What a player may do next is
/// always listed; whatever is not listed is refused and changes nothing.
class Match {
public:
    Match(const MatchOptions& options, Dice dice);

    void Start();
    /// Index 0 is the roll, 1 the roll of a paid re-roll.
    [[nodiscard]] Refusal AcceptDice(int zone, int index = 0);
    /// The offered movement of this pawn with exactly these values. When it is forced, a five alone also names one that
    /// uses a five among others: clients play it like that.
    [[nodiscard]] Refusal Move(int zone, PawnId pawn, std::span<const int> values);
    [[nodiscard]] Refusal EndTurn(int zone);
    /// Ends the match at once because everybody else has left.
    void WinByDefault(int zone);

    const Status& Current() const { return status_; }
    const std::vector<Seat>& Seats() const { return seats_; }
    const Seat* SeatOf(int zone) const;
    const Pawns& Places() const { return pawns_; }
    const MatchOptions& Options() const { return options_; }

    /// One offer for each pending roll of the seat on turn. They stay until its next roll.
    const std::vector<Offer>& Available() const { return available_; }
    /// What is left of the accepted roll.
    const Offer& Remaining() const { return remaining_; }

    bool HasEnded() const { return status_.state == State::Finish; }
    bool IsWinner(int zone) const { return winner_ >= 0 && pawns_.AreFriends(zone, winner_); }

private:
    const Ruleset& Rules() const { return pawns_.Rules(); }
    Refusal Check(int zone, State state) const;

    void Begin(Action action);
    void StartTurn(std::size_t seat);
    void RollDice();
    /// To those from which the seat accepts one.
    void AddRoll(Seat& seat);
    Roll InPlayWith(const Roll& roll) const;
    std::vector<Movement> Allowed(const Roll& dice, bool mustOpenBridge) const;
    void PenaliseDoubles();
    void Apply(const Movement& movement);
    bool OfferBonus(const Movement& made);
    void OfferDice(EndTurnReason reasonToEnd);

    MatchOptions options_;
    Dice dice_;
    std::vector<Seat> seats_;
    Pawns pawns_;
    Status status_;
    std::vector<Offer> available_;
    Offer remaining_;
    std::size_t turn_ = 0;
    int doublesInRow_ = 0;
    bool hasOpenedBridge_ = false;
    bool rollsAgain_ = false;
    int winner_ = -1;
};

}  // namespace sandbox::rules
