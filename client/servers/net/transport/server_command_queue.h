#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "client/servers/net/transport/server_command.h"
#include "engine/base/ref.h"

namespace KestrowLib {

/// Received commands on their way to those who wait for them. A command answers the request of its name that waits for
/// an answer; when there is none, all listeners of its name hear it. One that nobody wants is kept for a listener who
/// comes later, as a scene does that still loads, but not beyond the room that it was said in.
///
/// Whoever is called may add and remove listeners and requests. What it throws is logged and stops nobody else.
class ServerCommandQueue {
public:
    static constexpr std::int32_t NoRoom = -1;
    /// Seconds of game time that a request waits.
    static constexpr double AnswerTime = 5;
    /// Of the commands that nobody wanted the newest are kept.
    static constexpr std::size_t MostUnheard = 200;

    void Add(ServerCommand command);
    /// Once a frame. Room-bound requests are answered only in the joined room.
    void Dispatch(std::int32_t joinedRoom);
    /// Another player is here now: what nobody has wanted so far isn't kept any longer.
    void ForgetUnheard() { unheard_.clear(); }

    /// From the next dispatch on. A handler that is added twice is called twice.
    void AddListener(const engine::Tracked& listener, const std::string& name, ServerCommandHandler handler);
    /// All its handlers, with the next dispatch. What was added since the last one stays, so that a listener may be
    /// removed and added anew in any order.
    void RemoveListener(const engine::Tracked& listener);
    /// Its handlers for one name, whose case doesn't matter, from the next command on. What was added since the last
    /// dispatch stays here, too.
    void RemoveListener(const engine::Tracked& listener, const std::string& name);

    /// Calls back once: with the next command of this name that arrives, or when the time is over. While one waits,
    /// another one for the same room and name is refused: it hears "Repeated" at once and its request must not be sent.
    /// Who has gone since, as a match does that is put together anew after a pause, no longer waits. Answers the number
    /// of the request, 0 for a refused one.
    std::uint64_t AddRequest(const std::string& name, std::int32_t room, ExtensionRequestCallback callback);
    /// The number of the request that waits for this, or 0.
    std::uint64_t FindRequest(std::string_view name, std::int32_t room) const;

private:
    struct Arrived {
        ServerCommand command;
        std::uint64_t number;
    };
    struct Listener {
        engine::Ref<const engine::Tracked> owner;
        std::string name;
        ServerCommandHandler handler;

        bool IsAlive() const { return owner && handler.IsAlive(); }
    };
    struct Request {
        std::string name;
        std::int32_t room;
        ExtensionRequestCallback callback;
        std::uint64_t number;
        double due;
    };

    void WelcomeNewListeners(std::int32_t joinedRoom);
    bool AnswerRequest(const Arrived& arrived, std::int32_t room);
    void Answer(const Request& request, const AsyncExtensionRequestResult& result);
    void EndOverdueRequests();
    bool TellListeners(const ServerCommand& command);
    template <class Callback, class Argument>
    static void Call(const Callback& callback, const Argument& argument, const std::string& name);

    /// Grows with each command and each request, so that a late answer is not taken for that of a later request.
    std::uint64_t lastNumber_ = 0;
    std::vector<Arrived> arrived_;
    std::deque<ServerCommand> unheard_;
    std::unordered_map<std::string, std::vector<Listener>> listeners_;
    std::vector<Listener> newListeners_;
    std::vector<engine::Ref<const engine::Tracked>> removedListeners_;
    std::vector<Request> requests_;
};

}  // namespace KestrowLib
