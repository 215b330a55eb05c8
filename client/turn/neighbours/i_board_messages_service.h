#pragma once

#include "client/core/ioc/service.h"

namespace TandrelRudivirod::Domain::Systems::BoardMessages {

enum class BoardMessageType { BreakBridge, ReachedHome, Kill, CantMove10, CantMove20, MaxDoubles, WaitManualMove };

/// Short messages over the board, shown one after the other. Nothing is shown while no screen is registered.
class IBoardMessagesService : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IBoardMessagesService>& type);

    /// For the player of this zone; -1 when it isn't about one.
    virtual void Trigger(BoardMessageType type, int zone) = 0;
};

}  // namespace TandrelRudivirod::Domain::Systems::BoardMessages
