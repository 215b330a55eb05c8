#pragma once

#include <vector>

#include "client/core/neighbours/neighbour.h"
#include "client/match/model/pawn.h"

namespace TandrelRudivirod::Domain {

/// A moment of the tutorial match, told by where pawns stand.
struct GameMovementHash {
    std::vector<Models::Pawn> PawnState;
};

/// The first match of a new player, as the turn flow has to know it.
class IMatchTutorial : public KestrowLib::Neighbour<IMatchTutorial> {
public:
    virtual bool IsTutorialActive() const { return false; }
    /// It was interrupted, and begins anew.
    virtual void RemoveTutorialProgression() {}
    /// The moments at which the player is shown what to do.
    virtual std::vector<GameMovementHash> MovementSteps() const { return {}; }
};

}  // namespace TandrelRudivirod::Domain
