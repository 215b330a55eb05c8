#include "sandbox/community/past_matches.h"

#include <algorithm>

#include "sandbox/backend/backend_services.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::Value;
using engine::ValueList;
using Record = engine::Table;

constexpr const char* kMatchesFolder = "matches";
constexpr std::size_t kMostMatches = 50;
constexpr std::int64_t kUsualPage = 20;

Record Describe(const MatchReport& match, std::int64_t time) {
    ValueList players;
    for (const MatchReport::Player& each : match.players)
        players.push_back(Record{{"user", Record{{"id", each.account}, {"nickname", each.nickname}}},
                                 {"coins", match.table.bet},
                                 {"wonCoins", each.won}});
    return {{"id", time},
            {"gameStatus", "FINISHED"},
            {"coins", match.table.bet},
            {"endDate", time},
            {"videoGame", Record{{"id", 1}}},
            {"userGameCoins", players},
            {"gameConfig", Record{{"pairs", match.table.pairs}, {"fast", match.table.isFast}, {"ro", 1}}}};
}

/// The newest first.
ValueList MatchesOf(PlayerRecord& player) {
    const auto* const known = player.more[kMatchesFolder].If<ValueList>();
    return known ? *known : ValueList();
}

}  // namespace

void AddPastMatches(BackendServices& services, GameServer& game, PlayerRecords& players) {
    game.Options().matchReported = [&game, &players](const MatchReport& match) {
        const Value record = Describe(match, game.Options().UnixTime());
        for (const MatchReport::Player& each : match.players) {
            PlayerRecord* const player = each.isPerson ? players.FindByAccount(each.account) : nullptr;
            if (!player) continue;
            ValueList matches = MatchesOf(*player);
            matches.insert(matches.begin(), record);
            if (matches.size() > kMostMatches) matches.resize(kMostMatches);
            player->more[kMatchesFolder] = matches;
        }
        players.Save();
    };
    services.AddForPlayer("GET", "/web/user/game", [](PlayerRecord& player, const httplib::Request& request) {
        const auto number = [&request](const char* name, std::int64_t otherwise) {
            return request.has_param(name) ? std::atoll(request.get_param_value(name).c_str()) : otherwise;
        };
        const ValueList all = MatchesOf(player);
        const auto count = std::int64_t(all.size());
        const std::int64_t size = std::clamp<std::int64_t>(number("max", kUsualPage), 0, kUsualPage);
        const std::int64_t start = std::clamp<std::int64_t>(number("page", 0) * size, 0, count);
        const ValueList page(all.begin() + start, all.begin() + std::min(count, start + size));
        return BackendReply{.body = Record{{"values", page}}};
    });
}

}  // namespace sandbox
