#include "sandbox/rewards/collections.h"

#include <memory>

#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {
namespace {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;

constexpr const char* Common = "COMMON";
constexpr const char* All = "ALL";
constexpr int PrizeForCommon = 100, PrizeForAll = 1'000;

class Collections {
public:
    Collections(Goods& goods, Payouts& payouts, std::string file)
        : goods_(goods), payouts_(payouts), file_(std::move(file)) {}

    Object Status(PlayerRecord& player, const std::string& language) {
        const GoodsCatalogue catalogue(file_, language);
        ValueList collections;
        Object summaries;
        for (const Value& group : catalogue.Groups()) {
            if (FlagIn(TableOf(group), "isHidden")) continue;
            collections.push_back(Describe(player, catalogue, TableOf(group), language));
            summaries.Set(UidOf(TableOf(group)), Summary(player, catalogue, TableOf(group)));
        }
        return {{"groups", ValueList{Object{{"collections", collections}}}}, {"userSummaryByCollection", summaries}};
    }
    /// Empty for one that doesn't exist.
    Object Status(PlayerRecord& player, const std::string& language, const std::string& uid) {
        const GoodsCatalogue catalogue(file_, language);
        for (const Value& group : catalogue.Groups()) {
            if (UidOf(TableOf(group)) != uid || FlagIn(TableOf(group), "isHidden")) continue;
            Object owned;
            for (const std::int64_t item : catalogue.ItemsOf(TableOf(group)))
                if (goods_.Count(player, item) > 0) owned.Set(std::to_string(item), Object());
            return {{"collection", Describe(player, catalogue, TableOf(group), language)},
                    {"collectionUserSummary", Summary(player, catalogue, TableOf(group))},
                    {"userCollectibles", owned}};
        }
        return {};
    }
    bool Collect(PlayerRecord& player, const std::string& uid, const std::string& type) {
        const GoodsCatalogue catalogue(file_);
        for (const Value& group : catalogue.Groups()) {
            if (UidOf(TableOf(group)) != uid || !IsPending(player, catalogue, TableOf(group), type)) continue;
            Object paid = TableOf(player.more["collections"]);
            paid.Set(uid + "." + type, true);
            player.more.Set("collections", paid);
            payouts_.Pay(player, PrizeFor(type));
            return true;
        }
        return false;
    }

private:
    static std::string UidOf(const Object& group) { return TextIn(group, "type"); }

    static std::string CategoryOf(const Object& item) {
        const std::string rarity = TextIn(item, "rarity");
        return rarity == "normal" ? Common : rarity == "rare" ? "UNCOMMON" : "RARE";
    }

    static Object PrizeFor(const std::string& type) {
        return {{"lobby.coins", type == All ? PrizeForAll : PrizeForCommon}};
    }
    static bool IsPaid(const PlayerRecord& player, const Object& group, const std::string& type) {
        return FlagIn(TableOf(player.more["collections"]), UidOf(group) + "." + type);
    }
    /// Those that are still to be had, the next one first.
    ValueList PrizesOf(const PlayerRecord& player, const Object& group, const std::string& language) const {
        ValueList prizes;
        for (const char* const type : {Common, All})
            if (!IsPaid(player, group, type))
                prizes.push_back(Object{{"benefits", payouts_.Describe(PrizeFor(type), language)}});
        return prizes;
    }

    Object Describe(const PlayerRecord& player, const GoodsCatalogue& catalogue, const Object& group,
                    const std::string& language) const {
        ValueList collectibles;
        for (const std::int64_t id : catalogue.ItemsOf(group)) {
            const Object item = TableOf(catalogue.Describe(catalogue.Find(id)));
            collectibles.push_back(Object{{"uid", std::to_string(id)},
                                          {"type", Object{{"uid", CategoryOf(catalogue.Find(id))}}},
                                          {"graphicResources", item["storeGraphic"]},
                                          {"translated", item["translated"]}});
        }
        const Object first = collectibles.empty() ? Object() : TableOf(collectibles.front());
        return {{"uid", UidOf(group)},
                {"graphicResources", first["graphicResources"]},
                {"collectionPrizes", PrizesOf(player, group, language)},
                {"translated", Object{{"shortDescription", catalogue.Translate(group["name"])}}},
                {"collectibles", collectibles},
                {"collectiblesAmount", std::int64_t(collectibles.size())}};
    }
    bool IsPending(PlayerRecord& player, const GoodsCatalogue& catalogue, const Object& group,
                   const std::string& type) {
        if ((type != Common && type != All) || IsPaid(player, group, type)) return false;
        for (const std::int64_t item : catalogue.ItemsOf(group)) {
            const bool counts = type == All || CategoryOf(catalogue.Find(item)) == Common;
            if (counts && goods_.Count(player, item) == 0) return false;
        }
        return true;
    }
    ValueList Summary(PlayerRecord& player, const GoodsCatalogue& catalogue, const Object& group) {
        ValueList summary;
        for (const char* const type : {Common, All})
            summary.push_back(Object{{"type", Object{{"uid", type}}},
                                     {"pendingToBeCollected", IsPending(player, catalogue, group, type)}});
        return summary;
    }

    Goods& goods_;
    Payouts& payouts_;
    std::string file_;
};

}  // namespace

void AddCollections(BackendServices& services, Goods& goods, Payouts& payouts, std::string catalogueFile) {
    const auto collections = std::make_shared<Collections>(goods, payouts, std::move(catalogueFile));
    const auto tell = [collections](PlayerRecord& player, const auto& call, const std::string& uid) {
        const std::string language = BackendServices::LanguageOf(call);
        const Object status = collections->Status(player, language, uid);
        return BackendReply{.body = status, .status = status.IsEmpty() ? 404 : 200};
    };
    services.AddForPlayer("GET", "/web/collections/[^/]+/[^/]+/status/", [collections](auto& player, const auto& call) {
        return BackendReply{.body = collections->Status(player, BackendServices::LanguageOf(call))};
    });
    services.AddForPlayer("GET", "/web/collections/[^/]+/[^/]+/status/([^/]+)",
                          [tell](auto& player, const auto& call) { return tell(player, call, call.matches[1]); });
    services.AddForPlayer("POST", "/web/collections/[^/]+/[^/]+/collect/([^/]+)/([^/]+)",
                          [collections, tell](auto& player, const auto& call) {
                              if (!collections->Collect(player, call.matches[1], call.matches[2]))
                                  return BackendReply{.status = 404};
                              return tell(player, call, call.matches[1]);
                          });
}

}  // namespace sandbox
