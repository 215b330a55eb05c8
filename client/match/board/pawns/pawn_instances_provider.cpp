/*
 * Stores instances in the order of their arrival and finds them by pawn id through a map of
 * indices into that same list.
 */
#include "client/match/board/pawns/pawn_instances_provider.h"

#include "engine/base/errors.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

void PawnInstancesProvider::Add(const Models::PawnId& pawn, const Instance& instance) {
    // The size before the insertion is the new index, so the first pawn gets 0. A duplicate throws
    // before the list is touched.
    if (!positions_.emplace(pawn, instances_.size()).second) {
        throw engine::EngineException("There already is " + pawn.ToString());
    }
    instances_.push_back(instance);
}

const Instance& PawnInstancesProvider::GetInstance(const Models::PawnId& pawn) const {
    const auto found = positions_.find(pawn);
    if (found == positions_.end()) throw engine::EngineException("Missing pawn " + pawn.ToString());
    return instances_[found->second];
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
