#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// The board with everything on it, kept up to date between the server's boards with the squares of its movements.
class IBoardProvider : public IMatchProvider {
public:
    /// None before the first.
    virtual std::shared_ptr<const Models::Board> Board() const = 0;
    virtual bool HasSquareBridge(const Models::SquareId& square) const = 0;
    /// -1 when the board has no such square.
    virtual int AmountOfPawnsInSquare(const Models::SquareId& square) const = 0;

    /// Replaces the square at this place. Nobody is told.
    virtual void UpdateSquare(const Models::Square& square) = 0;
    void UpdateSquares(const Models::Movement& movement) {
        UpdateSquare(movement.FromSquare);
        UpdateSquare(movement.ToSquare);
    }
    virtual void OnBoardReceived(std::shared_ptr<Models::Board> board) = 0;
};

class BoardProvider : public MatchProvider<IBoardProvider, Signals::RoomVars::BoardChangeSignal> {
public:
    std::shared_ptr<const Models::Board> Board() const override { return board_; }
    bool HasSquareBridge(const Models::SquareId& square) const override;
    int AmountOfPawnsInSquare(const Models::SquareId& square) const override;
    void UpdateSquare(const Models::Square& square) override;
    void OnBoardReceived(std::shared_ptr<Models::Board> board) override;

private:
    const Models::Square* Find(const Models::SquareId& square) const { return board_ ? board_->Find(square) : nullptr; }

    std::shared_ptr<Models::Board> board_;
};

}  // namespace TandrelRudivirod::Domain::Providers
