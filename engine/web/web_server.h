#pragma once

#include <chrono>
#include <functional>
#include <list>
#include <string>

#include "engine/net/descriptor.h"
#include "engine/net/socket_listener.h"
#include "engine/net/steady_clock.h"

namespace engine {

/// Answers web requests on the loopback interface, for servers that the game is played and tested against. It has no
/// thread but works inside Update(), and knows no more of HTTP than where a request ends: a handler gets the bytes of a
/// whole request and answers with those to send, be they right or wrong. A line that is kept brings request after
/// request.
class WebServer {
public:
    struct Reply {
        std::string bytes;
        std::chrono::milliseconds delay{};
        bool keepsLine = false;  ///< for the next request, or for an answer's rest that never comes
    };
    using Handler = std::function<Reply(const std::string& request)>;

    /// Port 0 takes any free one.
    explicit WebServer(Handler handler, int port = 0, SteadyClock clock = SystemSteadyTime);

    int Port() const { return listener_.Port(); }
    /// "http://127.0.0.1:PORT" and the path.
    std::string Url(const std::string& path = "/") const;

    void Update();

private:
    struct Line {
        Descriptor socket;
        std::string received{};
        Reply reply{};
        std::chrono::milliseconds due{};
        bool isAnswered = false;  ///< the first request of those received, though not all of it may be sent
    };
    void Serve(Line& line);
    bool Receive(Line& line);
    void Send(Line& line);

    SocketListener listener_;
    Handler handler_;
    SteadyClock clock_;
    std::list<Line> lines_;
};

}  // namespace engine
