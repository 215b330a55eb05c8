/*
 * Runs web requests with a ceiling on how many are under way at once. The public calls build an
 * address and pack the call to WebRequestFactory into a function; Send wraps it with the counting
 * and either begins it at once or puts it at the back of the queue. OnLateUpdate takes waiting
 * requests from the front. The count and the queue are shared through the application, so a
 * request has to go through Send for the ceiling to hold.
 */
#include "client/servers/net/http/http_client.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/servers/net/http/http_utils.h"
#include "client/servers/net/http/web_request_factory.h"
#include "engine/culture/culture.h"

namespace KestrowLib {

using Extensions::MiscExt::BuildURL;
using Kestrow::SDK::Extensions::SafeInvoke;

namespace {
// Send and OnLateUpdate both compare the active count with this, and their tests have to agree.
constexpr int MaxParallelRequests = 8;
}

/// Belongs to the application, not to the component.
struct HTTPClient::Queue {
    std::deque<engine::Delegate<void()>> pending;
    // Goes up when a request begins and down when its answer comes. The two must stay paired, or
    // the ceiling shifts for all later requests.
    int active = 0;
    int maxActive = 0;
    std::size_t maxPending = 0;
};

HTTPClient::Queue& HTTPClient::GetQueue() { return engine::Application::Current().Get<Queue>(); }

void HTTPClient::Get(const std::string& url, Completion onFinished, int timeout) {
    Get(url, {}, std::move(onFinished), timeout);
}

void HTTPClient::Get(const std::string& url, const engine::Table& urlParams, Completion onFinished, int timeout,
                     const engine::Table& headers) {
    const std::string address = BuildURL(url, urlParams);
    // The function captures copies, because it may run in a later frame, when the caller's
    // references are gone.
    Send(address, std::move(onFinished),
         [=](Answered answered) { WebRequestFactory::Get(address, std::move(answered), headers, timeout); });
}

void HTTPClient::Post(const std::string& url, Completion onFinished, const std::string& data,
                      const engine::Table& headers, const engine::Table& extraParams, int timeout) {
    // The extra parameters become part of the address here, while the data travels separately.
    const std::string address = BuildURL(url, extraParams);
    Send(address, std::move(onFinished),
         [=](Answered answered) { WebRequestFactory::Post(address, std::move(answered), data, headers, timeout); });
}

void HTTPClient::SendForm(const std::string& url, const engine::Table& fields, const engine::Table& headers,
                          Completion onFinished, int timeout) {
    const std::string address = BuildURL(url);
    Send(address, std::move(onFinished),
         [=](Answered answered) { WebRequestFactory::Form(address, std::move(answered), fields, headers, timeout); });
}

void HTTPClient::Head(const std::string& url, engine::Delegate<void(bool)> onFinished) {
    // Reduces the response to a yes or no: true when HasError finds nothing wrong.
    const auto finish = [onFinished](const WebResponse& response) { onFinished(!response.HasError()); };
    Send(url, Completion::Free(finish), [=](Answered answered) { WebRequestFactory::Head(url, std::move(answered)); });
}

void HTTPClient::DownloadFile(const std::string& url, const engine::WebFile& file, Completion onFinished,
                              engine::Delegate<void(float)> onProgress) {
    Send(url, std::move(onFinished),
         [=](Answered answered) { WebRequestFactory::Download(url, file, std::move(answered), onProgress); });
}

void HTTPClient::GetStatic(const std::string& url, Completion onFinished, int timeout) {
    GetStatic(url, {}, std::move(onFinished), timeout);
}

void HTTPClient::GetStatic(const std::string& url, const engine::Table& urlParams, Completion onFinished, int timeout,
                           const engine::Table& headers) {
    if (HTTPClient* client = Instance()) client->Get(url, urlParams, std::move(onFinished), timeout, headers);
}

engine::Task<WebResponse> HTTPClient::GetAsync(const std::string& url, const engine::Table& urlParams, int timeout,
                                               const engine::Table& headers) {
    engine::CompletionSource<WebResponse> source;
    // The completion holds its own copy of the source, since the answer may come after this
    // function has returned.
    const auto onFinished =
        Completion::Free([source](const WebResponse& response) mutable { source.Complete(response); });
    GetStatic(url, urlParams, onFinished, timeout, headers);
    return source.Task();
}

void HTTPClient::PostStatic(const std::string& url, Completion onFinished, const std::string& data,
                            const engine::Table& headers, const engine::Table& extraParams, int timeout) {
    if (HTTPClient* client = Instance()) client->Post(url, std::move(onFinished), data, headers, extraParams, timeout);
}

void HTTPClient::SendFormStatic(const std::string& url, const engine::Table& fields, Completion onFinished,
                                const engine::Table& headers, int timeout) {
    if (HTTPClient* client = Instance()) client->SendForm(url, fields, headers, std::move(onFinished), timeout);
}

void HTTPClient::ResolveUrl(const std::string& url, engine::Delegate<void(const std::string&)> onResolved,
                            int timeout) {
    const std::string small = engine::Culture::Invariant().ToLower(url);
    if (!small.starts_with("http://") && !small.starts_with("https://")) return onResolved(url);
    GetStatic(url, Completion::Free([onResolved](const WebResponse& response) { onResolved(response.ResponseUrl()); }),
              timeout);
}

std::string HTTPClient::GetHeader(const engine::Table& headers, const std::string& name,
                                  const std::string& defaultValue) {
    const engine::Value* value = headers.Find(name);
    if (!value) return defaultValue;
    // The default stands in for a missing name only. A value of another type, say a number, gives
    // an empty text instead.
    const auto* text = value->If<std::string>();
    return text ? *text : "";
}

void HTTPClient::Send(const std::string& url, Completion onFinished, std::function<void(Answered)> start) {
    // The count goes down before the caller is told. With eight active it is seven when the
    // callback runs, so a request sent from there can begin at once instead of being queued.
    const Completion answered(*this, [this, url, onFinished = std::move(onFinished)](const WebResponse& response) {
        KWLog::L(CommonLogCategories::HTTPVerbose)("Finish request: {0}", HttpUtils::HidePrivateQuery(url));
        --GetQueue().active;
        LogStatistics();
        SafeInvoke(onFinished, response);
    });
    const engine::Delegate<void()> begin(*this, [url, answered, start = std::move(start)] {
        // Counted before the start, because a request may call back before its start returns, as
        // WebClientRequestImpl does. Counting afterwards would let the answer lower a count that
        // had not yet been raised.
        ++GetQueue().active;
        try {
            start(answered);
        } catch (const std::exception& error) {
            // Without the verbose category the address stays out of the failure message; with it,
            // HidePrivateQuery still has its say.
            const bool isUrlShown = KWLog::IsEnabled(CommonLogCategories::HTTPVerbose);
            KWLog::F(CommonLogCategories::HTTP, std::current_exception())(
                "Failed to send web request: {0}", isUrlShown ? HttpUtils::HidePrivateQuery(url) : "<hidden>");
            // A start that throws is reported through the same completion as an answer, which
            // takes back the increment above and tells the caller.
            answered(WebResponse::CreateError(error.what()));
        }
    });

    Queue& queue = GetQueue();
    if (queue.active < MaxParallelRequests) {
        KWLog::L(CommonLogCategories::HTTPVerbose)("Starting request: {0}", HttpUtils::HidePrivateQuery(url));
        begin();
    } else {
        KWLog::L(CommonLogCategories::HTTPVerbose)("Enqueueing request: {0}", HttpUtils::HidePrivateQuery(url));
        queue.pending.push_back(begin);
    }
    LogStatistics();
}

void HTTPClient::OnLateUpdate() {
    Queue& queue = GetQueue();
    // At most one waiting request begins per call, so three free places take three late updates to
    // fill from the queue.
    if (queue.pending.empty() || queue.active >= MaxParallelRequests) return;
    // Taken out of the queue before it runs, because it can lead back into Send, which works on
    // the same queue.
    const auto begin = std::move(queue.pending.front());
    queue.pending.pop_front();
    begin();
    throttleLimit_ = -1;
    LogStatistics();
}

void HTTPClient::LogStatistics() {
    Queue& queue = GetQueue();
    // The peaks are brought up to date before the early return below, so they are kept even when
    // nothing is logged.
    queue.maxActive = std::max(queue.maxActive, queue.active);
    queue.maxPending = std::max(queue.maxPending, queue.pending.size());
    if (queue.active == 0) return;
    KWLog::L(CommonLogCategories::HTTP)("Stats => Tota:{0}, Active:{1} (max:{2}), Pending:{3} (max:{4}), Sleep:{5}s",
                                        queue.active + std::int64_t(queue.pending.size()), queue.active,
                                        queue.maxActive, std::int64_t(queue.pending.size()),
                                        std::int64_t(queue.maxPending), throttleLimit_);
}

}  // namespace KestrowLib
