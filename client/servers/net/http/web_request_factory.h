#pragma once

#include <string>

#include "client/servers/net/http/web_request.h"

namespace KestrowLib {

/// Makes and starts the requests that HTTPClient lets through, and writes them to the log. Requests to the backend get
/// its standard headers, the player's login among them; those to any other host carry only what the caller gives.
/// Tools, for which no frames pass, are called back before the operation returns.
class WebRequestFactory {
public:
    using Completion = IWebRequest::Completion;

    static void Get(const std::string& url, Completion onCompleted, const engine::Table& headers = {},
                    int timeout = 60);
    static void Post(const std::string& url, Completion onCompleted, const std::string& data,
                     const engine::Table& headers, int timeout = 60);
    static void Form(const std::string& url, Completion onCompleted, const engine::Table& fields,
                     const engine::Table& headers = {}, int timeout = 60);
    static void Head(const std::string& url, Completion onCompleted);
    static void Download(const std::string& url, const engine::WebFile& file, Completion onCompleted,
                         IWebRequest::Progress onProgress);

    /// The headers of a request to that address; the caller's replace standard ones of the same name. None outside the
    /// game.
    static engine::Table GenerateHeaders(const std::string& url, const engine::Table& headers = {});
    /// What the backend wants to know with every call.
    static engine::Table GenerateDefaultHeaders();
};

}  // namespace KestrowLib
