#include "client/servers/net/http/engine_web_request_impl.h"

#include "client/base/util/text/string_extensions.h"
#include "client/base/util/text/uri_utils.h"
#include "engine/web/web.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase;

/// What says who the player is stays with the host that it was meant for.
bool IsPrivate(const std::string& header) { return EqualsIgnoreCase(header.substr(0, 3), "kw-"); }

}  // namespace

void EngineWebRequestImpl::Get(Completion onCompleted, int timeout) { Send(Prepare(timeout), std::move(onCompleted)); }

void EngineWebRequestImpl::Post(Completion onCompleted, const std::string& data, int timeout) {
    engine::WebRequest request = Prepare(timeout);
    request.method = engine::WebMethod::Post;
    const bool isJson = Headers["Content-Type"] == engine::Value("application/json");
    request.body = isJson ? data : Kestrow::SDK::UriExtensions::UriUtils::EscapeDataString(data);
    Send(std::move(request), std::move(onCompleted));
}

void EngineWebRequestImpl::Form(Completion onCompleted, const engine::Table& fields, int timeout) {
    engine::WebRequest request = Prepare(timeout);
    request.method = engine::WebMethod::Post;
    for (const auto& [name, value] : fields)
        if (const auto* text = value.If<std::string>(); text && !text->empty()) request.form.emplace_back(name, *text);
    Send(std::move(request), std::move(onCompleted));
}

void EngineWebRequestImpl::Head(Completion onCompleted) {
    if (const auto file = FindFile()) return onCompleted(*file);
    Send({.url = Url, .method = engine::WebMethod::Head}, std::move(onCompleted));
}

void EngineWebRequestImpl::Download(const engine::WebFile& file, Completion onCompleted, Progress onProgress) {
    engine::WebRequest request{.url = Url, .longestSilence = 30, .file = file};
    if (onProgress) request.onProgress = engine::Delegate<void(float)>::Free(std::move(onProgress));
    Send(std::move(request), std::move(onCompleted));
}

engine::WebRequest EngineWebRequestImpl::Prepare(int timeout) const {
    engine::WebRequest request{.url = Url, .timeout = double(timeout)};
    for (const auto& [name, value] : Headers)
        request.headers.push_back({name, *value.If<std::string>(), IsPrivate(name)});
    return request;
}

void EngineWebRequestImpl::Send(engine::WebRequest request, Completion onCompleted) {
    const auto answer = engine::Web::Current().Send(std::move(request));
    answer.OnDone([answer, onCompleted = std::move(onCompleted)] {
        // It is cancelled only when the game ends.
        if (answer.Status() != engine::TaskStatus::Succeeded) return;
        const WebResponse response(answer.Result());
        if (response.Data().size() <= WebResponse::LongBody) return onCompleted(response);
        response.ParseInBackground().OnDone([=] { onCompleted(response); });
    });
}

}  // namespace KestrowLib
