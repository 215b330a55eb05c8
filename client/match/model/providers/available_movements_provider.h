/*
 * Declares the provider of the pending rolls, whose value lives in the signal of its base, and
 * which needs the board provider to pass on the squares that come with the movements.
 */
#pragma once

#include "client/match/model/providers/board_provider.h"

namespace TandrelRudivirod::Domain::Providers {

/// What the local player could do with each pending roll.
class IAvailableMovementsProvider : public IMatchProvider {
public:
    using Rolls = std::vector<std::shared_ptr<Models::DiceRollToMovement>>;

    /// None when there is no such roll.
    virtual std::shared_ptr<Models::DiceRollToMovement> GetMovementsFromDiceIndex(int index) const = 0;
    // False as well when there are no rolls.
    virtual bool AnyValidMovement() const = 0;

    // Replaces the whole set, so a roll that is missing from the new one is gone.
    virtual void OnAvailableMovementsReceived(Rolls rolls) = 0;
};

class AvailableMovementsProvider
    : public MatchProvider<IAvailableMovementsProvider, Signals::UserVars::AvailableMovementsChangeSignal> {
public:
    static void Describe(engine::ClassBuilder<AvailableMovementsProvider>& type);

    std::shared_ptr<Models::DiceRollToMovement> GetMovementsFromDiceIndex(int index) const override;
    bool AnyValidMovement() const override;
    void OnAvailableMovementsReceived(Rolls rolls) override;

private:
    // Injected through Describe. Written to on each new set, never read here.
    KestrowLib::IOC::ServiceBridge<IBoardProvider> board_;
};

}  // namespace TandrelRudivirod::Domain::Providers
