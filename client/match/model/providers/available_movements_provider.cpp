/*
 * Keeps the latest rolls with their movements inside the signal and answers from there. A new set
 * also carries squares, which go to the board provider before the set is announced, so a listener
 * that asks for the board finds both in step.
 */
#include "client/match/model/providers/available_movements_provider.h"

#include <algorithm>

namespace TandrelRudivirod::Domain::Providers {

void AvailableMovementsProvider::Describe(engine::ClassBuilder<AvailableMovementsProvider>& type) {
    type.Base<MatchProvider>().Inject(&AvailableMovementsProvider::board_);
}

std::shared_ptr<Models::DiceRollToMovement> AvailableMovementsProvider::GetMovementsFromDiceIndex(int index) const {
    const Rolls& rolls = signal_.AvailableDiceRollToMovements;
    // A negative index needs no check of its own: -1 becomes the largest size_t, which is never
    // below the size.
    return std::size_t(index) < rolls.size() ? rolls[std::size_t(index)] : nullptr;
}

bool AvailableMovementsProvider::AnyValidMovement() const {
    const Rolls& rolls = signal_.AvailableDiceRollToMovements;
    return std::any_of(rolls.begin(), rolls.end(), [](const auto& roll) { return roll->HasValidMovement(); });
}

void AvailableMovementsProvider::OnAvailableMovementsReceived(Rolls rolls) {
    signal_.AvailableDiceRollToMovements = std::move(rolls);
    // When two movements hold the same square, the later one wins.
    for (const auto& roll : signal_.AvailableDiceRollToMovements)
        for (const Models::MovementsByPawn& pawn : roll->MovementsByPawns)
            for (const Models::Movement& movement : pawn.Movements) board_->UpdateSquares(movement);
    Publish();
}

}  // namespace TandrelRudivirod::Domain::Providers
