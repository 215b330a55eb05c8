#include "client/match/model/providers/board_provider.h"

namespace TandrelRudivirod::Domain::Providers {

bool BoardProvider::HasSquareBridge(const Models::SquareId& square) const {
    const Models::Square* found = Find(square);
    return found && found->HasBridge;
}

int BoardProvider::AmountOfPawnsInSquare(const Models::SquareId& square) const {
    const Models::Square* found = Find(square);
    return found ? int(found->Pawns.size()) : -1;
}

void BoardProvider::UpdateSquare(const Models::Square& square) {
    Models::Square* found = board_ ? board_->Find(square.SquareId) : nullptr;
    if (found) *found = square;
}

void BoardProvider::OnBoardReceived(std::shared_ptr<Models::Board> board) {
    board_ = std::move(board);
    signal_.Board = board_;
    Publish();
}

}  // namespace TandrelRudivirod::Domain::Providers
