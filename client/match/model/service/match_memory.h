#pragma once

#include <string>

#include "engine/base/tracked.h"

namespace TandrelRudivirod::Domain {

/// Base of services that remember something of a match beyond its scenes, which are made anew when the player comes
/// back. In a lobby, whichever it is, the match is over, and the next one must not begin with what was left of it.
class MatchMemory : public virtual engine::Tracked {
protected:
    MatchMemory();
    virtual void Forget() = 0;

private:
    void OnTravelled(const std::string& from, const std::string& to);
};

}  // namespace TandrelRudivirod::Domain
