/*
 * Answers questions about the pawns from the players of the latest status, and keeps the selected
 * pawn beside them. The flat list of all pawns is a cache: a new status only marks it stale, and
 * the next GetAllPawns rebuilds it.
 */
#include "client/match/model/providers/pawns_provider.h"

#include <algorithm>
#include <stdexcept>

#include "client/base/core/diagnostics/rudivirod_logger.h"

namespace TandrelRudivirod::Domain::Providers {

const std::vector<Models::Pawn>& PawnsProvider::GetAllPawns() {
    // The mark is cleared even when there are no players, so the warning below comes once for each
    // time the list went stale, not on every call.
    if (!std::exchange(arePawnsStale_, false)) return pawns_;
    pawns_.clear();
    if (!players_ || players_->empty())
        RudivirodLogger::Rudivirod().Warning()("Not adding any pawns. There is no players available");
    else
        for (const Models::Player& player : *players_)
            pawns_.insert(pawns_.end(), player.Pawns.begin(), player.Pawns.end());
    return pawns_;
}

const std::vector<Models::Pawn>& PawnsProvider::GetPawnsOfPlayer(int index) const {
    if (!players_) throw std::out_of_range("There are no players");
    // A negative index becomes a huge size_t, and at() throws for it too.
    return players_->at(std::size_t(index)).Pawns;
}

bool PawnsProvider::AreMorePawnsInSameSquare(const Models::PawnId& pawn, const Models::SquareId& square) {
    const auto& pawns = GetAllPawns();
    return std::any_of(pawns.begin(), pawns.end(),
                       [&](const Models::Pawn& other) { return other.PawnId != pawn && other.SquareId == square; });
}

bool PawnsProvider::IsPawnInSquare(const Models::PawnId& pawn, const Models::SquareId& square) const {
    if (!players_) return false;
    for (const Models::Player& player : *players_) {
        // The Id is compared only within the pawn's own zone, as both together name a pawn.
        if (player.Zone != pawn.Zone) continue;
        for (const Models::Pawn& own : player.Pawns)
            if (own.PawnId.Id == pawn.Id) return own.SquareId == square;
    }
    return false;
}

void PawnsProvider::OnPawnUnselected(const Models::PawnId& pawn) {
    // With A selected, then B, a late unselect of A leaves B selected.
    if (selected_ == pawn) selected_ = {};
}

void PawnsProvider::OnPawnsReceived(std::shared_ptr<const std::vector<Models::Player>> players) {
    players_ = std::move(players);
    arePawnsStale_ = true;
}

void PawnsProvider::Dispose() {
    players_ = nullptr;
    pawns_.clear();
    arePawnsStale_ = true;
    // The selection outlives a new status and ends only here or when it is unselected.
    selected_ = {};
}

}  // namespace TandrelRudivirod::Domain::Providers
