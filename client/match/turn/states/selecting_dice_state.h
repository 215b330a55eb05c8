#pragma once

#include "client/match/turn/states/choosing_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// The pawn is chosen: waits for the player to choose where it goes, or takes the only way, and asks the server for it.
class SelectingDiceState : public ChoosingState {
public:
    static void Describe(engine::ClassBuilder<SelectingDiceState>& type);

protected:
    engine::Task<> Play(engine::CancellationToken run) override;

private:
    /// What to do, and the dice by which the server is asked for it.
    struct Choice {
        Models::Movement movement;
        std::vector<int> diceValues;
    };
    std::optional<Choice> FindForced() const;
    std::optional<Choice> FindByDice(const std::vector<int>& diceValues) const;
    std::vector<Models::Movement> GetPossibleMovements() const;

    Bridge<Requests::IMoveRequest> move_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
