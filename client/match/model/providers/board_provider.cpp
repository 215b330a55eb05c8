/*
 * Holds the board, replaces single squares in it and answers questions about them.
 */
#include "client/match/model/providers/board_provider.h"

namespace TandrelRudivirod::Domain::Providers {

bool BoardProvider::HasSquareBridge(const Models::SquareId& square) const {
    const Models::Square* found = Find(square);
    return found && found->HasBridge;
}

int BoardProvider::AmountOfPawnsInSquare(const Models::SquareId& square) const {
    const Models::Square* found = Find(square);
    // An empty square gives 0, so -1 and 0 must be told apart.
    return found ? int(found->Pawns.size()) : -1;
}

void BoardProvider::UpdateSquare(const Models::Square& square) {
    // Before the first board there is nothing to correct, and the square is dropped.
    if (!board_) return;
    for (auto& zone : board_->Squares) {
        for (Models::Square& own : zone) {
            if (own == square) own = square;  // the same place
        }
    }
}

void BoardProvider::OnBoardReceived(std::shared_ptr<Models::Board> board) {
    board_ = std::move(board);
    // The same object, not a copy: later calls of UpdateSquare show in a board that a listener has
    // kept.
    signal_.Board = board_;
    Publish();
}

}  // namespace TandrelRudivirod::Domain::Providers
