/*
 * Sends HTTP requests and blocks the calling thread until each one is answered. The public
 * operations only describe the request and pass it to Transfer, which adds the client's settings
 * and headers, lets Setup change the result, and waits. The answer then becomes a KWWebResponse
 * that PostRequest sees before any completion runs. Failures come back as a status and an error
 * text in that response.
 */
#include "client/net/http/kw_web_client.h"

#include <set>

#include "client/core/diagnostics/kw_log.h"
#include "client/core/extensions/callback_extensions.h"
#include "client/net/http/web_response.h"
#include "client/util/text/uri_utils.h"
#include "engine/culture/culture.h"
#include "engine/web/web.h"
#include "engine/web/web_cookies.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Extensions::SafeInvoke;
using Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString;

/// The transfer makes these itself.
bool IsRestricted(const std::string& header) {
    // Entries must be in small letters, because the header is folded to them before the lookup.
    static const std::set<std::string> Names{
        "connection",        "content-length", "date",    "expect",     "host",
        "if-modified-since", "range",          "referer", "user-agent", "proxy-connection",
        "transfer-encoding"};
    // The invariant culture keeps the folding independent of the user's language. Turkish rules,
    // for one, would turn the "I" of "If-Modified-Since" into a dotless letter and miss the entry.
    return Names.contains(engine::Culture::Invariant().ToLower(header));
}

// Drives a transfer by hand, since there is no frame loop to advance it. Each round waits up to
// 100 ms for activity, then steps by the time that really passed: with last at 2.00 s and now at
// 2.08 s, Step gets 0.08, and last moves on to 2.08.
engine::WebAnswer Wait(engine::WebRequest request) {
    using Clock = std::chrono::steady_clock;
    engine::Web web(engine::Web::Pace::ByHand);
    const auto answer = web.Send(std::move(request));
    for (auto last = Clock::now(); !answer.IsDone();) {
        web.WaitForActivity(std::chrono::milliseconds(100));
        const auto now = Clock::now();
        web.Step(std::chrono::duration<double>(now - std::exchange(last, now)).count());
    }
    return answer.Result();
}

}  // namespace

// A null argument is replaced by a new container, so the transfers have one to share from the
// start.
KWWebClient::KWWebClient(std::shared_ptr<engine::WebCookies> cookies, bool autoRedirect, double timeout)
    : Timeout(timeout),
      AutoRedirect(autoRedirect),
      CookieContainer(cookies ? std::move(cookies) : std::make_shared<engine::WebCookies>()) {}

KWWebResponse KWWebClient::GetSync(const std::string& url, const engine::Table& headers) {
    return Transfer({.url = url}, "GET", headers);
}

KWWebResponse KWWebClient::PostSync(const std::string& url, const std::string& data, const engine::Table& headers) {
    return Transfer({.url = url, .method = engine::WebMethod::Post, .body = data}, "POST", headers);
}

KWWebResponse KWWebClient::SendFormSync(const std::string& url, const engine::Table& fields,
                                        const engine::Table& headers) {
    std::string body;
    // A value that isn't a string is sent empty: "a" with the string "1", followed by "n" with the
    // number 5, gives "a=1&n=". Escaping names and values keeps an "&" or "=" inside them from
    // splitting the pairs.
    for (const auto& [name, value] : fields) {
        const auto* text = value.If<std::string>();
        body += (body.empty() ? "" : "&") + EscapeDataString(name) + "=" + (text ? EscapeDataString(*text) : "");
    }
    return Transfer({.url = url, .method = engine::WebMethod::Post, .body = body}, "FORM", headers);
}

void KWWebClient::Head(const std::string& url, const Completion& onCompleted) {
    // The completion must be set here, as calling an empty std::function throws. DownloadFile
    // accepts an empty one.
    onCompleted(Transfer({.url = url, .method = engine::WebMethod::Head}, "HEAD", {}));
}

void KWWebClient::DownloadFile(const std::string& url, const std::string& file, const Completion& onCompleted,
                               std::function<void(float)> onProgress) {
    engine::WebRequest request{.url = url, .file = file};
    if (onProgress) request.onProgress = engine::Delegate<void(float)>::Free(std::move(onProgress));
    const KWWebResponse response = Transfer(std::move(request), "DOWNLOAD", {});
    if (onCompleted) onCompleted(response);
}

KWWebResponse KWWebClient::Transfer(engine::WebRequest request, const char* kind, const engine::Table& headers) {
    request.timeout = Timeout;
    request.cookies = CookieContainer;
    request.followsRedirects = AutoRedirect;
    for (const auto& [name, value] : headers) {
        const auto* text = value.If<std::string>();
        // A restricted header is logged and left out, and the request still goes ahead without it.
        if (IsRestricted(name))
            KWLog::E(CommonLogCategories::HTTP)("Using restricted header: {0}", name);
        else
            request.headers.push_back({name, text ? *text : ""});
    }
    // Runs after the settings and headers are filled in, so what it changes wins over them.
    if (Setup) Setup(request);

    // Both values are read after Setup, which may have changed them, and before the request is
    // moved away.
    const std::string url = request.url;
    const bool isDownload = !request.file.empty();
    const WebResponse answer(Wait(std::move(request)));
    KWWebResponse response{.StatusCode = answer.ResponseCode(),
                           .Error = answer.Error(),
                           .Data = answer.Data(),
                           .RequestUrl = url,
                           .ResponseUrl = answer.ResponseUrl(),
                           .Headers = answer.Headers()};
    // Any status without an error becomes 200, because IsError takes every other status for a
    // failure; a 204 would otherwise count as one.
    if (!answer.HasError()) {
        response.StatusCode = 200;
    } else {
        // A failure without a status gets 410 for a download and 400 for the rest. One that has a
        // status, such as 404, keeps it.
        if (response.StatusCode == 0) response.StatusCode = isDownload ? 410 : 400;
        KWLog::E(CommonLogCategories::HTTP)("Failed to execute {0} request error:{1}, url:{2}", kind, response.Error,
                                            KWLog::IsEnabled(CommonLogCategories::HTTPVerbose) ? url : "<hidden>");
    }
    if (PostRequest) SafeInvoke(engine::Delegate<void(const KWWebResponse&)>::Free(PostRequest), response);
    return response;
}

}  // namespace KestrowLib
