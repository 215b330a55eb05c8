#pragma once

#include "client/core/ioc/service.h"
#include "client/core/react/event.h"

namespace TandrelRudivirod::Domain::Systems::BoardMessages {

enum class BoardMessageType { BreakBridge, ReachedHome, Kill, CantMove10, CantMove20, MaxDoubles, WaitManualMove };

/// Short messages over the board, one after the other.
class IBoardMessagesService : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IBoardMessagesService>& type);

    /// About the player of this zone, or with -1 about whoever is on turn. One that has to wait is about whoever is on
    /// turn when it comes up.
    virtual void Trigger(BoardMessageType type, int zone) = 0;

    /// For the screen: the next one, and the end of its time.
    Kestrow::SDK::React::Event<BoardMessageType, int> OnShowMessage;
    Kestrow::SDK::React::Event<> OnHideMessage;
    /// For which each is shown.
    float WaitSeconds = 5;
};

}  // namespace TandrelRudivirod::Domain::Systems::BoardMessages
