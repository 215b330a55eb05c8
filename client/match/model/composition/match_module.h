#pragma once

#include "client/base/core/ioc/bucket.h"
#include "client/servers/net/records/game_mode.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// What a folder above this one adds to every match: it derives its own and lists it in its subsystem.cpp. A new
/// one is made for each match, with its injection points filled.
class MatchModule : public virtual engine::Tracked {
public:
    static void Describe(engine::ClassBuilder<MatchModule>&) {}

    /// Adds the services that live as long as the match.
    virtual void AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode mode) = 0;
    /// Every service of the match can be reached. Take those that must be there from the start.
    virtual void OnMatchCreated() {}
    /// The match is over for this client. Reset what lives on.
    virtual void OnMatchOver() {}
};

}  // namespace TandrelRudivirod::Domain::GameFramework
