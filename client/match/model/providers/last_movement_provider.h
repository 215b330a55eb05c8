#pragma once

#include "client/match/model/providers/board_provider.h"
#include "engine/tasks/cancellation.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::Providers {

/// What happened in the previous step of the match, and whom it killed.
class ILastMovementProvider : public IMatchProvider {
public:
    /// None before the first.
    virtual std::shared_ptr<const Models::LastMovement> LastMovement() const = 0;

    /// These wait until a last movement names a killed pawn. Cancelled at the end of the match.
    virtual engine::Task<Models::PawnId> GetKilledPawn() = 0;
    virtual engine::Task<Models::PawnId> GetKillerPawn() = 0;
    /// Where the killed pawn goes; not set when nobody was killed.
    virtual Models::SquareId GetKilledPawnSquare() const = 0;
    /// The kill has been dealt with: the next wait is for the next one.
    virtual void ResetKillData() = 0;

    virtual void OnLastMovementReceived(std::shared_ptr<Models::LastMovement> lastMovement) = 0;
};

class LastMovementProvider : public MatchProvider<ILastMovementProvider, Signals::RoomVars::LastMovementUpdatedSignal> {
public:
    static void Describe(engine::ClassBuilder<LastMovementProvider>& type);

    std::shared_ptr<const Models::LastMovement> LastMovement() const override { return lastMovement_; }
    engine::Task<Models::PawnId> GetKilledPawn() override;
    engine::Task<Models::PawnId> GetKillerPawn() override;
    Models::SquareId GetKilledPawnSquare() const override;
    void ResetKillData() override;
    void OnLastMovementReceived(std::shared_ptr<Models::LastMovement> lastMovement) override;
    void Dispose() override { waits_ = engine::CancellationSource(); }

private:
    bool HasKill() const;

    KestrowLib::IOC::ServiceBridge<IBoardProvider> board_;
    std::shared_ptr<Models::LastMovement> lastMovement_;
    engine::CancellationSource waits_;
};

}  // namespace TandrelRudivirod::Domain::Providers
