#include "sandbox/buying/store.h"

#include <openssl/evp.h>

#include <algorithm>
#include <random>

#include "engine/culture/culture.h"
#include "engine/data/json.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/backend/signature.h"
#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Value;
using engine::ValueList;
using Object = engine::Table;

namespace {

constexpr char Platform[] = "PLAYSTORE", Web[] = "BOACOMPRA";
constexpr int Coins = 0, Credits = 1, WebOnly = 4;

Object ReadTable(const std::string& text) { return engine::ParseJsonTable(text).value_or(Object()); }

std::string RandomText() {
    std::random_device random;
    return std::to_string(random()) + std::to_string(random());
}

std::string DecodeBase64(const std::string& text) {
    std::string bytes(text.size(), '\0');
    const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                                     reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    const auto padding = std::count(text.begin(), text.end(), '=');
    bytes.resize(std::size_t(std::max<std::ptrdiff_t>(0, size - padding)));
    return bytes;
}

GameServerObject BenefitOf(const Object& pack) {
    constexpr int Number = 2, Item = 4;
    if (const Value* const item = pack.Find("item"))
        return {{"t", Item},
                {"de", "lobby.item"},
                {"tr", TextIn(pack, "title")},
                {"item", GameServerObject{{"id", std::int32_t(item->ToInt64())}}}};
    const bool isCredits = pack["currency"].ToInt64() == Credits;
    return {{"t", Number},
            {"de", isCredits ? "lobby.credits" : "lobby.coins"},
            {"int", std::int32_t(pack["amount"].ToInt64())}};
}

/// As the game server words it.
GameServerObject PackOf(const Object& pack) {
    const auto number = [&](const char* key) { return pack[key].ToInt64(); };
    return {{"idCurrencyPack", std::int16_t(number("id"))},
            {"idCurrencyPackFilter", std::int64_t(1)},
            {"amount", std::int32_t(number("amount"))},
            {"currencyType", std::uint8_t(number("currency"))},
            {"title", TextIn(pack, "title")},
            {"description", TextIn(pack, "description")},
            {"value", pack["price"].ToDouble()},
            {"formatPrice", TextIn(pack, "formatPrice")},
            {"currency", "EUR"},
            {"paymentPlatform", Platform},
            {"paymentUid", TextIn(pack, "sku")},
            {"be", GameServerArray::Of(BenefitOf(pack))}};
}

/// As the backend words it.
Object JsonOf(const Object& pack) {
    ValueList benefits;
    if (pack.Contains("item")) {
        const Object item{{"description", "lobby.item"}, {"type", "ITEM"}, {"item", Object{{"id", pack["item"]}}}};
        benefits.push_back(Object{{"benefit", item}});
    } else {
        const bool isCoins = pack["currency"].ToInt64() == Coins;
        const Object money{{"description", isCoins ? "lobby.coins" : "lobby.credits"},
                           {"type", isCoins ? "COINS" : "CREDITS"},
                           {"intVal", pack["amount"]}};
        benefits.push_back(Object{{"benefit", money}});
    }
    return {{"filterBenefits", benefits},         {"idCurrencyPack", pack["id"]},
            {"idCurrencyPackFilter", 1},          {"amount", pack["amount"]},
            {"currencyType", pack["currency"]},   {"title", pack["title"]},
            {"description", pack["description"]}, {"value", pack["price"]},
            {"formatPrice", pack["formatPrice"]}, {"currency", "EUR"},
            {"paymentPlatform", Platform},        {"paymentUid", pack["sku"]}};
}

}  // namespace

Store::Store(BackendServices& services, GameServer& game, PlayerRecords& players, std::string packsFile)
    : game_(game), players_(players), packsFile_(std::move(packsFile)) {
    if (!Kept().Contains("key")) Kept().Set("key", RandomText());
    AddTo(services);
    game_.Add("currency.packs",
              [this](Account& account, const GameServerObject& params) -> std::optional<GameServerObject> {
                  const auto* currency = params.Find<std::int32_t>("ct");
                  const auto* method = params.Find<std::string>("pm");
                  GameServerObject page = Page(account, currency ? *currency : Coins, method ? *method : Platform);
                  if (const auto* zone = params.FindValue("zone")) page.Put("zone", *zone);
                  return page;
              });
    game_.Add("currency.userPayments",
              [this](Account& account, const GameServerObject&) -> std::optional<GameServerObject> {
                  return GameServerObject{{"payments", payments_[account.id]}};
              });
}

std::string Store::Key() { return TextIn(Kept(), "key"); }

Object& Store::Kept() { return sandbox::Kept(players_.more, "buying"); }

ValueList Store::Packs(const std::string& language) const {
    auto json = engine::ParseJson(ReadJsonFile(packsFile_).value_or("[]"));
    auto* const packs = json ? json->If<ValueList>() : nullptr;
    if (!packs) return {};
    const engine::Culture culture = engine::Culture::Find(language).value_or(engine::Culture::Invariant());
    for (Value& pack : *packs) {
        auto* const table = pack.If<Object>();
        if (!table) continue;
        table->Set("title", InLanguage(TableOf((*table)["title"]), language));
        table->Set("formatPrice", culture.Format((*table)["price"].ToDouble(), "N2") + " EUR");
    }
    return std::move(*packs);
}

Object Store::FindPack(const std::string& sku, const std::string& language) const {
    for (const Value& pack : Packs(language))
        if (const auto* table = pack.If<Object>(); table && TextIn(*table, "sku") == sku) return *table;
    return {};
}

Object Store::FindPack(std::int64_t id, const std::string& language) const {
    for (const Value& pack : Packs(language))
        if (const auto* table = pack.If<Object>(); table && (*table)["id"].ToInt64() == id) return *table;
    return {};
}

Object Store::PackFor(std::int64_t currency, std::int64_t amount) const {
    Object found;
    for (const Value& pack : Packs()) {
        const auto* const table = pack.If<Object>();
        if (!table || (*table)["currency"].ToInt64() != currency) continue;
        found = JsonOf(*table);
        if (found["amount"].ToInt64() >= amount) break;
    }
    return found;
}

Object Store::Offer(const std::string& sku) const {
    const Object pack = FindPack(sku);
    return pack.IsEmpty() ? pack : JsonOf(pack);
}

GameServerObject Store::Page(const Account& account, std::int64_t currency, const std::string& method) const {
    const bool isWeb = method == Web;
    GameServerArray packs;
    for (const Value& pack : Packs(account.language)) {
        const auto* const table = pack.If<Object>();
        if (!table || (*table)["currency"].ToInt64() != currency) continue;
        GameServerObject offer = PackOf(*table);
        if (isWeb) offer.Put("paymentPlatform", Web).Put("paymentUid", "web." + TextIn(*table, "sku"));
        packs.Add(offer);
    }
    const auto way = [](const char* uid, const std::string& iso) {
        return GameServerObject{{"method", GameServerObject{{"uid", uid}}},
                                {"platform", GameServerObject()},
                                {"country", GameServerObject{{"iso", iso}}}};
    };
    GameServerArray ways = GameServerArray::Of(way(Platform, "ES"));
    if (!account.country.empty()) ways.Add(way(Web, account.country));
    return {{"cp", packs}, {"pcmp", ways}, {"pm", isWeb ? Web : Platform}};
}

// What clients ask over HTTP

void Store::AddTo(BackendServices& services) {
    const auto send = [](httplib::Response& response, const Value& answer) {
        response.set_content(engine::WriteJson(answer).value(), "application/json;charset=utf-8");
    };
    services.Add("GET", "/api/payment/[A-Z]+/[^/]+/devicePayments", [=, this](const auto&, auto& response) {
        ValueList products;
        for (const Value& pack : Packs())
            if (const auto* table = pack.If<Object>())
                products.push_back(Object{{TextIn(*table, "sku"), "InAppProduct"}});
        send(response, Object{{Platform, products}});
    });
    services.Add("POST", "/api/payment/[^/]+/[^/]+/", [=, this](const auto& request, auto& response) {
        const Answer answer = Credit(std::atoll(BackendServices::Field(request, "idUser").c_str()),
                                     DecodeBase64(BackendServices::Field(request, "data")),
                                     BackendServices::Field(request, "transactionId"));
        Object body{{"consume", answer.error.empty()}};
        if (!answer.error.empty()) body.Set("error", answer.error);
        response.status = answer.status;
        send(response, body);
    });
    services.Add("GET", "/web/payment/[A-Z]+/[^/]+/pack/uid/([^/]+)", [=, this](const auto& request, auto& response) {
        ValueList packs;
        if (const Object pack = FindPack(request.matches[1]); !pack.IsEmpty()) packs.push_back(JsonOf(pack));
        send(response, Object{{"currencyPacks", packs}});
    });
    // For the app store's stand-in.
    services.Get("/sandbox/store/products", [=, this](const auto& request, auto& response) {
        ValueList products;
        for (const Value& pack : Packs(BackendServices::LanguageOf(request)))
            if (const auto* table = pack.If<Object>())
                products.push_back(Object{{"id", TextIn(*table, "sku")},
                                          {"type", 0},
                                          {"title", TextIn(*table, "title")},
                                          {"price", (*table)["price"]},
                                          {"currency", "EUR"}});
        send(response, Object{{"products", products}});
    });
    services.Get("/sandbox/webstore/packs", [=, this](const auto& request, auto& response) {
        const PlayerRecord* const player = players_.FindByToken(BackendServices::TokenOf(request));
        send(response, Object{{"packs", PacksOfTheWebStore(player, request.get_param_value("lang"))}});
    });
    services.Get("/sandbox/store/receipt", [=, this](const auto& request, auto& response) {
        send(response, Sell(request.get_param_value("product"), request.get_param_value("payload")));
    });
}

bool Store::IsOwned(const PlayerRecord& player, const Object& pack) const {
    const bool isForGood = pack.Contains("item") && pack["currency"].ToInt64() == WebOnly;
    return isForGood && hasItem(players_.AccountOf(player), std::int32_t(pack["item"].ToInt64()));
}

/// For pages that sell. What the web store alone has comes first: the shop of the game has the rest, too.
ValueList Store::PacksOfTheWebStore(const PlayerRecord* player, const std::string& language) const {
    ValueList own, others;
    for (const Value& pack : Packs(language)) {
        const Object& table = TableOf(pack);
        const bool isOwn = table["currency"].ToInt64() == WebOnly;
        if ((table.Contains("item") && !isOwn) || (player && IsOwned(*player, table))) continue;
        (isOwn ? own : others)
            .push_back(Object{{"id", table["id"]},
                              {"title", table["title"]},
                              {"price", table["formatPrice"]},
                              {"currency", table["currency"]}});
    }
    own.insert(own.end(), others.begin(), others.end());
    return own;
}

Object Store::Sell(const std::string& sku, const std::string& payload) {
    const std::string transaction = "sandbox-" + RandomText();
    const std::int64_t payer = std::atoll(TextIn(ReadTable(payload), "userid").c_str());
    // With the pack itself: what is paid for is delivered, also when it isn't sold any more by then.
    const std::string sale =
        engine::WriteJson(Object{{"sku", sku}, {"pack", FindPack(sku)}, {"payer", payer}, {"transaction", transaction}})
            .value();
    const std::string signedSale =
        engine::WriteJson(Object{{"sale", sale}, {"signature", SignatureOf(Key(), sale)}}).value();
    return {{"Store", "Sandbox"}, {"TransactionID", transaction}, {"Payload", signedSale}};
}

Store::Answer Store::Credit(std::int64_t player, const std::string& receipt, const std::string& transaction) {
    const Object proof = ReadTable(receipt);
    const Object sale = ReadTable(TextIn(proof, "sale"));
    if (SignatureOf(Key(), TextIn(proof, "sale")) != TextIn(proof, "signature")) return {400, "This is no receipt"};
    if (TextIn(sale, "transaction") != transaction) return {400, "This is the receipt of another purchase"};
    Account* const account = game_.People().Find(player);
    if (!account || sale["payer"].ToInt64() != player) return {403, "Another player has paid for this"};
    const auto* const sold = sale["pack"].If<Object>();
    const Object pack = sold && !sold->IsEmpty() ? *sold : FindPack(TextIn(sale, "sku"));  // receipts of earlier times
    if (pack.IsEmpty()) return {404, "There is no such pack"};

    return Deliver(player, pack, transaction) ? Answer() : Answer{409};
}

bool Store::Deliver(std::int64_t player, const Object& pack, const std::string& transaction) {
    Account* const account = game_.People().Find(player);
    if (!account) return false;
    if (!sandbox::Kept(Kept(), "credited").Add(transaction, player)) {
        players_.SaveAccounts();  // the disk may have been full the first time
        return false;
    }
    const std::int64_t amount = pack["amount"].ToInt64();
    if (pack.Contains("item"))
        grantItem(*account, std::int32_t(pack["item"].ToInt64()));
    else if (pack["currency"].ToInt64() == Credits)
        account->credits += std::int32_t(amount);
    else
        account->coins += amount;
    players_.Save();
    if (tellsPayments) TellPayment(*account, pack);
    return true;
}

Object Store::Credited() const {
    const auto* kept = players_.more["buying"].If<Object>();
    const auto* credited = kept ? (*kept)["credited"].If<Object>() : nullptr;
    return credited ? *credited : Object();
}

/// The new balance comes before the news of the payment.
void Store::TellPayment(const Account& account, const Object& pack) {
    const std::int32_t currency = std::int32_t(pack["currency"].ToInt64());
    const std::int64_t balance = currency == Credits ? account.credits : account.coins;
    const GameServerObject update{{"currencyType", currency}, {"finalAmount", balance}, {"category", "COINS_PACK"}};
    const std::int64_t now = game_.Options().UnixTime();
    game_.TellProfile(account, {{"currencyUpdates", GameServerArray::Of(update)}, {"currencyUpdatesDate", now}});
    const GameServerObject payment{{"date", now},
                                   {"price", TextIn(pack, "formatPrice")},
                                   {"description", TextIn(pack, "title")},
                                   {"currencyType", std::uint8_t(currency)},
                                   {"pack", PackOf(pack)}};
    payments_[account.id] = GameServerArray::Of(payment);
    game_.Tell(account, "currency.onUserPayment", {{"idReceiver", account.id}, {"payment", payment}});
}

}  // namespace sandbox
