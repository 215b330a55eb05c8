#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/base/core/jobs/async_job_queue.h"
#include "client/servers/net/http/web_response.h"

namespace engine {
class WebCookies;
struct WebFile;
struct WebRequest;
}  // namespace engine

namespace KestrowLib {

/// Web calls for tools, which have no frames between which an answer could come: each call returns when the answer is
/// there.
///   const WebResponse prices = KWWebClient().GetSync("https://…");
/// One that has no answer at all has the status 400, or 410 if it was to become a file. The running game has
/// HTTPClient.
class KWWebClient {
public:
    using Completion = std::function<void(const WebResponse&)>;
    using Progress = std::function<void(float)>;

    /// Seconds; 0 or less for none. Without cookies to share it keeps its own.
    explicit KWWebClient(std::shared_ptr<engine::WebCookies> cookies = nullptr, bool autoRedirect = true,
                         float timeout = -1, std::shared_ptr<AsyncJobQueue> jobQueue = nullptr);

    /// For jobs that belong to this client's calls; whoever adds some also runs them.
    AsyncJobQueue& JobQueue() { return *jobQueue_; }

    WebResponse GetSync(const std::string& url, const engine::Table& headers = {});
    WebResponse PostSync(const std::string& url, const std::string& data, const engine::Table& headers = {});
    /// Fields that are no texts go without a value.
    WebResponse SendFormSync(const std::string& url, const engine::Table& fields, const engine::Table& headers = {});
    void Head(const std::string& url, const Completion& onCompleted);
    /// The file changes only when all of the answer has come.
    void DownloadFile(const std::string& url, const engine::WebFile& file, const Completion& onCompleted = {},
                      Progress onProgress = {});

    std::function<void(engine::WebRequest&)> Setup;  ///< may change what goes out
    Completion PostRequest;                          ///< hears of every answer before the caller does

private:
    WebResponse Send(engine::WebRequest request, const engine::Table& headers = {});
    WebResponse SendAndLog(const char* kind, engine::WebRequest request, const engine::Table& headers);

    std::shared_ptr<engine::WebCookies> cookies_;
    bool autoRedirect_;
    double timeout_;
    std::shared_ptr<AsyncJobQueue> jobQueue_;
};

}  // namespace KestrowLib
