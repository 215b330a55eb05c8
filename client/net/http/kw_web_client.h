#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/data/value.h"

namespace engine {
class WebCookies;
struct WebRequest;
}  // namespace engine

namespace KestrowLib {

/// What KWWebClient got.
struct KWWebResponse {
    std::int64_t StatusCode = 400;  ///< 200 for every success
    std::string Error;
    std::string Data;
    std::string RequestUrl, ResponseUrl;
    engine::Table Headers;  ///< names in small letters

    bool IsError() const { return StatusCode != 200 || !Error.empty(); }
};

/// An HTTP client that waits for its answers, for tools that have no frames; the game uses HTTPClient. All transfers of
/// one client share its cookies. The operations that take a completion call it before they return.
class KWWebClient {
public:
    using Completion = std::function<void(const KWWebResponse&)>;

    /// Without cookies the client begins with none. A time-out in seconds; 0 or less for none.
    explicit KWWebClient(std::shared_ptr<engine::WebCookies> cookies = nullptr, bool autoRedirect = true,
                         double timeout = -1);

    KWWebResponse GetSync(const std::string& url, const engine::Table& headers = {});
    KWWebResponse PostSync(const std::string& url, const std::string& data, const engine::Table& headers = {});
    KWWebResponse SendFormSync(const std::string& url, const engine::Table& fields, const engine::Table& headers = {});

    void Get(const std::string& url, const Completion& onCompleted, const engine::Table& headers = {}) {
        onCompleted(GetSync(url, headers));
    }
    void Post(const std::string& url, const std::string& data, const Completion& onCompleted,
              const engine::Table& headers = {}) {
        onCompleted(PostSync(url, data, headers));
    }
    void SendForm(const std::string& url, const engine::Table& fields, const Completion& onCompleted,
                  const engine::Table& headers = {}) {
        onCompleted(SendFormSync(url, fields, headers));
    }
    void Head(const std::string& url, const Completion& onCompleted);
    /// Status 410 when the server gave no answer.
    void DownloadFile(const std::string& url, const std::string& file, const Completion& onCompleted = {},
                      std::function<void(float)> onProgress = {});

    double Timeout;
    bool AutoRedirect;
    std::shared_ptr<engine::WebCookies> CookieContainer;
    /// May change each request before it is sent.
    std::function<void(engine::WebRequest&)> Setup;
    /// Sees each response before the caller does.
    std::function<void(const KWWebResponse&)> PostRequest;

private:
    KWWebResponse Transfer(engine::WebRequest request, const char* kind, const engine::Table& headers);
};

}  // namespace KestrowLib
