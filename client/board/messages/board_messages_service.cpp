/*
 * Shows messages one at a time. Trigger queues a type and starts Display unless one is running;
 * Display then empties the queue, including what arrives while it waits.
 */
#include "client/board/messages/board_messages_service.h"

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::Systems::BoardMessages {

void BoardMessagesService::Trigger(BoardMessageType type, int zone) {
    messages_.push_back(type);
    if (!displaying_) Display(zone);
}

engine::Task<> BoardMessagesService::Display(int zone) {
    displaying_ = true;
    // The queue holds types only; later messages go out with -1.
    for (; !messages_.empty(); zone = -1) {
        const BoardMessageType type = messages_.front();
        messages_.pop_front();
        OnShowMessage.InvokeSafe(type, zone);
        co_await engine::Delay(WaitSeconds);
        OnHideMessage.InvokeSafe();
    }
    displaying_ = false;
}

}  // namespace TandrelRudivirod::Domain::Systems::BoardMessages
