#pragma once

#include "client/base/core/ioc/service.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// Whether this client goes through the motions of a turn that the server plays. False while no turn flow is
/// registered.
class IAutoMoveDataTransport : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IAutoMoveDataTransport>& type);

    virtual bool IsInAutoMove() const = 0;
    virtual void SetIsInAutoMove(bool isInAutoMove) = 0;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
