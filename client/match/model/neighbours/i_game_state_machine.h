#pragma once

#include "client/base/core/ioc/service.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// Plays the turns of a match. While no turn flow is registered, nothing is played.
class IGameStateMachine : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IGameStateMachine>& type);

    /// Once for each match, when its pawns and players are there.
    virtual void StartMatch() = 0;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
