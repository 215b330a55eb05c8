#include "client/match/board/pawns/pawns_position_sync.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/board/pawns/pawn_states_controller.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

void PawnsPositionSync::Describe(engine::ClassBuilder<PawnsPositionSync>& type) {
    type.Inject(&PawnsPositionSync::pawns_).Inject(&PawnsPositionSync::instances_).Inject(&PawnsPositionSync::signals_);
}

void PawnsPositionSync::RepositionAllPawns() {
    const auto models = pawns_->GetAllPawns();  // a copy: signals on the way may renew them
    const auto& instances = instances_->GetInstances();
    if (models.empty() || instances.empty()) return;
    if (models.size() != instances.size()) {
        RudivirodLogger::Rudivirod().Warning()("Number of pawn models ({0}) and instances ({1}) are not equal",
                                               models.size(), instances.size());
        return;
    }
    for (const Instance& instance : instances) {
        if (!instance.Controller) continue;
        const Models::Pawn& drawn = instance.Controller->Pawn();
        const auto model =
            std::find_if(models.begin(), models.end(), [&](const auto& pawn) { return pawn.PawnId == drawn.PawnId; });
        if (model == models.end())
            RudivirodLogger::Rudivirod().Error()("SquareId not found for pawn {0}", drawn.ToString());
        else
            instance.Controller->SyncPosition(model->SquareId);
    }
    signals_->Publish(Signals::Game::RepositionedPawnsSignal());
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
