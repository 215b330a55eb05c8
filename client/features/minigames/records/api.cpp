#include "client/features/minigames/records/api.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/logged_call.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"
#include "engine/data/json.h"

namespace KestrowLib::REST::Minigames::Api {
namespace {

using engine::Table;
using engine::Task;

/// Of this game; the rest has places for more.
std::string PathOf(const char* rest, std::initializer_list<std::string_view> more = {}) {
    return RESTClient::MakePath("/game/minigame/{0}/{1}/",
                                {ProjectSettings::GetGameName(), ProjectSettings::GetEnvironmentLabel()}) +
           RESTClient::MakePath(rest, more);
}

void LogFailure(const std::exception& error) {
    if (dynamic_cast<const Kestrow::SDK::Http::Exceptions::RestResponseUnreadableException*>(&error))
        KWLog::F(CommonLogCategories::Minigames)("Error parsing HTTP response:\n{0}", error.what());
    else
        KWLog::E(CommonLogCategories::Minigames)("{0}", error.what());
}

Table QueryOf(const PlayDetails& details) {
    Table query;
    if (details.choice >= 0) query.Set("choice", std::to_string(details.choice));
    if (!details.roomName.empty()) query.Set("roomName", details.roomName);
    if (!details.extraInfo.empty() && details.extraInfo != "{}") query.Set("extraInfo", details.extraInfo);
    return query;
}

}  // namespace

Task<ListMinigamesResponseWrapper> ListAvailableMinigames() {
    return Backend::Logged(Backend::Get<ListMinigamesResponseWrapper>(PathOf("list")), LogFailure);
}

Task<std::vector<Model::Minigame::MinigameModel>> GetMinigamesList() {
    const Task<Table> call = Backend::Logged(Backend::Get<Table>(PathOf("list")), LogFailure);
    const Table answer = co_await call;
    KWLog::L(CommonLogCategories::HTTP)("Received minigames data: {0}",
                                        [&] { return engine::WriteJson(answer).value_or(""); });
    if (answer.IsEmpty()) KWLog::W(CommonLogCategories::HTTP)("Minigames came empty");
    co_return Model::Minigame::MinigameModel::CreateFromArray(ServerObject(answer).GetCollection("minigames"));
}

Task<ConfigMinigameResponseWrapper> GetMinigameConfig(std::string minigameUid, std::int64_t bet) {
    Table query;
    if (bet >= 0) query.Set("bet", std::to_string(bet));
    return Backend::Logged(Backend::Get<ConfigMinigameResponseWrapper>(PathOf("{0}/config", {minigameUid}), query),
                           LogFailure);
}

Task<ConfigMinigameResponseWrapper> GetMinigameConfigWithTicket(std::string ticketId) {
    return Backend::Logged(Backend::Get<ConfigMinigameResponseWrapper>(PathOf("ticket/{0}", {ticketId})), LogFailure);
}

Task<PlayMinigameResponseWrapper> PlayMinigame(std::string minigameUid, std::int64_t bet, PlayDetails details) {
    Table query{{"bet", std::to_string(bet)}};
    for (const auto& [name, value] : QueryOf(details)) query.Set(name, value);
    return Backend::Logged(Backend::Post<PlayMinigameResponseWrapper>(PathOf("{0}/play", {minigameUid}), query),
                           LogFailure);
}

Task<PlayMinigameResponseWrapper> PlayUsingTicket(std::string ticketId, PlayDetails details) {
    return Backend::Logged(
        Backend::Post<PlayMinigameResponseWrapper>(PathOf("ticket/{0}", {ticketId}), QueryOf(details)), LogFailure);
}

Task<ExtrabonusResponseWrapper> GetExtrabonus(std::string minigameUid) {
    Table query;
    if (!minigameUid.empty()) query.Set("uid", minigameUid);
    return Backend::Logged(Backend::Get<ExtrabonusResponseWrapper>(PathOf("extrabonus"), query), LogFailure);
}

}  // namespace KestrowLib::REST::Minigames::Api
