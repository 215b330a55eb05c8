#include "client/servers/net/rest/server_response_handler.h"

#include "engine/data/json.h"

namespace KestrowLib {

engine::Value ServerResponseHandler::Deserialize(const IRESTClientResponse& response) const {
    if (const auto& table = response.GetResultHash()) return *table;
    if (const auto& list = response.GetResultArray()) return *list;
    engine::JsonError error;
    if (auto json = engine::ParseJson(response.GetResultString(), engine::JsonNumbers::Exact, &error)) return *json;
    throw Kestrow::SDK::Http::Exceptions::RestResponseException(response,
                                                                "The server's answer can't be read: " + error.message);
}

}  // namespace KestrowLib
