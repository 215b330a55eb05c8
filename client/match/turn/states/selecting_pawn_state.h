#pragma once

#include "client/match/model/providers/pawns_provider.h"
#include "client/match/model/rules/publish_selectable_pawns_rule.h"
#include "client/match/turn/neighbours/i_board_messages_service.h"
#include "client/match/turn/states/choosing_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// Accepts the roll and offers the pawns that can move; chooses for the player when there is one thing to do. While the
/// offer to roll again is open, the roll is accepted only once the player keeps it.
class SelectingPawnState : public ChoosingState {
public:
    static void Describe(engine::ClassBuilder<SelectingPawnState>& type);

protected:
    engine::Task<> Play(engine::CancellationToken run) override;

private:
    /// The tutorial shows what to do at the moments that it has foreseen.
    void TellTutorial() const;
    /// False when the player pays for another roll.
    bool KeepsRoll(const MatchSignals::ReRollDecisionTakenSignal& decision);
    void TellToBreakBridge(const std::shared_ptr<Models::DiceRollToMovement>& movements);

    Bridge<Providers::IReRollStateProvider> reRoll_;
    Bridge<Providers::IPawnsProvider> pawnsProvider_;
    Bridge<Systems::Rulesets::Common::IPublishSelectablePawnsRule> publishPawns_;
    Bridge<Systems::BoardMessages::IBoardMessagesService> messages_;
    std::weak_ptr<Models::DiceRollToMovement> toldOf_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
