#include "client/features/progress/ranking/ranking_api_requests.h"

#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib::RankingApiRequests {
namespace {

std::string PathOf(const char* call) {
    return RESTClient::MakePath("/game/{0}/", {std::to_string(ProjectSettings::GetGameId())}) + call;
}

}  // namespace

engine::Task<TrophiesLeaguePagination> GetLeagues(int page, int max) {
    engine::Table query;
    if (page != 0 || max != 50) query = {{"page", std::to_string(page)}, {"max", std::to_string(max)}};
    return Backend::Get<TrophiesLeaguePagination>(PathOf("leagues"), query);
}

engine::Task<std::vector<UserRank>> GetRanking(int league, bool previousWeek, int max, bool byCountry) {
    engine::Table query;
    if (league != -1 || previousWeek) {
        query.Set("previousWeek", previousWeek ? "true" : "false");
        query.Set("league", std::to_string(league));
    }
    if (max != -1) query.Set("max", std::to_string(max));
    if (byCountry) query.Set("byCountry", "True");
    const std::string path = PathOf("ranking");
    const engine::Table answer = co_await Backend::Get<engine::Table>(path, query);
    const ServerObject ranking(answer);
    std::vector<UserRank> lines;
    ranking.Read("values", lines);
    co_return lines;
}

}  // namespace KestrowLib::RankingApiRequests
