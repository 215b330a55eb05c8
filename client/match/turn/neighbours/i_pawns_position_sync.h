#pragma once

#include "client/base/core/ioc/service.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

/// Brings the drawn pawns back in line with the server. While no board is registered, there are none.
class IPawnsPositionSync : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IPawnsPositionSync>& type);

    /// Every pawn comes to rest on the square that the server has it on.
    virtual void RepositionAllPawns() = 0;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
