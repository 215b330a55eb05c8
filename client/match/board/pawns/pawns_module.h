#pragma once

#include "client/match/model/composition/match_module.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// What a match needs for its pawns.
class PawnsModule : public MatchModule {
public:
    static void Describe(engine::ClassBuilder<PawnsModule>& type);
    void AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode mode) override;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
