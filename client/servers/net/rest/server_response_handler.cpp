#include "client/servers/net/rest/server_response_handler.h"

#include "engine/data/json.h"

namespace KestrowLib {

engine::Value ServerResponseHandler::Deserialize(const IRESTClientResponse& response) const {
    if (const auto& table = response.GetResultHash()) return *table;
    if (const auto& list = response.GetResultArray()) return *list;
    engine::JsonError error;
    if (auto json = engine::ParseJson(response.GetResultString(), engine::JsonNumbers::Exact, &error)) return *json;
    ThrowUnreadable(response, error.message);
}

void IServerResponseHandler::ThrowUnreadable(const IRESTClientResponse& response, const std::string& reason) {
    throw Kestrow::SDK::Http::Exceptions::RestResponseUnreadableException(
        response, "The server's answer can't be read: " + reason);
}

}  // namespace KestrowLib
