#pragma once

#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// Takes the player from one scene to another.
class ITraveler : public Neighbour<ITraveler> {
public:
    virtual void TravelToScene(const std::string& /*scene*/) {}
    /// Somebody is on the way right now.
    virtual bool IsOnTheWay() const { return false; }
    /// The scene that the player is in, or will be in when nobody travels any more.
    virtual std::string Destination() const { return {}; }
    /// Covers the screen as a travel does, and then calls back.
    virtual void PerformIntro(engine::Delegate<void()> onFinished) { onFinished(); }
    /// The screen was covered, and nothing follows.
    virtual void ReleaseScreen() {}
};

}  // namespace KestrowLib
