#pragma once

#include <memory>
#include <vector>

#include "client/match/model/model/game_status.h"
#include "client/match/model/providers/match_provider.h"

namespace TandrelRudivirod::Domain::Providers {

/// All pawns of the match, and the one that the player has selected.
class IPawnsProvider : public IMatchProvider {
public:
    /// Seat by seat, good until the next status.
    virtual const std::vector<Models::Pawn>& GetAllPawns() = 0;
    /// By the place of the seat among the players. Throws a std::out_of_range when there is none.
    virtual const std::vector<Models::Pawn>& GetPawnsOfPlayer(int index) const = 0;
    /// Whether another pawn than this one stands there.
    virtual bool AreMorePawnsInSameSquare(const Models::PawnId& pawn, const Models::SquareId& square) = 0;
    virtual bool IsPawnInSquare(const Models::PawnId& pawn, const Models::SquareId& square) const = 0;

    virtual void OnPawnSelected(const Models::PawnId& pawn) = 0;
    /// Nothing when another one is selected.
    virtual void OnPawnUnselected(const Models::PawnId& pawn) = 0;
    /// Not set when there is none.
    virtual Models::PawnId GetSelectedPawn() const = 0;

    virtual void OnPawnsReceived(std::shared_ptr<const std::vector<Models::Player>> players) = 0;
};

class PawnsProvider : public IPawnsProvider {
public:
    const std::vector<Models::Pawn>& GetAllPawns() override;
    const std::vector<Models::Pawn>& GetPawnsOfPlayer(int index) const override;
    bool AreMorePawnsInSameSquare(const Models::PawnId& pawn, const Models::SquareId& square) override;
    bool IsPawnInSquare(const Models::PawnId& pawn, const Models::SquareId& square) const override;
    void OnPawnSelected(const Models::PawnId& pawn) override { selected_ = pawn; }
    void OnPawnUnselected(const Models::PawnId& pawn) override;
    Models::PawnId GetSelectedPawn() const override { return selected_; }
    void OnPawnsReceived(std::shared_ptr<const std::vector<Models::Player>> players) override;
    void Dispose() override;

private:
    std::shared_ptr<const std::vector<Models::Player>> players_;
    std::vector<Models::Pawn> pawns_;
    bool arePawnsStale_ = true;
    Models::PawnId selected_;
};

}  // namespace TandrelRudivirod::Domain::Providers
