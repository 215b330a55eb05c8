/*
 * Holds the movements left for the accepted roll in the signal that announces them; a new record
 * replaces the old one as a whole.
 */
#pragma once

#include "client/match/model/providers/match_provider.h"
#include "client/match/model/providers/signals.h"

namespace TandrelRudivirod::Domain::Providers {

/// What the local player can still do with the accepted roll.
class ICurrentDiceRollToMovementProvider : public IMatchProvider {
public:
    /// None before the first.
    virtual std::shared_ptr<Models::DiceRollToMovement> DiceRollToMovement() const = 0;

    // Null may be passed and is announced too: HasMovements of the signal is then false.
    virtual void OnDiceRollReceived(std::shared_ptr<Models::DiceRollToMovement> movements) = 0;
};

class CurrentDiceRollToMovementProvider
    : public MatchProvider<ICurrentDiceRollToMovementProvider, Signals::UserVars::CurrentMovementsChangeSignal> {
public:
    std::shared_ptr<Models::DiceRollToMovement> DiceRollToMovement() const override {
        // Not const and not a copy: a change made through this pointer is seen by everybody who
        // holds the record.
        return signal_.CurrentDiceRollToMovement;
    }
    void OnDiceRollReceived(std::shared_ptr<Models::DiceRollToMovement> movements) override {
        signal_.CurrentDiceRollToMovement = std::move(movements);
        Publish();
    }
};

}  // namespace TandrelRudivirod::Domain::Providers
