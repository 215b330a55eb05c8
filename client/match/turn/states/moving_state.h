#pragma once

#include "client/match/model/providers/current_dice_roll_to_movement_provider.h"
#include "client/match/turn/selected_pawn_provider.h"
#include "client/match/turn/states/signal_wait.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// A pawn moves. That of the local player does so at once, while the server is still being asked; when it refuses,
/// everything goes back to where the server has it. The movements of others come with the status.
class MovingState : public TurnState {
public:
    static void Describe(engine::ClassBuilder<MovingState>& type);

protected:
    engine::Task<> Play(engine::CancellationToken run) override;
    engine::Task<> Show(Status status, engine::CancellationToken run) override;

private:
    using Force = SignalWait<MatchSignals::ForceLocalMoveCompletionSignal>;
    /// Ends when the pawn has arrived, after the kill if there is one and nobody forces an end, and the bridges are as
    /// they must be.
    engine::Task<> Draw(std::shared_ptr<const Models::Movement> movement, Models::PawnId pawn,
                        std::optional<Models::KilledPawn> killed, engine::CancellationToken run,
                        const Force* force = nullptr);
    engine::Task<> GiveUpLater(engine::CancellationToken arrival, engine::CancellationToken run);
    engine::Task<> GoBackWhenRefused(engine::Task<bool> answer, engine::CancellationToken run);
    bool HasServerMoved() const;

    /// Lets the player choose again, or goes on where the server is.
    void HandOver();

    Bridge<Providers::ISelectedPawnProvider> choice_;
    Bridge<Providers::ICurrentDiceRollToMovementProvider> movements_;
    engine::CancellationSource arrival_;  ///< cancelled when the pawn is there
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
