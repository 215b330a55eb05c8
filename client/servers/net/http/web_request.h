#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "client/servers/net/http/http_method.h"
#include "client/servers/net/http/web_response.h"
#include "engine/data/value.h"
#include "engine/web/web_request.h"

namespace KestrowLib {

/// One HTTP exchange. WebRequestFactory makes them; each serves one operation, which calls back once, whatever happens.
/// Time-outs are in seconds, 0 or less for none.
class IWebRequest {
public:
    using Completion = std::function<void(const WebResponse&)>;
    using Progress = std::function<void(float)>;

    IWebRequest(std::int32_t uuid, HTTPMethod method, std::string url, engine::Table headers)
        : Uuid(uuid), Method(method), Url(std::move(url)), Headers(std::move(headers)) {}
    virtual ~IWebRequest() = default;

    virtual void Get(Completion onCompleted, int timeout) = 0;
    /// Goes out as it is when the headers say that it is JSON, else as a form's text.
    virtual void Post(Completion onCompleted, const std::string& data, int timeout) = 0;
    virtual void Form(Completion onCompleted, const engine::Table& fields, int timeout) = 0;
    /// Also answers for files of this device: "file://…".
    virtual void Head(Completion onCompleted) = 0;
    /// The file changes only when all of the answer has come.
    virtual void Download(const engine::WebFile& file, Completion onCompleted, Progress onProgress) = 0;

    const std::chrono::steady_clock::time_point StartTime = std::chrono::steady_clock::now();
    const std::int32_t Uuid;  ///< counts all requests, for the log
    const HTTPMethod Method;
    const std::string Url;
    const engine::Table Headers;  ///< all texts

protected:
    /// The answer when the address is that of a file on this device.
    std::optional<WebResponse> FindFile() const;
};

}  // namespace KestrowLib
