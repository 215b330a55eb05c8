#include "sandbox/lobby/table_offers.h"

#include <algorithm>
#include <cstdlib>

#include "sandbox/backend/backend_services.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

struct OfferedMode {
    const char* name;
    int seats;
    bool pairs;
};
/// In the order in which clients show them.
constexpr OfferedMode Offered[] = {{"TWO", 2, false}, {"FOUR", 4, false}, {"PAIRS", 4, true}};

bool IsOf(const OfferedMode& mode, const Table& table) {
    return table.seats == mode.seats && table.pairs == mode.pairs;
}

Value OfferOf(const OfferedMode& mode, const std::string& token, const Table& table, const Account& account) {
    Object stickers;
    for (std::size_t i = 0; i < table.stickers.size(); ++i)
        if (!table.stickers[i].empty()) stickers.Set("labelSlot" + std::to_string(i + 1), table.stickers[i]);
    return Object{{"uniqueId", token},
                  {"token", token},
                  {"mode", mode.name},
                  {"price", table.bet},
                  {"locked", account.Level() < table.level},
                  {"level", table.level},
                  {"graphicResourcesUrl", table.picture},
                  {"commonGraphicResources", stickers}};
}

}  // namespace

void AddTableOffers(BackendServices& services, GameServer& game, PlayerRecords& players) {
    const auto& tables = game.Options().tables;
    services.AddForPlayer("GET", "/mc-tandrelrudivirod/game/modes", [&tables](auto&, const auto&) {
        ValueList modes;
        for (const OfferedMode& mode : Offered)
            if (std::any_of(tables.begin(), tables.end(), [&](const auto& entry) { return IsOf(mode, entry.second); }))
                modes.push_back(Object{{"name", mode.name}, {"playerAmount", mode.seats}, {"pairs", mode.pairs}});
        return BackendReply{.body = Object{{"modes", modes}}};
    });
    const auto offerRooms = [&tables, &players](PlayerRecord& player, const httplib::Request& request) {
        const bool isRookie = request.get_param_value("rookie") == "true";
        std::vector<std::pair<std::string, Table>> byStake(tables.begin(), tables.end());
        std::stable_sort(byStake.begin(), byStake.end(),
                         [](const auto& a, const auto& b) { return a.second.bet < b.second.bet; });
        ValueList rooms;
        for (const auto& [token, table] : byStake)
            for (const OfferedMode& mode : Offered)
                if (IsOf(mode, table) && (isRookie || !table.isTutorial))
                    rooms.push_back(OfferOf(mode, token, table, players.AccountOf(player)));
        return BackendReply{.body = Object{{"rooms", rooms}}};
    };
    services.AddForPlayer("GET", "/mc-tandrelrudivirod/rooms/validate-user-access", offerRooms);
    services.AddForPlayer("GET", "/api/user/match/[^/]+/[^/]+/link", [&](PlayerRecord& player, const auto& request) {
        const auto number = [&](const char* key) { return std::atoll(request.get_param_value(key).c_str()); };
        const std::int64_t coins = number("coins"), seats = number("players");
        if (coins < 1 || seats < 2 || seats > 4) return BackendReply{.status = 400};
        const std::string code = game.CodeFor(players.AccountOf(player));
        return BackendReply{
            .body = Object{{"url", "http://" + request.get_header_value("Host") + "/join?kwMatch=" + code}}};
    });
}

}  // namespace sandbox
