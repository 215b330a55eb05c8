#include "client/match/model/rules/publish_selectable_pawns_rule.h"

namespace TandrelRudivirod::Domain::Systems::Rulesets {

void Classic::PublishSelectablePawnsRule::Execute(std::vector<Models::Pawn> selectablePawns,
                                                  std::shared_ptr<Models::DiceRollToMovement> movements) {
    signals_->Publish(Signals::Game::SelectablePawnsSignal{.SelectablePawns = std::move(selectablePawns),
                                                           .DiceRollToMovement = std::move(movements)});
}

void Ludo::PublishSelectablePawnsRule::Execute(std::vector<Models::Pawn> selectablePawns,
                                               std::shared_ptr<Models::DiceRollToMovement> movements) {
    if (movements && doubles_->IsDoubles(movements->DiceRoll) &&
        status_->IsInState(Models::GameStateType::PREPARING_MOVE))
        return;
    Classic::PublishSelectablePawnsRule::Execute(std::move(selectablePawns), std::move(movements));
}

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets
