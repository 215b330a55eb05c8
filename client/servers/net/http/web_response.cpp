#include "client/servers/net/http/web_response.h"

#include "client/servers/net/http/http_codes.h"
#include "engine/culture/culture.h"
#include "engine/culture/unicode.h"
#include "engine/data/json.h"
#include "engine/tasks/background.h"
#include "engine/web/web_request.h"

namespace KestrowLib {
namespace {

/// Of two names that differ only in their case the later one counts.
template <class Headers>
engine::Table WithSmallNames(const Headers& headers) {
    engine::Table small;
    for (const auto& [name, value] : headers) small.Set(engine::Culture::Invariant().ToLower(name), value);
    return small;
}

/// Servers of newer protocols don't send the line that comes first in older ones.
engine::Table WithStatusLine(engine::Table headers, int status) {
    if (!headers.IsEmpty() && !headers.Find("status"))
        headers.Set("status", "HTTP/1.1 " + std::to_string(status) + " " + HTTPCodes::GetStatusCodeName(status));
    return headers;
}

/// Servers of newer protocols write it in small letters, and then it says where the answer is to be found.
std::string UrlOf(const engine::WebAnswer& answer) {
    for (const auto& [name, value] : answer.headers)
        if (name == "location") return value;
    return answer.url;
}

}  // namespace

WebResponse::WebResponse(engine::WebAnswer answer)
    : WebResponse(Content{.status = answer.status,
                          .error = answer.error,
                          .data = std::move(answer.body),
                          .headers = WithStatusLine(WithSmallNames(answer.headers), answer.status),
                          .requestUrl = answer.url,
                          .responseUrl = answer.IsSuccess() ? UrlOf(answer) : ""}) {}

WebResponse WebResponse::CreateSuccess(std::int64_t status, std::string data, const engine::Table& headers,
                                       std::string requestUrl, std::string responseUrl) {
    return CreateError(status, {}, std::move(data), headers, std::move(requestUrl), std::move(responseUrl));
}

WebResponse WebResponse::CreateError(std::int64_t status, std::string error, std::string data,
                                     const engine::Table& headers, std::string requestUrl, std::string responseUrl) {
    return WebResponse(Content{.status = status,
                               .error = std::move(error),
                               .data = std::move(data),
                               .headers = WithSmallNames(headers),
                               .requestUrl = std::move(requestUrl),
                               .responseUrl = std::move(responseUrl)});
}

bool WebResponse::IsWebPage() const { return engine::Trim(Data()).starts_with('<'); }
std::string WebResponse::DisplayError() const { return "Error: " + (HasError() ? Error() : "Successful"); }

const std::optional<engine::Table>& WebResponse::GetResultHash() const { return Parsed().hash; }
const std::optional<engine::ValueList>& WebResponse::GetResultArray() const { return Parsed().array; }

void WebResponse::Content::Take(const std::optional<engine::Value>& json) {
    isParsed = true;
    if (!json) return;
    if (const auto* table = json->If<engine::Table>()) hash = *table;
    if (const auto* list = json->If<engine::ValueList>()) array = *list;
}

const WebResponse::Content& WebResponse::Parsed() const {
    // Integers stay exact: ids have up to 64 bits.
    if (!content_->isParsed) content_->Take(engine::ParseJson(content_->data));
    return *content_;
}

engine::Task<> WebResponse::ParseInBackground(std::shared_ptr<Content> content) {
    const auto parse = [content] { return engine::ParseJson(content->data); };
    content->Take(co_await engine::InBackground(parse));
}

std::string WebResponse::ToString() const { return "Data: " + Data() + ", Error: " + Error(); }

}  // namespace KestrowLib
