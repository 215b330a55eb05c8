#pragma once

#include "client/match/model/composition/match_module.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// The turn flow of a match, with its dice.
class TurnModule : public MatchModule {
public:
    static void Describe(engine::ClassBuilder<TurnModule>& type);
    void AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode mode) override;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
