#include "client/match/board/positions/square_position_provider.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "client/match/board/pieces/board_piece.h"

namespace TandrelRudivirod::Domain::Board {

using Models::Movement;
using Models::Square;
using Models::SquareId;
using Models::SquareType;

void SquarePositionProvider::Describe(engine::ClassBuilder<SquarePositionProvider>& type) {
    type.Implements<ISquarePositionProvider>()
        .Inject(&SquarePositionProvider::signals_)
        .Inject(&SquarePositionProvider::board_);
}

void SquarePositionProvider::PostInjection() { signals_->Subscribe<&SquarePositionProvider::OnKillCompleted>(this); }

void SquarePositionProvider::AddSettings(const std::vector<BoardPiece*>& pieces) {
    pieces_.clear();
    for (BoardPiece* piece : pieces) pieces_[piece->Square()] = piece;
}

void SquarePositionProvider::OnKillCompleted(const Signals::Game::KillAnimationCompletedSignal&) {
    isKillSeen_ = !std::exchange(killsByTeleport_, false);
}

Presentation::BoardPiece* SquarePositionProvider::GetBoardPiece(const SquareId& square) const {
    const auto found = pieces_.find(square);
    return found == pieces_.end() ? nullptr : found->second.Get();
}

engine::Vec3 SquarePositionProvider::GetPosition(const SquareId& square) const {
    const BoardPiece* piece = GetBoardPiece(square);
    return piece ? piece->GetMainPosition() : engine::Vec3{};
}

const Square* SquarePositionProvider::Find(const SquareId& square) const {
    const auto board = board_->Board();
    return board ? board->Find(square) : nullptr;
}

bool SquarePositionProvider::IsSquareOfType(const SquareId& square, SquareType type) const {
    const Square* found = Find(square);
    return found && found->Type == type;
}

bool SquarePositionProvider::IsEndSquareFull(const SquareId& square, const Models::PawnId& arriving) const {
    const Square* found = Find(square);
    if (!found || found->Type != SquareType::END) return false;
    const auto isOther = [&](const Models::Pawn& pawn) { return pawn.PawnId != arriving; };
    return std::count_if(found->Pawns.begin(), found->Pawns.end(), isOther) > 2;
}

const Square* SquarePositionProvider::Previous(const Square& square) const {
    const auto& before = square.PrevSquares;
    const auto corridor = std::find_if(before.begin(), before.end(),
                                       [this](const SquareId& id) { return IsSquareOfType(id, SquareType::CORRIDOR); });
    if (corridor != before.end()) return Find(*corridor);
    return before.empty() ? nullptr : Find(before.front());
}

/// A pawn turns into its own corridor and stays on the track before any other.
const Square* SquarePositionProvider::Next(const Square& square, int zone) const {
    const Square* track = nullptr;
    for (const SquareId& id : square.NextSquares) {
        const Square* next = Find(id);
        if (!next) continue;
        if (next->Type == SquareType::CORRIDOR && id.Zone == zone) return next;
        if (next->Type != SquareType::CORRIDOR && !track) track = next;
    }
    return track;
}

const std::vector<engine::Vec3>& SquarePositionProvider::ProcessPath(Movement& movement, const Models::PawnId& pawn) {
    path_.clear();
    if (std::exchange(isKillSeen_, false)) {
        if (movement.SideEffects) std::erase(*movement.SideEffects, Models::MovementSideEffect::KILL);
        path_.push_back(GetPosition(movement.ToSquare.SquareId));
    } else if (movement.ToSquare.Type == SquareType::CORRIDOR || movement.FromSquare.Type == SquareType::CORRIDOR) {
        WalkOn(movement, pawn.Zone);
    } else {
        WalkBack(movement);
    }
    return path_;
}

/// Finds the way from its end.
void SquarePositionProvider::WalkBack(const Movement& movement) {
    int steps = KestrowLib::Extensions::MiscExt::Sum(movement.RollValues);
    const Square* at = Find(movement.ToSquare.SquareId);
    if (movement.HasKill()) {
        --steps;
        at = at ? Previous(*at) : nullptr;
    }
    for (; steps > 0 && at; --steps) {
        path_.push_back(GetPosition(at->SquareId));
        at = Previous(*at);
    }
    std::reverse(path_.begin(), path_.end());
}

/// From the origin; what is left over at the goal is walked back.
void SquarePositionProvider::WalkOn(const Movement& movement, int zone) {
    int steps = KestrowLib::Extensions::MiscExt::Sum(movement.RollValues);
    const Square* at = Find(movement.FromSquare.SquareId);
    bool isTurningBack = false;
    for (; steps > 0 && at; --steps) {
        if (at->NextSquares.empty()) isTurningBack = true;
        at = isTurningBack ? Previous(*at) : Next(*at, zone);
        if (at) path_.push_back(GetPosition(at->SquareId));
    }
}

}  // namespace TandrelRudivirod::Domain::Board
