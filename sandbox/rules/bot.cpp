#include "sandbox/rules/bot.h"

#include <algorithm>
#include <stdexcept>

namespace sandbox::rules {
namespace {

constexpr int kDangerousSteps = 12;

int WorthOf(SideEffect effect) {
    switch (effect) {
        case SideEffect::ArrivedToEnd:
            return 60;
        case SideEffect::Hall:
            return 50;
        case SideEffect::Kill:
            return 50;
        case SideEffect::EnterCorridor:
            return 30;
        case SideEffect::Bridge:
            return 15;
        case SideEffect::MoveToSafe:
            return 15;
        case SideEffect::RemoveBridge:
            return -15;
        case SideEffect::SafeToSafe:
            return 0;
    }
    return 0;
}

/// How many others could soon land where this pawn stands or would stand.
int Hunters(const Match& match, PawnId pawn, SquareId square) {
    const Board& board = match.Places().Rules().board;
    if (!board.IsOnTrack(square) || board.At(square).safe) return 0;
    int hunters = 0;
    for (const Seat& seat : match.Seats()) {
        if (match.Places().AreFriends(seat.zone, pawn.zone)) continue;
        for (int id = 0; id < BoardSize::kPawnsPerZone; ++id) {
            const SquareId from = match.Places().SquareOf({id, seat.zone});
            if (board.IsOnTrack(from) && board.TrackDistance(from, square) <= kDangerousSteps) ++hunters;
        }
    }
    return hunters;
}

int WorthOf(const Match& match, const Movement& movement) {
    const Board& board = match.Places().Rules().board;
    const int walked = board.StepsToGoal(Board::Home(movement.pawn.zone), movement.pawn.zone) -
                       board.StepsToGoal(movement.from, movement.pawn.zone);
    int worth = 0;
    for (const SideEffect effect : movement.effects) worth += WorthOf(effect);
    if (movement.kills) {
        const SquareId victim = match.Places().SquareOf(*movement.kills);
        worth -= board.StepsToGoal(victim, movement.kills->zone) / 2;
    }
    // The further a pawn has come, the more there is to lose.
    const int danger = Hunters(match, movement.pawn, movement.to) - Hunters(match, movement.pawn, movement.from);
    return worth - danger * (4 + walked / 8);
}

/// Of the seat and its partner.
int StepsToWin(const Match& match, int zone) {
    int steps = 0;
    for (const Seat& seat : match.Seats()) {
        if (!match.Places().AreFriends(seat.zone, zone)) continue;
        for (int id = 0; id < BoardSize::kPawnsPerZone; ++id)
            steps += match.Places().Rules().board.StepsToGoal(match.Places().SquareOf({id, seat.zone}), seat.zone);
    }
    return steps;
}

}  // namespace

const Movement& Bot::Choose(const Match& match) {
    const std::vector<Movement>& movements = match.Remaining().movements;
    if (skill_ < 1 && random_.Unit() >= skill_) return movements[std::size_t(random_.Below(int(movements.size())))];
    const Movement* best = nullptr;
    int bestWorth = 0;
    for (const Movement& movement : movements) {
        // A little chance among equals, so that seats don't always push their first pawn.
        const int worth = WorthOf(match, movement) * 8 + random_.Below(8);
        if (!best || worth > bestWorth) {
            best = &movement;
            bestWorth = worth;
        }
    }
    return *best;
}

/// Who has twice as far to go as somebody else wins one match in five.
bool Bot::HasHope(const Match& match, int zone) {
    const int own = StepsToWin(match, zone);
    return std::ranges::none_of(match.Seats(),
                                [&](const Seat& other) { return own > StepsToWin(match, other.zone) * 2; });
}

void Bot::Play(Match& match) {
    const int zone = match.Current().zoneOnTurn;
    Refusal refusal = Refusal::WrongState;
    if (match.Current().state == State::PreparingMove)
        refusal = match.AcceptDice(zone);
    else if (match.Current().state == State::EndTurn)
        refusal = match.EndTurn(zone);
    else if (match.Current().state == State::Moving) {
        const Movement& movement = Choose(match);
        refusal = match.Move(zone, movement.pawn, movement.values);
    }
    if (refusal != Refusal::None) throw std::logic_error("A bot was refused");
}

}  // namespace sandbox::rules
