#pragma once

#include "client/match/composition/match_module.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// What a match needs for its dice.
class DiceModule : public MatchModule {
public:
    static void Describe(engine::ClassBuilder<DiceModule>& type) { type.Base<MatchModule>(); }
    void AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode mode) override;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
