#pragma once

#include <deque>

#include "client/base/core/ioc/service_bridge.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/turn/neighbours/i_board_messages_service.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::Systems::BoardMessages {

class BoardMessagesService : public IBoardMessagesService {
public:
    static void Describe(engine::ClassBuilder<BoardMessagesService>& type);

    void Trigger(MessageType type, int position) override;
    void Hide() override;

private:
    struct Message {
        MessageType type;
        int position;
    };
    void Display();
    engine::Task<> DisplayWait();

    KestrowLib::IOC::ServiceBridge<Providers::IPlayerStatusProvider> seats_;
    std::deque<Message> messages_;
    bool displaying_ = false;
    engine::CancellationSource wait_;  ///< of the message that is shown
};

}  // namespace TandrelRudivirod::Domain::Systems::BoardMessages
