#include "client/servers/net/rest/rest_client_response.h"

#include "client/base/core/extensions/misc_ext.h"

namespace KestrowLib {
namespace {

using namespace Extensions::MiscExt;

ResultCode CreateResult(const WebResponse& response) {
    if (!response.HasError() && !response.IsWebPage()) return {};
    const std::string error = response.HasError() ? response.Error() : "The server answered with a web page";
    const engine::Table body = response.GetResultHash().value_or(engine::Table());
    ResultCode result{.Code = GetLong(body, "errorCode", ResultCode::Unknown),
                      .Type = GetString(body, "errorType", "UNKNOWN"),
                      .Message = GetString(body, "message", error)};
    if (result.Code == ResultCode::Success) result.Code = ResultCode::Unknown;  // the status says otherwise
    if (result.Message.empty()) result.Message = error;
    return result;
}

}  // namespace

std::string ResultCode::ToString() const { return Fmt("<[{0}]{1}: {2}>", Code, Type, Message); }

RESTClientResponse::RESTClientResponse(std::shared_ptr<const RESTClientRequest> request, WebResponse response)
    : request_(std::move(request)), response_(std::move(response)), result_(CreateResult(response_)) {}

std::string RESTClientResponse::GetResultJsonString() const {
    const std::string& text = GetResultString();
    return text.size() < 2 ? "" : text.substr(1, text.size() - 2);
}

}  // namespace KestrowLib
