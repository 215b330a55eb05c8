#include "sandbox/goods/goods.h"

#include <algorithm>

#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Value;
using engine::ValueList;
using Object = engine::Table;
using httplib::Request;

namespace {

constexpr int PartsOfWinner = 2;
/// Beyond what 32 bits hold: clients have to take care.
constexpr std::int64_t FirstEntry = 5'000'000'000;

std::int64_t NumberInPath(const Request& request) { return std::atoll(request.matches[1].str().c_str()); }

std::vector<std::string> TextsOf(const Request& request, const char* name) {
    std::vector<std::string> texts;
    for (std::size_t i = 0; i < request.get_param_value_count(name); ++i)
        texts.push_back(request.get_param_value(name, i));
    return texts;
}
std::vector<std::int64_t> IdsOf(const Request& request) {
    std::vector<std::int64_t> ids;
    for (const std::string& text : TextsOf(request, "idItems")) ids.push_back(std::atoll(text.c_str()));
    return ids;
}

}  // namespace

Goods::Goods(BackendServices& services, GameServer& game, PlayerRecords& players, std::string catalogueFile)
    : game_(game), players_(players), file_(std::move(catalogueFile)) {
    AddTo(services);
    AddInventoryTo(services);
    AddOlderCallsTo(services);
    game.Options().benefits = [this](const Account& account) {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        return player ? BenefitsOf(*player) : GameServerArray();
    };
    game.Options().matchEnded.push_back([this](const Account& account, bool hasWon) {
        if (PlayerRecord* const player = hasWon ? players_.FindByAccount(account.id) : nullptr)
            GrantParts(*player, PartsOfWinner);
    });
}

// What players have

ValueList& Goods::EntriesOf(PlayerRecord& player) {
    Value& kept = player.more["goods"];
    if (kept.IsList()) return *kept.If<ValueList>();
    kept = ValueList();
    const GoodsCatalogue catalogue = Catalogue();
    for (const Value& known : catalogue.Items()) {
        const Object& item = TableOf(known);
        const std::int64_t id = NumberIn(item, "id");
        if (FlagIn(item, "isOwned")) AddEntry(player, id).Set("beingUsed", FlagIn(item, "isUsed"));
        for (std::int64_t i = 0; i < NumberIn(item, "firstParts"); ++i)
            AddEntry(player, id + GoodsCatalogue::PartOffset);
    }
    players_.Save();
    return *player.more["goods"].If<ValueList>();
}

Object& Goods::AddEntry(PlayerRecord& player, std::int64_t item) {
    ValueList& entries = EntriesOf(player);
    const std::int64_t id = std::max(players_.more["lastGoodsEntry"].ToInt64(), FirstEntry) + 1;
    players_.more.Set("lastGoodsEntry", id);
    entries.push_back(Object{{"id", id}, {"item", item}, {"beingUsed", false}, {"date", game_.Options().UnixTime()}});
    Object& entry = *entries.back().If<Object>();
    if (const std::int64_t uses = NumberIn(Catalogue().Find(item), "uses"); uses > 0) entry.Set("uses", uses);
    return entry;
}

ValueList Goods::Describe(PlayerRecord& player, const GoodsCatalogue& catalogue,
                          const std::vector<std::int64_t>& items) {
    ValueList described;
    for (const Value& entry : EntriesOf(player)) {
        const std::int64_t item = NumberIn(TableOf(entry), "item");
        if (std::ranges::find(items, item) == items.end()) continue;
        Object told{{"id", TableOf(entry)["id"]},
                    {"item", catalogue.Describe(catalogue.Find(item))},
                    {"beingUsed", TableOf(entry)["beingUsed"]},
                    {"buyDate", TableOf(entry)["date"]},
                    {"canBeUsed", true}};
        if (const Value* const uses = TableOf(entry).Find("uses")) told.Set("remainingUses", *uses);
        described.push_back(told);
    }
    return described;
}

int Goods::Count(PlayerRecord& player, std::int64_t item) {
    return int(std::ranges::count_if(EntriesOf(player),
                                     [item](const Value& entry) { return NumberIn(TableOf(entry), "item") == item; }));
}

// What changes it

void Goods::Grant(PlayerRecord& player, const std::vector<std::int32_t>& items) {
    GameServerArray added;
    for (const std::int32_t item : items)
        added.Add(GameServerObject{{"idItem", item}, {"idInventoryItem", NumberIn(AddEntry(player, item), "id")}});
    players_.Save();
    game_.Tell(players_.AccountOf(player), "lobby.grantInventoryItems", {{"addedItems", added}});
}

std::int32_t Goods::NextPart(PlayerRecord& player) {
    const GoodsCatalogue catalogue = Catalogue();
    for (const Value& known : catalogue.Items()) {
        const auto id = std::int32_t(NumberIn(TableOf(known), "id"));
        if (NumberIn(TableOf(known), "parts") > 0 && Count(player, id) == 0) return id + GoodsCatalogue::PartOffset;
    }
    return 0;
}

void Goods::GrantParts(PlayerRecord& player, int count) {
    if (const std::int32_t part = NextPart(player)) Grant(player, std::vector<std::int32_t>(std::size_t(count), part));
}

bool Goods::MakeOfParts(PlayerRecord& player, const Object& item) {
    const std::int64_t id = NumberIn(item, "id"), part = id + GoodsCatalogue::PartOffset;
    std::int64_t needed = NumberIn(item, "parts");
    if (needed == 0 || Count(player, id) > 0 || Count(player, part) < needed) return false;
    std::erase_if(EntriesOf(player), [&needed, part](const Value& entry) {
        return NumberIn(TableOf(entry), "item") == part && needed-- > 0;
    });
    AddEntry(player, id);
    players_.Save();
    return true;
}

bool Goods::UseUp(PlayerRecord& player, std::int64_t item) {
    ValueList& entries = EntriesOf(player);
    const auto used = std::ranges::find_if(entries, [item](const Value& entry) {
        return NumberIn(TableOf(entry), "item") == item && NumberIn(TableOf(entry), "uses") > 0;
    });
    if (used == entries.end()) return false;
    const std::int64_t left = NumberIn(TableOf(*used), "uses") - 1;
    if (left > 0)
        used->If<Object>()->Set("uses", left);
    else
        entries.erase(used);
    players_.Save();
    return true;
}

/// One thing of each group is in use.
std::int64_t Goods::Use(PlayerRecord& player, std::int64_t entry, bool isUsed) {
    ValueList& entries = EntriesOf(player);
    const auto used =
        std::ranges::find_if(entries, [entry](const Value& known) { return NumberIn(TableOf(known), "id") == entry; });
    const std::int64_t item = used == entries.end() ? 0 : NumberIn(TableOf(*used), "item");
    if (item == 0 || item >= GoodsCatalogue::PartOffset) return 0;
    const GoodsCatalogue catalogue = Catalogue();
    for (Value& other : entries) {
        const bool isOfGroup = NumberIn(catalogue.Find(NumberIn(TableOf(other), "item")), "group") ==
                               NumberIn(catalogue.Find(item), "group");
        if (isOfGroup) other.If<Object>()->Set("beingUsed", isUsed && &other == &*used);
    }
    players_.Save();
    game_.TellBenefits(players_.AccountOf(player));
    return item;
}

void Goods::Wear(PlayerRecord& player, std::int32_t item) {
    if (Count(player, item) == 0) Grant(player, {item});
    for (const Value& entry : ValueList(EntriesOf(player)))
        if (NumberIn(TableOf(entry), "item") == item) Use(player, NumberIn(TableOf(entry), "id"), true);
}

GameServerArray Goods::BenefitsOf(PlayerRecord& player) {
    GameServerArray benefits;
    const GoodsCatalogue catalogue = Catalogue();
    for (const Value& entry : EntriesOf(player)) {
        if (!FlagIn(TableOf(entry), "beingUsed")) continue;
        const Object& item = catalogue.Find(NumberIn(TableOf(entry), "item"));
        if (FlagIn(item, "isUsual")) continue;
        if (item.Contains("color")) {
            constexpr int Text = 3;
            benefits.Add(GameServerObject{{"t", Text},
                                          {"de", TextIn(catalogue.GroupOf(item), "benefit")},
                                          {"str", "#" + TextIn(item, "color")},
                                          {"ii", NumberIn(TableOf(entry), "id")}});
            continue;
        }
        benefits.Add(GameServerObject{
            {"t", 0}, {"de", TextIn(catalogue.GroupOf(item), "benefit")}, {"g", TextIn(item, "picture")}});
    }
    return benefits;
}

// What clients ask over HTTP

void Goods::AddTo(BackendServices& services) {
    services.AddForPlayer("GET", "/web/collections", [this](auto&, const Request& request) {
        const GoodsCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        ValueList collections;
        Object itemsByCollection;
        for (const Value& group : catalogue.Groups()) {
            if (FlagIn(TableOf(group), "isHidden")) continue;
            const std::int64_t id = NumberIn(TableOf(group), "id");
            collections.push_back(Object{
                {"id", id}, {"uid", TextIn(TableOf(group), "uid")}, {"active", true}, {"availableForUser", true}});
            ValueList items;
            for (const std::int64_t item : catalogue.ItemsOf(TableOf(group)))
                items.push_back(catalogue.Describe(catalogue.Find(item)));
            itemsByCollection.Set(std::to_string(id), items);
        }
        return BackendReply{.body = Object{{"collections", collections}, {"itemsByCollection", itemsByCollection}}};
    });
    services.AddForPlayer("GET", "/web/items/(\\d+)", [this](auto&, const Request& request) {
        const GoodsCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        const std::int64_t item = NumberInPath(request);
        if (catalogue.Find(item).IsEmpty()) return BackendReply{.status = 404};
        return BackendReply{.body = catalogue.Describe(item)};
    });
    services.AddForPlayer("GET", "/web/items", [this](auto&, const Request& request) {
        const GoodsCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        ValueList items;
        for (const std::int64_t id : IdsOf(request))
            if (!catalogue.Find(id).IsEmpty()) items.push_back(catalogue.Describe(id));
        return BackendReply{.body = items};
    });
    services.AddForPlayer("POST", "/web/items/(\\d+)/buy", [this](PlayerRecord& player, const Request& request) {
        const GoodsCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        const std::int64_t item = NumberInPath(request);
        if (request.get_param_value("buyUsingItemParts") != "True") return BackendReply{.status = 400};
        if (!MakeOfParts(player, catalogue.Find(item))) return BackendReply{.status = 402};
        return BackendReply{.body = Describe(player, catalogue, {item})};
    });
}

void Goods::AddInventoryTo(BackendServices& services) {
    const auto add = [&services](const char* method, const char* path, BackendServices::PlayerService service) {
        services.AddForPlayer(method, std::string("/web/inventoryItems/") + path, std::move(service));
    };
    add("GET", "inventory", [this](PlayerRecord& player, const Request& request) {
        const GoodsCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        ValueList orders;
        Object entries;
        for (const Value& group : catalogue.Groups()) {
            if (FlagIn(TableOf(group), "isHidden")) continue;
            const std::int64_t place = NumberIn(TableOf(group), "id"), id = place + 10;
            const Object type{{"id", TextIn(TableOf(group), "type")}};
            orders.push_back(Object{{"id", id}, {"equipmentType", type}, {"order", place}});
            entries.Set(std::to_string(id), Describe(player, catalogue, catalogue.ItemsOf(TableOf(group))));
        }
        return BackendReply{
            .body = Object{{"equipmentTypeInventoryOrders", orders}, {"inventoryByEquipmentTypeOrder", entries}}};
    });
    add("GET", "countByItems", [this](PlayerRecord& player, const Request& request) {
        Object counts;
        for (const std::int64_t id : IdsOf(request)) counts.Set(std::to_string(id), Count(player, id));
        return BackendReply{.body = counts};
    });
    add("GET", "inventoryItem/(\\d+)", [this](PlayerRecord& player, const Request& request) {
        return BackendReply{
            .body = Describe(player, Catalogue(BackendServices::LanguageOf(request)), {NumberInPath(request)})};
    });
    add("GET", "equipmentType", [this](PlayerRecord& player, const Request& request) {
        return BackendReply{.body = DescribeTypes(player, Catalogue(BackendServices::LanguageOf(request)),
                                                  TextsOf(request, "equipmentTypes"))};
    });
    add("POST", "inventory/(\\d+)/equip", [this](PlayerRecord& player, const Request& request) {
        const std::int64_t item = Use(player, NumberInPath(request), true);
        if (item == 0) return BackendReply{.status = 404};
        return BackendReply{.body = Describe(player, Catalogue(BackendServices::LanguageOf(request)), {item})};
    });
    add("POST", "inventory/(\\d+)/un-use", [this](PlayerRecord& player, const Request& request) {
        if (Use(player, NumberInPath(request), false) == 0) return BackendReply{.status = 404};
        return BackendReply{.body = Object{{"result", "OK"}}};
    });
}

ValueList Goods::DescribeTypes(PlayerRecord& player, const GoodsCatalogue& catalogue,
                               const std::vector<std::string>& types) {
    ValueList entries;
    for (const Value& group : catalogue.Groups()) {
        // Some are asked for without the name of their game: "chest" is "rudivirod.chest".
        const std::string type = TextIn(TableOf(group), "type");
        const auto isWanted = [&](const std::string& name) { return name == type || type.ends_with("." + name); };
        if (std::ranges::none_of(types, isWanted)) continue;
        const ValueList ofGroup = Describe(player, catalogue, catalogue.ItemsOf(TableOf(group)));
        entries.insert(entries.end(), ofGroup.begin(), ofGroup.end());
    }
    return entries;
}

/// The same goods, for features that ask by the paths of before.
void Goods::AddOlderCallsTo(BackendServices& services) {
    const auto add = [&services](const char* method, const char* path, BackendServices::PlayerService service) {
        services.AddForPlayer(method, std::string("/web/game/[^/]+/[^/]+/") + path, std::move(service));
    };
    add("GET", "equipmentType", [this](PlayerRecord& player, const Request& request) {
        return BackendReply{.body = DescribeTypes(player, Catalogue(BackendServices::LanguageOf(request)),
                                                  TextsOf(request, "equipmentTypes"))};
    });
    add("GET", "equipmentTypeSummary", [this](PlayerRecord& player, const Request& request) {
        const GoodsCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        const std::vector<std::string> types = TextsOf(request, "equipmentTypes");
        ValueList items;
        for (const Value& group : catalogue.Groups()) {
            if (std::ranges::find(types, TextIn(TableOf(group), "type")) == types.end()) continue;
            for (const std::int64_t item : catalogue.ItemsOf(TableOf(group)))
                items.push_back(catalogue.Describe(catalogue.Find(item)));
        }
        return BackendReply{.body = Object{{"inventory", DescribeTypes(player, catalogue, types)}, {"items", items}}};
    });
    add("GET", "item/(\\d+)", [this](auto&, const Request& request) {
        const GoodsCatalogue catalogue = Catalogue(BackendServices::LanguageOf(request));
        const std::int64_t item = NumberInPath(request);
        if (catalogue.Find(item).IsEmpty()) return BackendReply{.status = 404};
        return BackendReply{.body = catalogue.Describe(item)};
    });
    for (const bool isUse : {true, false})
        add("POST", isUse ? "inventory/(\\d+)/use" : "inventory/(\\d+)/unUse",
            [this, isUse](PlayerRecord& player, const Request& request) {
                if (Use(player, NumberInPath(request), isUse) == 0) return BackendReply{.status = 404};
                return BackendReply{.body = "OK"};
            });
}

}  // namespace sandbox
