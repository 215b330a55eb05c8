#include "client/match/board/messages/board_messages_service.h"

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::Systems::BoardMessages {

void BoardMessagesService::Describe(engine::ClassBuilder<BoardMessagesService>& type) {
    type.Inject(&BoardMessagesService::seats_);
}

void BoardMessagesService::Trigger(MessageType type, int position) {
    // Another seat may be on turn when its time comes.
    if (displaying_ && position < 0) position = seats_->GetCurrentPlayerZone();
    messages_.push_back({type, position});
    if (!displaying_) Display();
}

void BoardMessagesService::Display() {
    displaying_ = true;
    const Message message = messages_.front();
    messages_.pop_front();
    OnShowMessage.InvokeSafe(message.type, message.position);
    DisplayWait();
}

engine::Task<> BoardMessagesService::DisplayWait() {
    wait_ = engine::CancellationSource();
    const engine::CancellationToken wait = wait_.Token();
    co_await engine::Delay(WaitSeconds, wait);
    Hide();
    if (!messages_.empty()) Display();
}

void BoardMessagesService::Hide() {
    displaying_ = false;
    OnHideMessage.InvokeSafe();
}

}  // namespace TandrelRudivirod::Domain::Systems::BoardMessages
