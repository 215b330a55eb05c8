/*
 * Carries out web requests through a temporary KWWebClient and converts its response to a
 * WebResponse. The caller is blocked meanwhile, and the completion has run by the time a method
 * returns. As each transfer gets a new client, no cookies pass from one request to the next.
 */
#include "client/net/http/web_client_request_impl.h"

#include "client/net/http/kw_web_client.h"

namespace KestrowLib {
namespace {

// An error keeps only its status, text and data; the headers and both URLs are passed on for a
// success alone.
WebResponse ToWebResponse(const KWWebResponse& response) {
    if (response.IsError()) return WebResponse::CreateError(response.StatusCode, response.Error, response.Data);
    return WebResponse::CreateSuccess(response.StatusCode, response.Data, response.Headers, response.RequestUrl,
                                      response.ResponseUrl);
}

}  // namespace

void WebClientRequestImpl::Get(Completion onCompleted, int timeout) {
    onCompleted(ToWebResponse(KWWebClient(nullptr, true, timeout).GetSync(Url, Headers)));
}

void WebClientRequestImpl::Post(Completion onCompleted, const std::string& data, int timeout) {
    onCompleted(ToWebResponse(KWWebClient(nullptr, true, timeout).PostSync(Url, data, Headers)));
}

void WebClientRequestImpl::Form(Completion onCompleted, const engine::Table& fields, int timeout) {
    onCompleted(ToWebResponse(KWWebClient(nullptr, true, timeout).SendFormSync(Url, fields, Headers)));
}

void WebClientRequestImpl::Head(Completion onCompleted) {
    // When FindFile has an answer it goes straight to the completion, and no request is sent.
    if (const auto file = FindFile()) return onCompleted(*file);
    KWWebClient().Head(Url, [&](const KWWebResponse& response) { onCompleted(ToWebResponse(response)); });
}

void WebClientRequestImpl::Download(const std::string& file, Completion onCompleted, Progress onProgress) {
    // Capturing onCompleted by reference works because the client calls the lambda before
    // DownloadFile returns.
    KWWebClient().DownloadFile(
        Url, file, [&](const KWWebResponse& response) { onCompleted(ToWebResponse(response)); }, std::move(onProgress));
}

}  // namespace KestrowLib
