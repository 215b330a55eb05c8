/*
 * Switches the dice off, has the pawns repositioned and finishes at once.
 */
#include "client/match/turn/states/resting_states.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

engine::Task<> LostConnectionState::Play(engine::CancellationToken) {
    // Activate is false by default, which means off.
    signals_->Publish(MatchSignals::ChangeDiceActivationStateSignal());
    pawns_->RepositionAllPawns();
    return engine::Task<>::Done();
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
