#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/match/board/pawns/pawn_instances_provider.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/turn/neighbours/i_pawns_position_sync.h"

namespace TandrelRudivirod::Domain::Signals::Game {

/// Every pawn stands where the server has it.
struct RepositionedPawnsSignal : Kestrow::SDK::React::Signal {};

}  // namespace TandrelRudivirod::Domain::Signals::Game

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

class PawnsPositionSync : public IPawnsPositionSync {
public:
    static void Describe(engine::ClassBuilder<PawnsPositionSync>& type);
    void RepositionAllPawns() override;

private:
    KestrowLib::IOC::ServiceBridge<Providers::IPawnsProvider> pawns_;
    KestrowLib::IOC::ServiceBridge<IPawnInstancesProvider> instances_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
