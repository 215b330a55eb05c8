#pragma once

#include "client/match/model/providers/player_status_provider.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// Shows a roll that nobody taps here.
class SpectatingRollDiceState : public TurnState {
public:
    static void Describe(engine::ClassBuilder<SpectatingRollDiceState>& type);

protected:
    engine::Task<> Show(Status status, engine::CancellationToken run) override;

private:
    Bridge<Providers::IPlayerStatusProvider> seats_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
