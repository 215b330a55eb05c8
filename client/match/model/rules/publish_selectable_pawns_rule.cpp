/*
 * Publishes the pawns the player can choose from, together with the movements of the roll. The
 * Classic rule also works out whether a bridge has to be opened. The Ludo rule puts a check in
 * front and leaves the publishing to the Classic one.
 */
#include "client/match/model/rules/publish_selectable_pawns_rule.h"

namespace TandrelRudivirod::Domain::Systems::Rulesets {

void Classic::PublishSelectablePawnsRule::Execute(std::vector<Models::Pawn> selectablePawns,
                                                  std::shared_ptr<Models::DiceRollToMovement> movements) {
    // Worked out before the signal is built, since both arguments are moved into it. Without pawns
    // the movements aren't looked at.
    const bool hasToOpenBridge =
        !selectablePawns.empty() && doubles_->IsDoubles(movements->DiceRoll) && movements->HasToRemoveBridge();
    signals_->Publish(Signals::Game::SelectablePawnsSignal{.SelectablePawns = std::move(selectablePawns),
                                                           .DiceRollToMovement = std::move(movements),
                                                           .HasToOpenBridge = hasToOpenBridge});
}

void Ludo::PublishSelectablePawnsRule::Execute(std::vector<Models::Pawn> selectablePawns,
                                               std::shared_ptr<Models::DiceRollToMovement> movements) {
    // In PREPARING_MOVE a six is kept back, while a five goes on to the Classic rule at once.
    // Without movements there is no roll to check.
    if (movements && doubles_->IsDoubles(movements->DiceRoll) &&
        status_->IsInState(Models::GameStateType::PREPARING_MOVE))
        return;
    Classic::PublishSelectablePawnsRule::Execute(std::move(selectablePawns), std::move(movements));
}

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets

namespace TandrelRudivirod::Domain::Systems::Rulesets::Classic {

void PublishSelectablePawnsRule::Describe(engine::ClassBuilder<PublishSelectablePawnsRule>& type) {
    type.Inject(&PublishSelectablePawnsRule::signals_).Inject(&PublishSelectablePawnsRule::doubles_);
}

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets::Classic

namespace TandrelRudivirod::Domain::Systems::Rulesets::Ludo {

void PublishSelectablePawnsRule::Describe(engine::ClassBuilder<PublishSelectablePawnsRule>& type) {
    // The signal bus is private to the Classic rule, so only its own Describe can have it
    // injected.
    type.Base<Classic::PublishSelectablePawnsRule>().Inject(&PublishSelectablePawnsRule::status_);
}

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets::Ludo
