#include "sandbox/campaigns/promotions.h"

#include "engine/data/json.h"
#include "engine/files/files.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

Promotions::Promotions(BackendServices& services, GameServer& game, PlayerRecords& players, std::string file)
    : game_(game), players_(players), file_(std::move(file)) {
    services.AddForPlayer("POST", R"(/web/game/\d+/promo/([^/]+))", [this](PlayerRecord& player, const auto& request) {
        return BackendReply{.body = Open(player, request.matches[1])};
    });
    services.AddForPlayer("GET", R"(/web/game/\d+/promos)", [this](PlayerRecord&, const auto& request) {
        ValueList promotions;
        const auto [begin, end] = request.params.equal_range("promos");
        for (auto uid = begin; uid != end; ++uid)
            if (const Object promotion = Find(uid->second); !promotion.IsEmpty())
                promotions.push_back(Object{{"uid", uid->second}, {"benefits", promotion["benefits"]}});
        return BackendReply{.body = promotions};
    });
}

Object Promotions::Find(const std::string& uid) const {
    const Object all = engine::ParseJsonTable(engine::ReadWholeFile(file_).value_or("")).value_or(Object());
    const auto* found = all[uid].If<Object>();
    return found ? *found : Object();
}

std::int64_t Promotions::Today() const { return game_.Options().UnixTime() / 86'400'000; }

std::int64_t Promotions::CoinsFor(const PlayerRecord& player, const std::string& uid) const {
    const Object promotion = Find(uid);
    const auto* const opened = player.more["promotions"].If<Object>();
    const Value* const day = opened ? opened->Find(uid) : nullptr;
    const bool isOver = day && (promotion["onceADay"] != Value(true) || day->ToInt64() == Today());
    return isOver ? 0 : promotion.IsEmpty() ? UsualCoins : promotion["coins"].ToInt64();
}

Object Promotions::Open(PlayerRecord& player, const std::string& uid) {
    const std::int64_t coins = CoinsFor(player, uid);
    if (coins == 0) return {{"status", "KO_ALREADY_GRANTED"}};
    Value& opened = player.more["promotions"];
    if (!opened.IsTable()) opened = Object();
    opened.If<Object>()->Set(uid, Today());
    players_.AccountOf(player).coins += coins;
    players_.Save();
    return {{"status", "OK"}, {"fastPromo", Object{{"uid", uid}, {"benefits", Find(uid)["benefits"]}}}};
}

}  // namespace sandbox
