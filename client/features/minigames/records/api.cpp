#include "client/features/minigames/records/api.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/servers/net/rest/backend.h"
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

/// The answer, or a line in the log and what went wrong.
template <class T>
Task<T> Logged(Task<T> call) {
    try {
        co_return co_await call;
    } catch (const engine::OperationCanceledException&) {
        throw;  // the program ends
    } catch (const engine::InvalidCastException& error) {
        KWLog::F(CommonLogCategories::Minigames)("Error parsing HTTP response:\n{0}", error.what());
        throw;
    } catch (const std::exception& error) {
        KWLog::E(CommonLogCategories::Minigames)("{0}", error.what());
        throw;
    }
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
    return Logged(Backend::Get<ListMinigamesResponseWrapper>(PathOf("list")));
}

Task<std::vector<Model::Minigame::MinigameModel>> GetMinigamesList() {
    const Table answer = co_await Logged(Backend::Get<Table>(PathOf("list")));
    KWLog::L(CommonLogCategories::HTTP)("Received minigames data: {0}",
                                        [&] { return engine::WriteJson(answer).value_or(""); });
    if (answer.IsEmpty()) KWLog::W(CommonLogCategories::HTTP)("Minigames came empty");
    co_return Model::Minigame::MinigameModel::CreateFromArray(ServerObject(answer).GetCollection("minigames"));
}

Task<ConfigMinigameResponseWrapper> GetMinigameConfig(std::string minigameUid, std::int64_t bet) {
    Table query;
    if (bet >= 0) query.Set("bet", std::to_string(bet));
    return Logged(Backend::Get<ConfigMinigameResponseWrapper>(PathOf("{0}/config", {minigameUid}), query));
}

Task<ConfigMinigameResponseWrapper> GetMinigameConfigWithTicket(std::string ticketId) {
    return Logged(Backend::Get<ConfigMinigameResponseWrapper>(PathOf("ticket/{0}", {ticketId})));
}

Task<PlayMinigameResponseWrapper> PlayMinigame(std::string minigameUid, std::int64_t bet, PlayDetails details) {
    Table query{{"bet", std::to_string(bet)}};
    for (const auto& [name, value] : QueryOf(details)) query.Set(name, value);
    return Logged(Backend::Post<PlayMinigameResponseWrapper>(PathOf("{0}/play", {minigameUid}), query));
}

Task<PlayMinigameResponseWrapper> PlayUsingTicket(std::string ticketId, PlayDetails details) {
    return Logged(Backend::Post<PlayMinigameResponseWrapper>(PathOf("ticket/{0}", {ticketId}), QueryOf(details)));
}

Task<ExtrabonusResponseWrapper> GetExtrabonus(std::string minigameUid) {
    Table query;
    if (!minigameUid.empty()) query.Set("uid", minigameUid);
    return Logged(Backend::Get<ExtrabonusResponseWrapper>(PathOf("extrabonus"), query));
}

}  // namespace KestrowLib::REST::Minigames::Api
