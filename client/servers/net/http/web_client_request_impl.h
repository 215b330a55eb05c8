#pragma once

#include "client/servers/net/http/web_request.h"

namespace KestrowLib {

/// A request of a tool, for which no frames pass: it calls back before the operation returns.
class WebClientRequestImpl : public IWebRequest {
public:
    using IWebRequest::IWebRequest;

    void Get(Completion onCompleted, int timeout) override;
    void Post(Completion onCompleted, const std::string& data, int timeout) override;
    void Form(Completion onCompleted, const engine::Table& fields, int timeout) override;
    void Head(Completion onCompleted) override;
    void Download(const engine::WebFile& file, Completion onCompleted, Progress onProgress) override;
};

}  // namespace KestrowLib
