/*
 * Hands its requests to a KWWebClient made for the single call, so neither cookies nor settings
 * carry over from one request to the next.
 */
#include "client/servers/net/http/web_client_request_impl.h"

#include "client/servers/net/http/kw_web_client.h"

namespace KestrowLib {
namespace {

// The null makes the client keep cookies of its own; redirects are followed.
KWWebClient ClientWith(int timeout) { return KWWebClient(nullptr, true, float(timeout)); }

}  // namespace

void WebClientRequestImpl::Get(Completion onCompleted, int timeout) {
    onCompleted(ClientWith(timeout).GetSync(Url, Headers));
}

void WebClientRequestImpl::Post(Completion onCompleted, const std::string& data, int timeout) {
    onCompleted(ClientWith(timeout).PostSync(Url, data, Headers));
}

void WebClientRequestImpl::Form(Completion onCompleted, const engine::Table& fields, int timeout) {
    onCompleted(ClientWith(timeout).SendFormSync(Url, fields, Headers));
}

void WebClientRequestImpl::Head(Completion onCompleted) {
    if (const auto file = FindFile()) return onCompleted(*file);
    KWWebClient().Head(Url, onCompleted);
}

void WebClientRequestImpl::Download(const engine::WebFile& file, Completion onCompleted, Progress onProgress) {
    KWWebClient().DownloadFile(Url, file, onCompleted, std::move(onProgress));
}

}  // namespace KestrowLib
