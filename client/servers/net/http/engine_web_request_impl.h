/*
 * Declares a web request with five operations, each of which takes the completion that is to get
 * its response; a private step makes an engine request from a time-out, and a static one takes
 * such a request with its completion.
 */
#pragma once

#include "client/servers/net/http/web_request.h"

namespace engine {
struct WebRequest;
}

namespace KestrowLib {

/// A request of the running game, carried out between its frames.
class EngineWebRequestImpl : public IWebRequest {
public:
    using IWebRequest::IWebRequest;

    void Get(Completion onCompleted, int timeout) override;
    void Post(Completion onCompleted, const std::string& data, int timeout) override;
    void Form(Completion onCompleted, const engine::Table& fields, int timeout) override;
    void Head(Completion onCompleted) override;
    void Download(const engine::WebFile& file, Completion onCompleted, Progress onProgress) override;

private:
    engine::WebRequest Prepare(int timeout) const;
    static void Send(engine::WebRequest request, Completion onCompleted);
};

}  // namespace KestrowLib
