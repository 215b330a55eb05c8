#pragma once

#include <functional>
#include <list>
#include <string>
#include <vector>

#include "engine/net/descriptor.h"
#include "engine/net/socket_listener.h"

namespace test_support {

/// A complete answer with its length.
std::string HttpAnswer(const std::string& body, const std::string& status = "200 OK", const std::string& headers = {});

/// A web server on this computer that answers, byte for byte, whatever a test wants, right or wrong. It works on the
/// test's own thread, inside Step().
class ScriptedWebServer {
public:
    /// Gets the whole request as it came over the line.
    using Script = std::function<std::string(const std::string& request)>;

    explicit ScriptedWebServer(Script script) : script_(std::move(script)) {}
    explicit ScriptedWebServer(const std::string& answer)
        : ScriptedWebServer([answer](const std::string&) { return answer; }) {}

    std::string Url(const std::string& path = "/") const {
        return "http://127.0.0.1:" + std::to_string(listener_.Port()) + path;
    }
    void Step();

    /// After an answer the line is cut, unless this is off: then the client waits for more.
    bool closes = true;
    std::vector<std::string> requests;

private:
    struct Line {
        engine::Descriptor socket;
        std::string received;
        bool isAnswered = false;
    };
    void Serve(Line& line);

    engine::SocketListener listener_{0};
    Script script_;
    std::list<Line> lines_;
};

}  // namespace test_support
