#include "sandbox/adverts/adverts.h"

#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {
namespace {

constexpr std::int64_t WheelTicket = 63;  ///< its number among the goods
constexpr std::int64_t TicketsADay = 5;   ///< that a video was seen is only the client's word
constexpr std::int64_t Day = 86'400'000;

/// Each once.
BackendReply DoubleAll(PlayerRecord& player, Payouts& payouts, const httplib::Request& call) {
    engine::ValueList prizes;
    const auto [begin, end] = call.params.equal_range("idBenefits");
    for (auto id = begin; id != end; ++id)
        for (const engine::Value& prize : payouts.Double(player, id->second, BackendServices::LanguageOf(call)))
            prizes.push_back(prize);
    if (prizes.empty()) return {.status = 404};
    return {.body = engine::Table{{"prizes", prizes}}};
}

}  // namespace

void AddAdverts(BackendServices& services, GameServer& game, Payouts& payouts) {
    services.AddForPlayer("GET", "/web/game/\\d+/video/double", [&](PlayerRecord& player, const auto& call) {
        if (call.get_param_value("idBenefits") != std::to_string(WheelTicket)) return DoubleAll(player, payouts, call);
        const std::int64_t today = game.Options().UnixTime() / Day;
        const engine::Table kept = TableOf(player.more["adverts"]);
        const std::int64_t given = NumberIn(kept, "day") == today ? NumberIn(kept, "tickets") : 0;
        if (given >= TicketsADay) return BackendReply{.status = 409};
        player.more.Set("adverts", engine::Table{{"day", today}, {"tickets", given + 1}});
        const engine::Table prize{{"lobby.item", WheelTicket}};
        payouts.Pay(player, prize);
        return BackendReply{.body =
                                engine::Table{{"prizes", payouts.Describe(prize, BackendServices::LanguageOf(call))}}};
    });
}

}  // namespace sandbox
