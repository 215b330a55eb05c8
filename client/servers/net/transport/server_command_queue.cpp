/*
 * Takes in commands and hands them out once a frame. Add only queues; Dispatch sorts out the
 * listeners, then offers each queued command to a request of the joined room, to a request without
 * a room and to the listeners, and keeps the rest in unheard_. Requests that waited too long end
 * last. Commands and requests draw their numbers from one counter, which tells which came first.
 * Callbacks may change the lists, so the loops over arrivals, listeners and requests run on
 * copies, or stop or start over after a call.
 */
#include "client/servers/net/transport/server_command_queue.h"

#include <algorithm>
#include <utility>

#include "client/base/core/diagnostics/core_logger.h"
#include "engine/app/application.h"
#include "engine/culture/unicode.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Diagnostics::CoreLogger;

}  // namespace

void ServerCommandQueue::Add(ServerCommand command) {
    if (command.Name().empty()) return CoreLogger::GameServer().Error()("Command with null name");
    arrived_.push_back({std::move(command), ++lastNumber_});
}

void ServerCommandQueue::Dispatch(std::int32_t joinedRoom) {
    // A removal alone doesn't lead past this line. It can wait, since no listener is called before
    // there is a command or a new listener.
    if (arrived_.empty() && newListeners_.empty()) return EndOverdueRequests();
    WelcomeNewListeners(joinedRoom);
    // The queue is emptied first, so a command that a callback adds waits for the next dispatch
    // and doesn't disturb this loop.
    for (Arrived& arrived : std::exchange(arrived_, {})) {
        const auto room = arrived.command.Room();
        // A command from another room can't answer a request bound to a room, but it may still
        // answer one made with NoRoom or reach listeners.
        if (room && room->id == joinedRoom && AnswerRequest(arrived, joinedRoom)) continue;
        if (AnswerRequest(arrived, NoRoom) || TellListeners(arrived.command)) continue;
        unheard_.push_back(std::move(arrived.command));
        if (unheard_.size() > MostUnheard) unheard_.pop_front();
    }
    // Comes after the commands, so an answer that arrives in the very frame of the deadline still
    // counts.
    EndOverdueRequests();
}

void ServerCommandQueue::WelcomeNewListeners(std::int32_t joinedRoom) {
    const auto removed = std::exchange(removedListeners_, {});
    const auto hasGone = [&](const Listener& listener) {
        return !listener.IsAlive() || std::ranges::find(removed, listener.owner) != removed.end();
    };
    // Runs before the new listeners are merged in. Removing and adding the same owner between two
    // dispatches, in either order, therefore leaves the new handler in place.
    for (auto& [name, listeners] : listeners_) std::erase_if(listeners, hasGone);
    if (newListeners_.empty()) return;
    for (Listener& listener : std::exchange(newListeners_, {})) {
        auto& listeners = listeners_[listener.name];
        listeners.push_back(std::move(listener));
    }
    std::erase_if(unheard_, [&](const ServerCommand& command) {
        const auto room = command.Room();
        // In room 7, a command from room 5 is dropped untold, while one from room 7 or without a
        // room is offered. Outside any room nothing is dropped for its origin.
        const bool isFromElsewhere = room && joinedRoom != NoRoom && room->id != joinedRoom;
        return isFromElsewhere || TellListeners(command);
    });
}

bool ServerCommandQueue::TellListeners(const ServerCommand& command) {
    const auto found = listeners_.find(command.Name());
    if (found == listeners_.end()) return false;
    bool isHeard = false;
    for (const Listener& listener : std::vector(found->second)) {  // it may change meanwhile
        // Asked anew at each turn, as a handler called just before may have ended this one. If
        // none is alive, the command counts as unheard.
        if (!listener.IsAlive()) continue;
        isHeard = true;
        Call(listener.handler, command, command.Name());
    }
    return isHeard;
}

template <class Callback, class Argument>
void ServerCommandQueue::Call(const Callback& callback, const Argument& argument, const std::string& name) {
    try {
        callback(argument);
    } catch (const std::exception& e) {
        CoreLogger::GameServer().Error()("Failed to execute event '{0}' with error '{1}'", name, e);
    }
}

void ServerCommandQueue::AddListener(const engine::Tracked& listener, const std::string& name,
                                     ServerCommandHandler handler) {
    newListeners_.push_back({&listener, name, std::move(handler)});
}

void ServerCommandQueue::RemoveListener(const engine::Tracked& listener) { removedListeners_.push_back(&listener); }

void ServerCommandQueue::RemoveListener(const engine::Tracked& listener, const std::string& name) {
    // Only the removal ignores case; TellListeners finds handlers by the exact name.
    const std::string folded = engine::FoldCase(name);
    for (auto& [listenedTo, listeners] : listeners_) {
        if (engine::FoldCase(listenedTo) != folded) continue;
        std::erase_if(listeners, [&](const Listener& entry) { return entry.owner == &listener; });
    }
}

std::uint64_t ServerCommandQueue::AddRequest(const std::string& name, std::int32_t room,
                                             ExtensionRequestCallback callback) {
    // Otherwise a request whose receiver has gone would have the new one refused until its time is
    // over. One without a callback is not taken for gone.
    std::erase_if(requests_, [&](const Request& request) {
        return request.name == name && request.room == room && request.callback && !request.callback.IsAlive();
    });
    if (FindRequest(name, room)) {
        Call(callback, AsyncExtensionRequestResult{.Error = AsyncExtensionRequestResult::Repeated}, name);
        return 0;
    }
    // The counter is raised before use, so numbers start at 1 and 0 is free to mean no request.
    requests_.push_back({name, room, std::move(callback), ++lastNumber_, engine::GameSeconds() + AnswerTime});
    return lastNumber_;
}

std::uint64_t ServerCommandQueue::FindRequest(std::string_view name, std::int32_t room) const {
    for (const Request& request : requests_) {
        if (request.name == name && request.room == room) return request.number;
    }
    return 0;
}

bool ServerCommandQueue::AnswerRequest(const Arrived& arrived, std::int32_t room) {
    for (Request& request : requests_) {
        // A command that arrived as number 4 can't answer request 5, which a callback may have
        // made while that command was still being dispatched.
        if (request.name != arrived.command.Name() || request.room != room || request.number > arrived.number) continue;
        Answer(request, {.Result = arrived.command});
        return true;
    }
    return false;
}

/// It is gone by then: whoever waited for it may ask the same again.
void ServerCommandQueue::Answer(const Request& request, const AsyncExtensionRequestResult& result) {
    // The reference points into requests_, where the erasing below moves or destroys the entry, so
    // the callback and name are taken from a copy.
    const Request answered = request;
    std::erase_if(requests_, [&](const Request& entry) { return entry.number == answered.number; });
    Call(answered.callback, result, std::string(answered.name));
}

void ServerCommandQueue::EndOverdueRequests() {
    const double now = engine::GameSeconds();
    const auto isOverdue = [&](const Request& request) { return request.due <= now; };
    // Searches from the start each time, as a callback may have changed requests_. It comes to an
    // end because now stays fixed: with now at 12, a request due at 12 is ended, and one added
    // meanwhile is due at 17 or later.
    while (true) {
        const auto overdue = std::find_if(requests_.begin(), requests_.end(), isOverdue);
        if (overdue == requests_.end()) return;
        Answer(*overdue, {.Error = AsyncExtensionRequestResult::TimeOut});
    }
}

}  // namespace KestrowLib
