#pragma once

#include "client/base/core/ioc/service.h"
#include "client/base/core/react/event.h"

namespace TandrelRudivirod::Domain::Systems::BoardMessages {

/// Short messages over the board, one after the other.
class IBoardMessagesService : public KestrowLib::IOC::IService {
public:
    enum class MessageType { BreakBridge, ReachedHome, Kill, CantMove10, CantMove20, MaxDoubles, WaitManualMove };

    static void Describe(engine::ClassBuilder<IBoardMessagesService>& type);

    /// About the player of this seat, or with -1 about whoever is on turn now.
    virtual void Trigger(MessageType type, int position) = 0;
    /// The one that is shown. Those that wait come later.
    virtual void Hide() = 0;

    /// For the screen: the next one, and the end of its time.
    Kestrow::SDK::React::Event<MessageType, int> OnShowMessage;
    Kestrow::SDK::React::Event<> OnHideMessage;
    /// For which each is shown.
    float WaitSeconds = 5;
};

}  // namespace TandrelRudivirod::Domain::Systems::BoardMessages
