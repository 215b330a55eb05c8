#pragma once

#include <string>
#include <vector>

#include "engine/web/web_server.h"

namespace test_support {

/// A complete answer with its length.
inline std::string HttpAnswer(const std::string& body, const std::string& status = "200 OK",
                              const std::string& headers = {}) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" + headers + "\r\n" +
           body;
}

/// A web server that says what a test wants, and remembers what it was asked.
class ScriptedWebServer : public engine::WebServer {
public:
    using Script = std::function<std::string(const std::string& request)>;

    explicit ScriptedWebServer(Script script)
        : WebServer([this, script](const std::string& request) {
              requests.push_back(request);
              return Reply{.bytes = script(request), .keepsLine = keepsLine};
          }) {}
    explicit ScriptedWebServer(const std::string& answer)
        : ScriptedWebServer([answer](const std::string&) { return answer; }) {}

    std::vector<std::string> requests;
    bool keepsLine = false;
};

}  // namespace test_support
