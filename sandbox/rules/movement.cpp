#include "sandbox/rules/movement.h"

#include <algorithm>
#include <numeric>

namespace sandbox::rules {
namespace {

using Values = FixedList<int, 3>;

/// Each die and each sum of dice once, the single dice first.
std::vector<Values> Combinations(std::span<const int> dice) {
    std::vector<Values> found;
    for (unsigned taken = 1; taken < 1u << dice.size(); ++taken) {
        Values values;
        for (std::size_t die = 0; die < dice.size(); ++die) {
            if (taken & 1u << die) values.Add(dice[die]);
        }
        if (std::find(found.begin(), found.end(), values) == found.end()) found.push_back(values);
    }
    std::stable_sort(found.begin(), found.end(), [](const Values& a, const Values& b) { return a.size() < b.size(); });
    return found;
}

/// Looks at one pawn's way and at what its arrival does.
class Walk {
public:
    Walk(const Pawns& pawns, PawnId pawn) : pawns_(pawns), board_(pawns.Rules().board), pawn_(pawn) {}

    std::optional<Movement> Try(const Values& values) const {
        Movement movement{.pawn = pawn_, .from = pawns_.SquareOf(pawn_), .values = values};
        const int steps = std::accumulate(values.begin(), values.end(), 0);
        const bool leavesHome = movement.from == Board::Home(pawn_.zone);
        if (leavesHome && steps != pawns_.Rules().leavesHome) return std::nullopt;

        const auto to = leavesHome ? Board::Hall(pawn_.zone) : Destination(movement.from, steps);
        if (!to || *to == movement.from) return std::nullopt;
        movement.to = *to;
        if (!Land(movement, leavesHome)) return std::nullopt;
        AddEffects(movement, leavesHome);
        return movement;
    }

private:
    /// Bridges bar the way. Steps that are left at the goal lead back into the corridor, but not out of it.
    std::optional<SquareId> Destination(SquareId at, int steps) const {
        const SquareId goal = board_.Goal(pawn_.zone);
        if (at == goal) return std::nullopt;
        bool back = false;
        for (; steps > 0; --steps) {
            at = back ? board_.At(at).previous.front() : board_.Next(at, pawn_.zone);
            if (back && board_.IsOnTrack(at)) return std::nullopt;
            if (pawns_.IsBridge(at)) return std::nullopt;
            back = back || at == goal;
        }
        return at;
    }

    /// Whether there is room, made by a kill if need be.
    bool Land(Movement& movement, bool leavesHome) const {
        if (!board_.IsOnTrack(movement.to)) return true;
        const std::span<const PawnId> there = pawns_.On(movement.to);
        const bool safe = board_.At(movement.to).safe;
        const bool hasRoom = there.size() < 2 || (safe && pawns_.Rules().crowdsOnSafeSquares);
        if (hasRoom && (safe || there.empty())) return true;

        const auto enemy = std::find_if(there.rbegin(), there.rend(),
                                        [this](PawnId other) { return !pawns_.AreFriends(pawn_.zone, other.zone); });
        if (enemy == there.rend()) return hasRoom;
        // Where two stand, only a seat that comes out of home onto its own hall makes room for itself.
        if (!hasRoom && !leavesHome) return false;
        movement.kills = *enemy;
        return true;
    }

    void AddEffects(Movement& movement, bool leavesHome) const {
        const auto add = [&movement](bool happens, SideEffect effect) {
            if (happens) movement.effects.Add(effect);
        };
        const Square& from = board_.At(movement.from);
        const Square& to = board_.At(movement.to);
        const std::span<const PawnId> there = pawns_.On(movement.to);
        const bool meetsOwn =
            std::any_of(there.begin(), there.end(), [this](PawnId p) { return p.zone == pawn_.zone; });

        add(leavesHome, SideEffect::Hall);
        add(to.type == SquareType::End, SideEffect::ArrivedToEnd);
        add(pawns_.IsBridge(movement.from), SideEffect::RemoveBridge);
        add(to.type == SquareType::Corridor && board_.IsOnTrack(movement.from), SideEffect::EnterCorridor);
        add(movement.kills.has_value(), SideEffect::Kill);
        add(to.safe, from.safe ? SideEffect::SafeToSafe : SideEffect::MoveToSafe);
        add(meetsOwn && board_.IsOnTrack(movement.to) && !(to.safe && pawns_.Rules().crowdsOnSafeSquares),
            SideEffect::Bridge);
    }

    const Pawns& pawns_;
    const Board& board_;
    PawnId pawn_;
};

std::vector<Movement> Find(const Pawns& pawns, int seat, std::span<const Values> choices) {
    const int zone = pawns.AreAllInGoal(seat) ? (seat + 2) % BoardSize::kZones : seat;
    std::vector<Movement> movements;
    for (int id = 0; id < BoardSize::kPawnsPerZone; ++id) {
        const Walk walk(pawns, {id, zone});
        for (const Values& values : choices) {
            if (auto movement = walk.Try(values)) movements.push_back(*movement);
        }
    }
    return movements;
}

}  // namespace

std::vector<Movement> FindMovements(const Pawns& pawns, int seat, std::span<const int> dice) {
    return Find(pawns, seat, Combinations(dice));
}

std::vector<Movement> FindBonusMovements(const Pawns& pawns, int seat, int steps) {
    const Values values{steps};
    std::vector<Movement> movements = Find(pawns, seat, {&values, 1});
    for (Movement& movement : movements) movement.isBonus = true;
    return movements;
}

}  // namespace sandbox::rules
