/*
 * Carries out web requests while the calling thread waits. The synchronous calls build an engine
 * request and pass it through SendAndLog, which reports errors; Head and DownloadFile use Send
 * directly and give the response to a callback. Send adds the headers and the client's settings,
 * lets Setup change the result, waits for the answer and tells PostRequest before it returns. The
 * requests of one client share its cookies.
 */
#include "client/servers/net/http/kw_web_client.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/util/text/uri_utils.h"
#include "client/servers/net/http/http_utils.h"
#include "engine/culture/unicode.h"
#include "engine/web/web.h"
#include "engine/web/web_cookies.h"

namespace KestrowLib {
namespace {

constexpr int NoAnswer = 400, NoFile = 410;

/// What the transfer itself has to say.
constexpr std::string_view RestrictedHeaders = " connection content-length expect host transfer-encoding ";

void AddHeaders(engine::WebRequest& request, const engine::Table& headers) {
    for (const auto& [name, value] : headers) {
        // The spaces around the name make the search match whole words: " host " is in the list, "
        // hos " is not.
        if (RestrictedHeaders.find(" " + engine::FoldCase(name) + " ") != std::string_view::npos) {
            KWLog::E(CommonLogCategories::HTTP)("Using restricted header: {0}", name);
            continue;
        }
        const auto* const text = value.If<std::string>();
        // A value that is no text doesn't drop the header; it goes out with an empty value.
        request.headers.push_back({.name = name, .value = text ? *text : "", .isPrivate = true});
    }
}

engine::WebAnswer WaitFor(engine::WebRequest request) {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds LongestWait{100};
    // This instance lives for one call, and the loop below moves it on, in place of the frames of
    // a game.
    engine::Web web(engine::Web::Pace::ByHand);
    const auto answer = web.Send(std::move(request));
    for (auto last = Clock::now(); !answer.IsDone();) {
        // The limit brings the loop round to Step even while nothing arrives, so that it keeps
        // hearing how much time has passed.
        web.WaitForActivity(LongestWait);
        const auto now = Clock::now();
        // The exchange yields the previous reading and stores the new one, so no time is lost
        // between steps: readings at 0, 40 and 90 ms give steps of 0.04 and 0.05 seconds.
        web.Step(std::chrono::duration<double>(now - std::exchange(last, now)).count());
    }
    return answer.Result();
}

}  // namespace

// Null pointers are replaced by new objects, so both members are set from the start; JobQueue()
// relies on that when it dereferences its pointer.
KWWebClient::KWWebClient(std::shared_ptr<engine::WebCookies> cookies, bool autoRedirect, float timeout,
                         std::shared_ptr<AsyncJobQueue> jobQueue)
    : cookies_(cookies ? std::move(cookies) : std::make_shared<engine::WebCookies>()),
      autoRedirect_(autoRedirect),
      timeout_(timeout),
      jobQueue_(jobQueue ? std::move(jobQueue) : std::make_shared<AsyncJobQueue>()) {}

WebResponse KWWebClient::Send(engine::WebRequest request, const engine::Table& headers) {
    AddHeaders(request, headers);
    request.timeout = timeout_;
    request.cookies = cookies_;
    request.followsRedirects = autoRedirect_;
    // Runs after the client's own settings, so that it can override them, and before the file path
    // is looked at, so that a path it sets counts too.
    if (Setup) Setup(request);
    // Has to be read here, because the request is moved away in the next step.
    const bool isFile = !request.file.path.empty();
    engine::WebAnswer answer = WaitFor(std::move(request));
    // The replacement comes before the response is built, so PostRequest and the caller see the
    // same status.
    if (answer.status == 0) answer.status = isFile ? NoFile : NoAnswer;
    const WebResponse response(std::move(answer));
    if (PostRequest)
        Kestrow::SDK::Extensions::SafeInvoke(engine::Delegate<void()>::Free([&] { PostRequest(response); }));
    return response;
}

WebResponse KWWebClient::SendAndLog(const char* kind, engine::WebRequest request, const engine::Table& headers) {
    // Copied because the request is moved into Send, and the error message needs the address
    // afterwards.
    const std::string url = request.url;
    WebResponse response = Send(std::move(request), headers);
    if (response.HasError())
        KWLog::E(CommonLogCategories::HTTP)(
            "Failed to execute {0} request error:{1}, url:{2}", kind, response.Error(),
            KWLog::IsEnabled(CommonLogCategories::HTTPVerbose) ? HttpUtils::HidePrivateQuery(url) : "<hidden>");
    return response;
}

WebResponse KWWebClient::GetSync(const std::string& url, const engine::Table& headers) {
    return SendAndLog("GET", {.url = url}, headers);
}

WebResponse KWWebClient::PostSync(const std::string& url, const std::string& data, const engine::Table& headers) {
    return SendAndLog("POST", {.url = url, .method = engine::WebMethod::Post, .body = data}, headers);
}

WebResponse KWWebClient::SendFormSync(const std::string& url, const engine::Table& fields,
                                      const engine::Table& headers) {
    using Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString;
    std::string body;
    for (const auto& [name, value] : fields) {
        const auto* const text = value.If<std::string>();
        // The separator is left out before the first pair: a text "1" under a, then a number under
        // b, give "a=1&b=".
        body += (body.empty() ? "" : "&") + EscapeDataString(name) + "=" + (text ? EscapeDataString(*text) : "");
    }
    return SendAndLog("FORM", {.url = url, .method = engine::WebMethod::Post, .body = body}, headers);
}

void KWWebClient::Head(const std::string& url, const Completion& onCompleted) {
    onCompleted(Send({.url = url, .method = engine::WebMethod::Head}));
}

void KWWebClient::DownloadFile(const std::string& url, const engine::WebFile& file, const Completion& onCompleted,
                               Progress onProgress) {
    engine::WebRequest request{.url = url, .file = file};
    if (onProgress) request.onProgress = engine::Delegate<void(float)>::Free(std::move(onProgress));
    const WebResponse response = Send(std::move(request));
    // The callback is optional here, and calling an empty std::function would throw.
    if (onCompleted) onCompleted(response);
}

}  // namespace KestrowLib
