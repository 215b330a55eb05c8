#pragma once

#include "client/match/model/composition/match_module.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// What a match needs for its board.
class BoardModule : public MatchModule {
public:
    static void Describe(engine::ClassBuilder<BoardModule>& type);
    void AddServices(KestrowLib::IOC::BucketBuilder& services, GameMode mode) override;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
