#include "sandbox/campaigns/promotions.h"

#include <algorithm>

#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/goods/catalogue.h"
#include "sandbox/goods/goods.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

Promotions::Promotions(BackendServices& services, GameServer& game, PlayerRecords& players, Goods& goods,
                       const std::string& dataFolder)
    : game_(game),
      players_(players),
      goods_(goods),
      file_(dataFolder + "/promotions.json"),
      catalogueFile_(dataFolder + "/goods.json") {
    services.AddForPlayer("POST", R"(/web/game/\d+/promo/([^/]+))", [this](PlayerRecord& player, const auto& request) {
        return BackendReply{.body = Open(player, request.matches[1])};
    });
    services.AddForPlayer("GET", R"(/web/game/\d+/promos)", [this](PlayerRecord&, const auto& request) {
        ValueList promotions;
        const auto [begin, end] = request.params.equal_range("promos");
        for (auto uid = begin; uid != end; ++uid)
            if (const Object promotion = Find(uid->second); !promotion.IsEmpty())
                promotions.push_back(Object{{"uid", uid->second},
                                            {"benefits", BenefitsOf(promotion, BackendServices::LanguageOf(request))}});
        return BackendReply{.body = promotions};
    });
}

Object Promotions::Find(const std::string& uid) const {
    const Object all = ReadJsonTable(file_);
    const auto* found = all[uid].If<Object>();
    return found ? *found : Object();
}

ValueList Promotions::BenefitsOf(const Object& promotion, const std::string& language) const {
    if (!promotion.Contains("item")) return {};
    const GoodsCatalogue catalogue(catalogueFile_, language);
    const Object benefit{{"description", "lobby.item"},
                         {"type", "ITEM"},
                         {"item", catalogue.Describe(catalogue.Find(promotion["item"].ToInt64()))}};
    return {Object{{"benefit", benefit}}};
}

std::int64_t Promotions::Today() const { return game_.Options().UnixTime() / 86'400'000; }

std::int64_t Promotions::CoinsFor(const PlayerRecord& player, const std::string& uid) const {
    const Object promotion = Find(uid);
    const auto* const opened = player.more["promotions"].If<Object>();
    const Value* const day = opened ? opened->Find(uid) : nullptr;
    const bool isOver = day && (promotion["onceADay"] != Value(true) || day->ToInt64() == Today());
    return isOver ? 0 : promotion.IsEmpty() ? UsualCoins : promotion["coins"].ToInt64();
}

/// Also for whoever has gone back to the usual one since.
bool Promotions::HasFace(const PlayerRecord& player) const {
    const auto* const opened = player.more["promotions"].If<Object>();
    const auto isFace = [this](const auto& promotion) { return Find(promotion.first).Contains("item"); };
    if (opened && std::ranges::any_of(*opened, isFace)) return true;
    for (const auto& benefit : game_.BenefitsOf(players_.AccountOf(player))) {
        const auto* const worn = benefit.template If<engine::GameServerObject>();
        const auto* const kind = worn ? worn->Find<std::string>("de") : nullptr;
        if (kind && *kind == "lobby.avatar") return true;
    }
    return false;
}

Object Promotions::Open(PlayerRecord& player, const std::string& uid) {
    const Object promotion = Find(uid);
    const Object answer{{"status", "OK"},
                        {"fastPromo", Object{{"uid", uid}, {"benefits", BenefitsOf(promotion, "en")}}}};
    if (promotion.Contains("item")) {
        goods_.Wear(player, std::int32_t(promotion["item"].ToInt64()));
        Kept(player.more, "promotions").Set(uid, Today());
        players_.Save();
        return answer;
    }
    const std::int64_t coins = CoinsFor(player, uid);
    if (coins == 0) return {{"status", "KO_ALREADY_GRANTED"}};
    Kept(player.more, "promotions").Set(uid, Today());
    players_.AccountOf(player).coins += coins;
    players_.Save();
    return answer;
}

}  // namespace sandbox
