/*
 * Declares the service that queues board messages and shows them one after another.
 */
#pragma once

#include <deque>

#include "client/turn/neighbours/i_board_messages_service.h"
#include "engine/tasks/task.h"

namespace TandrelRudivirod::Domain::Systems::BoardMessages {

class BoardMessagesService : public IBoardMessagesService {
public:
    void Trigger(BoardMessageType type, int zone) override;

private:
    engine::Task<> Display(int zone);

    std::deque<BoardMessageType> messages_;
    // True while Display runs, so that Trigger starts no second one.
    bool displaying_ = false;
};

}  // namespace TandrelRudivirod::Domain::Systems::BoardMessages
