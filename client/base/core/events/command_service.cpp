/*
 * Answers requests one at a time for each class of request. Trigger puts a request in line, Start
 * raises the first one, and its Next leads to Finish, which raises the response and starts the one
 * behind it. Requests of different classes don't wait for each other.
 */
#include "client/base/core/events/command_service.h"

#include "client/base/core/diagnostics/kw_log.h"

namespace KestrowLib::Events {

void ICommandService::Describe(engine::ClassBuilder<ICommandService>& type) {
    type.With(IOC::ServiceAttribute().Null<CommandService>());
}

void CommandService::Trigger(std::shared_ptr<IEventRequest> request) {
    Queue& queue = responseQueue_[typeid(*request)];
    queue.push_back({++lastNumber_, std::move(request)});
    if (queue.size() == 1) Start(queue);
}

void CommandService::Start(Queue& queue) {
    while (!queue.empty()) {
        // A copy, which keeps the request alive if its listener finishes it at once and so takes
        // it off the queue.
        const auto [number, request, isAnswered] = queue.front();
        request->Next = {*this, [this, &queue, number = number] { Finish(queue, number); }};
        bool hasFailed = false;
        if (eventManager_.TriggerEvent(*request, &hasFailed) && !hasFailed) return;
        if (queue.empty() || queue.front().number != number) return;  // finished before it failed
        queue.pop_front();
    }
}

void CommandService::Finish(Queue& queue, std::uint64_t number) {
    // Ignores a Next that is called late or twice, even from within the response.
    if (queue.empty() || queue.front().number != number || queue.front().isAnswered) return;
    queue.front().isAnswered = true;
    try {
        eventManager_.TriggerEvent(*queue.front().request->MakeResponse());
    } catch (...) {  // making the response failed; the requests behind this one go on all the same
        KWLog::F(CommonLogCategories::EventManager, std::current_exception())("No response to a request");
    }
    // Only after the response, so that a request made by its listeners waits its turn.
    queue.pop_front();
    Start(queue);
}

}  // namespace KestrowLib::Events
