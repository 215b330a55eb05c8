#pragma once

#include "client/base/core/neighbours/neighbour.h"

namespace TandrelRudivirod::Domain {

/// The first match of a new player, as the turn flow has to know it.
class IMatchTutorial : public KestrowLib::Neighbour<IMatchTutorial> {
public:
    virtual bool IsTutorialActive() const { return false; }
    /// The player is told something now, in whatever scene. Offers don't open in front of it.
    virtual bool IsStepShown() const { return false; }
    /// The tutorial was interrupted, and begins anew.
    virtual void RemoveTutorialProgression() {}
};

}  // namespace TandrelRudivirod::Domain
