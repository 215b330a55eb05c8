#include "sandbox/rules/match.h"

#include <algorithm>
#include <stdexcept>

namespace sandbox::rules {
namespace {

constexpr int kMaxDoublesInRow = 3;

/// Two play face to face.
std::vector<int> ZonesOf(const MatchOptions& options) {
    if (options.seats < 2 || options.seats > BoardSize::kZones) throw std::invalid_argument("A match has 2 to 4 seats");
    if (options.pairs && options.seats != 4) throw std::invalid_argument("Pairs need 4 seats");
    if (options.seats == 2) return {0, 2};
    if (options.seats == 3) return {0, 1, 2};
    return {0, 1, 2, 3};
}

std::vector<int> UnusedValues(const Roll& roll) {
    std::vector<int> values;
    for (const Die& die : roll) {
        if (!die.used) values.push_back(die.value);
    }
    return values;
}

/// Leaves only the movements with this effect, if there are any.
void Prefer(SideEffect effect, std::vector<Movement>& movements) {
    const auto has = [effect](const Movement& movement) { return movement.Has(effect); };
    if (std::none_of(movements.begin(), movements.end(), has)) return;
    std::erase_if(movements, [&has](const Movement& movement) { return !has(movement); });
}

}  // namespace

const Movement* Offer::Find(PawnId pawn, std::span<const int> values) const {
    const bool isFive = values.size() == 1 && values.front() == 5 && IsForced();
    const Movement* withFive = nullptr;
    for (const Movement& movement : movements) {
        if (movement.pawn != pawn) continue;
        if (std::equal(values.begin(), values.end(), movement.values.begin(), movement.values.end())) return &movement;
        if (isFive && movement.values.Contains(5)) withFive = &movement;
    }
    return withFive;
}

bool Offer::IsForced() const {
    return std::all_of(movements.begin(), movements.end(), [this](const Movement& movement) {
        return movement.from == movements.front().from && movement.to == movements.front().to;
    });
}

Match::Match(const MatchOptions& options, Dice dice)
    : options_(options), dice_(std::move(dice)), pawns_(Ruleset::Of(options.game), ZonesOf(options), options.pairs) {
    for (const int zone : ZonesOf(options)) {
        Seat seat{.zone = zone};
        if (options.pairs) seat.partner = (zone + 2) % BoardSize::kZones;
        seats_.push_back(seat);
    }
    for (const auto& [pawn, square] : options.placed) pawns_.Put(pawn, square);
}

const Seat* Match::SeatOf(int zone) const {
    const auto found = std::find_if(seats_.begin(), seats_.end(), [zone](const Seat& s) { return s.zone == zone; });
    return found == seats_.end() ? nullptr : &*found;
}

Refusal Match::Check(int zone, State state) const {
    if (zone != status_.zoneOnTurn) return Refusal::NotOnTurn;
    return status_.state == state ? Refusal::None : Refusal::WrongState;
}

void Match::Begin(Action action) {
    ++status_.step;
    status_.previousState = status_.state;
    status_.action = action;
    status_.endTurnReason = EndTurnReason::None;
    status_.lostBonus = 0;
    status_.killed.reset();
    remaining_ = {};
}

void Match::Start() {
    if (status_.state != State::NewGame) throw std::logic_error("A match starts once");
    Begin(Action::StartGame);
    StartTurn(options_.firstSeat);
}

void Match::StartTurn(std::size_t seat) {
    turn_ = seat % seats_.size();
    status_.zoneOnTurn = seats_[turn_].zone;
    doublesInRow_ = 0;
    RollDice();
}

void Match::RollDice() {
    status_.state = State::PreparingMove;
    Seat& seat = seats_[turn_];
    seat.pending.clear();
    available_.clear();
    AddRoll(seat);
    const bool leadsOn = Rules().rollsBeforeMoving && Rules().IsDoubles(UnusedValues(seat.pending.front())) &&
                         !available_.front().movements.empty();
    // Nobody would pay to throw a six away, and all would have to wait for the answer.
    if (!leadsOn && seat.rerollsTaken < static_cast<int>(options_.rerollPrices.size())) AddRoll(seat);
}

void Match::AddRoll(Seat& seat) {
    Roll& roll = seat.pending.emplace_back(Rules().dicePerRoll);
    for (Die& die : roll) die.value = dice_.Roll();
    const bool doubles = Rules().IsDoubles(UnusedValues(roll));
    const bool endsTurn = doubles && doublesInRow_ + 1 == kMaxDoublesInRow;  // whoever keeps it moves nothing
    available_.push_back({roll, endsTurn ? std::vector<Movement>() : Allowed(InPlayWith(roll), doubles)});
}

/// Sixes that are rolled on first wait beside the new roll.
Roll Match::InPlayWith(const Roll& roll) const {
    Roll dice;
    if (Rules().rollsBeforeMoving && doublesInRow_ > 0) dice = seats_[turn_].current;
    dice.insert(dice.end(), roll.begin(), roll.end());
    return dice;
}

std::vector<Movement> Match::Allowed(const Roll& dice, bool mustOpenBridge) const {
    std::vector<Movement> movements = FindMovements(pawns_, status_.zoneOnTurn, UnusedValues(dice));
    if (Rules().mustLeaveHome) Prefer(SideEffect::Hall, movements);
    if (Rules().doublesOpenBridges && mustOpenBridge) Prefer(SideEffect::RemoveBridge, movements);
    return movements;
}

Refusal Match::AcceptDice(int zone, int index) {
    if (const Refusal refusal = Check(zone, State::PreparingMove); refusal != Refusal::None) return refusal;
    Seat& seat = seats_[turn_];
    if (index < 0 || index >= static_cast<int>(seat.pending.size())) return Refusal::NoSuchRoll;

    Begin(Action::AcceptDice);
    const Roll accepted = seat.pending[index];
    seat.pending.clear();
    seat.rerollsTaken += index;
    seat.last = seat.current;
    seat.current = InPlayWith(accepted);

    const bool doubles = Rules().IsDoubles(UnusedValues(accepted));
    doublesInRow_ = doubles ? doublesInRow_ + 1 : 0;
    rollsAgain_ = doubles;
    hasOpenedBridge_ = false;
    if (doublesInRow_ == kMaxDoublesInRow) {
        PenaliseDoubles();
    } else if (doubles && Rules().rollsBeforeMoving) {
        RollDice();
    } else {
        OfferDice(EndTurnReason::NoMovements);
    }
    return Refusal::None;
}

Refusal Match::Move(int zone, PawnId pawn, std::span<const int> values) {
    if (const Refusal refusal = Check(zone, State::Moving); refusal != Refusal::None) return refusal;
    const Movement* offered = remaining_.Find(pawn, values);
    if (!offered) return Refusal::NotOffered;

    const Movement movement = *offered;
    Begin(Action::Move);
    Apply(movement);
    const Seat& seat = seats_[turn_];
    if (pawns_.AreAllInGoal(zone) && (!seat.partner || pawns_.AreAllInGoal(*seat.partner))) {
        status_.state = State::Finish;
        winner_ = zone;
    } else if (!OfferBonus(movement)) {
        OfferDice(EndTurnReason::None);
    }
    return Refusal::None;
}

void Match::Apply(const Movement& movement) {
    pawns_.Put(movement.pawn, movement.to);
    if (movement.kills) pawns_.Put(*movement.kills, Board::Home(movement.kills->zone));
    hasOpenedBridge_ = hasOpenedBridge_ || movement.Has(SideEffect::RemoveBridge);
    status_.lastMovement = movement;
    status_.killed = movement.kills;

    Seat& seat = seats_[turn_];
    seat.lastMoved = movement.pawn;
    if (movement.isBonus) return;
    for (const int value : movement.values) {
        const auto isIt = [value](const Die& die) { return !die.used && die.value == value; };
        std::find_if(seat.current.begin(), seat.current.end(), isIt)->used = true;
    }
}

/// Whether the movement has earned another one, which comes before the rest of the roll.
bool Match::OfferBonus(const Movement& made) {
    if (!made.kills && !made.Has(SideEffect::ArrivedToEnd)) return false;
    const int steps = made.kills ? Rules().bonusForKill : Rules().bonusForGoal;
    if (steps == 0) {
        rollsAgain_ = true;
        return false;
    }
    remaining_ = {seats_[turn_].current, FindBonusMovements(pawns_, status_.zoneOnTurn, steps)};
    if (remaining_.movements.empty()) {
        status_.lostBonus = steps;
        return false;
    }
    status_.state = State::Moving;
    return true;
}

/// Goes on with the rest of the roll, else with the roll that was earned, else to the end of the turn.
void Match::OfferDice(EndTurnReason reasonToEnd) {
    const Roll& dice = seats_[turn_].current;
    remaining_ = {dice, Allowed(dice, rollsAgain_ && !hasOpenedBridge_)};
    if (!remaining_.movements.empty()) {
        status_.state = State::Moving;
    } else if (rollsAgain_) {
        RollDice();
    } else {
        status_.state = State::EndTurn;
        status_.endTurnReason = reasonToEnd;
    }
}

void Match::PenaliseDoubles() {
    status_.state = State::EndTurn;
    status_.endTurnReason = EndTurnReason::MaxDices;
    const std::optional<PawnId> pawn = seats_[turn_].lastMoved;
    if (!Rules().doublesCostPawn || !pawn || !Rules().board.IsOnTrack(pawns_.SquareOf(*pawn))) return;

    Movement wayHome{.pawn = *pawn, .from = pawns_.SquareOf(*pawn), .to = Board::Home(pawn->zone)};
    if (pawns_.IsBridge(wayHome.from)) wayHome.effects.Add(SideEffect::RemoveBridge);
    pawns_.Put(*pawn, wayHome.to);
    status_.lastMovement = wayHome;
    status_.killed = pawn;
}

Refusal Match::EndTurn(int zone) {
    if (const Refusal refusal = Check(zone, State::EndTurn); refusal != Refusal::None) return refusal;
    const Status ended = status_;
    Begin(Action::EndTurn);
    if (ended.endTurnReason == EndTurnReason::MaxDices) {
        status_.endTurnReason = ended.endTurnReason;
        status_.killed = ended.killed;
    }
    Seat& seat = seats_[turn_];
    seat.last = std::exchange(seat.current, {});
    StartTurn(turn_ + 1);
    return Refusal::None;
}

void Match::WinByDefault(int zone) {
    Begin(Action::RemovePlayer);
    status_.state = State::Finish;
    winner_ = zone;
}

}  // namespace sandbox::rules
