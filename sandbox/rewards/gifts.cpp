#include "sandbox/rewards/gifts.h"

#include <algorithm>
#include <limits>

#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

constexpr const char* ItemKey = "lobby.item";

std::int64_t IdOf(const Value& gift) {
    const auto* const entries = gift.If<Object>();
    return entries ? (*entries)["id"].ToInt64() : 0;
}

}  // namespace

Gifts::Gifts(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts)
    : game_(game), players_(players), payouts_(payouts) {
    services.AddForPlayer("GET", "/web/game/gift/[^/]+/[^/]+/list/", [this](PlayerRecord& player, const auto& call) {
        return BackendReply{.body = List(player, BackendServices::LanguageOf(call))};
    });
    services.AddForPlayer(
        "POST", "/web/game/gift/[^/]+/[^/]+/collect/", [this](PlayerRecord& player, const auto& call) {
            return BackendReply{.status =
                                    Collect(player, std::atoll(call.get_param_value("idGift").c_str())) ? 200 : 404};
        });
    services.AddOrder("gift", [this](const Account& account, const Object& gift) -> std::string {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        if (!player) return "The backend doesn't know this account.";
        constexpr std::int64_t Most = std::numeric_limits<std::int32_t>::max();  // clients read no more
        for (const std::string name : {"value", "aggregation"})
            if (const std::int64_t number = NumberIn(gift, name); gift.Contains(name) && (number < 1 || number > Most))
                return "The " + name + " of a present is a number from 1 to " + std::to_string(Most) + ".";
        Give(*player, gift);
        return {};
    });
    game.Options().waitingGifts = [this](const Account& account) {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        return player ? int(WaitingFor(*player).size()) : 0;
    };
}

ValueList& Gifts::WaitingFor(PlayerRecord& player) { return Kept<ValueList>(player.more, "gifts"); }

void Gifts::Give(PlayerRecord& player, Object gift) {
    const std::int64_t id = players_.more["lastGift"].ToInt64() + 1;
    players_.more.Set("lastGift", id);
    gift.Set("id", id);
    const Object usual{{"type", "INTEGER"}, {"description", "lobby.coins"}, {"value", UsualCoins},
                       {"aggregation", 1},  {"reason", "give.admin"},       {"collected", "PENDING"}};
    for (const auto& [name, value] : usual) gift.Add(name, value);
    WaitingFor(player).push_back(std::move(gift));
    players_.Save();
    game_.TellNumbers(players_.AccountOf(player));
}

ValueList Gifts::List(PlayerRecord& player, const std::string& language) const {
    ValueList gifts = WaitingFor(player);
    for (Value& entry : gifts) {
        Object& gift = *entry.If<Object>();
        if (gift["description"] != Value(ItemKey)) continue;
        const ValueList benefits = payouts_.Describe({{ItemKey, gift["value"]}}, language);
        gift.Set("item", TableOf(benefits.front())["item"]);
    }
    return gifts;
}

void Gifts::Pay(PlayerRecord& player, const Object& gift) {
    const std::int64_t times = std::max<std::int64_t>(1, gift["aggregation"].ToInt64());
    const std::string what = TextIn(gift, "description");
    const std::int64_t value = gift["value"].ToInt64();
    if (what != ItemKey) payouts_.Pay(player, {{what, value * times}});
    for (std::int64_t i = 0; what == ItemKey && i < times; ++i) payouts_.Pay(player, {{what, value}});
}

bool Gifts::Collect(PlayerRecord& player, std::int64_t id) {
    ValueList& gifts = WaitingFor(player);
    const auto found = std::ranges::find(gifts, id, IdOf);
    if (found == gifts.end()) return false;
    const Object gift = *std::as_const(*found).If<Object>();
    gifts.erase(found);
    Pay(player, gift);
    players_.Save();
    return true;
}

}  // namespace sandbox
