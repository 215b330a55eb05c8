#include "sandbox/minigames/minigames.h"

#include <algorithm>
#include <numeric>

#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using httplib::Request;

namespace {

constexpr std::int64_t Credits = 1;
constexpr int ReelSymbols = 8, Reels = 3;
constexpr std::int64_t PlaysPerWin = 5;

constexpr int NotAllowed = 400, TooPoor = 402, Unknown = 404, NotYet = 409;

std::vector<std::int64_t> NumbersOf(const ValueList& list) {
    std::vector<std::int64_t> numbers;
    for (const Value& each : list) numbers.push_back(each.ToInt64());
    return numbers;
}

}  // namespace

Minigames::Minigames(BackendServices& services, GameServer& game, PlayerRecords& players, Goods& goods,
                     Payouts& payouts, std::string file)
    : game_(game),
      players_(players),
      goods_(goods),
      payouts_(payouts),
      file_(std::move(file)),
      random_(game.Options().seed) {
    const auto add = [&services](const char* method, const char* path, BackendServices::PlayerService service) {
        services.AddForPlayer(method, std::string("/web/game/minigame/[^/]+/[^/]+/") + path, std::move(service));
    };
    add("GET", "list", [this](auto&, const auto&) {
        ValueList list;
        std::int64_t id = 0;
        for (const Value& each : Games()) {
            const Object& known = TableOf(each);
            Object told{{"id", ++id}, {"uid", known["uid"]}, {"active", true}, {"type", known["type"]}};
            if (const std::string picture = TextIn(known, "picture"); !picture.empty())
                told.Set("graphicResources", Object{{"id", id}, {"name", known["uid"]}, {"path", picture}});
            if (!known.Contains("tickets")) list.push_back(told);
        }
        return BackendReply{.body = Object{{"minigames", list}}};
    });
    add("GET", "extrabonus", [this](PlayerRecord& player, const Request& request) {
        const std::string uid = request.get_param_value("uid");
        return BackendReply{.body = ExtraBonusOf(player, uid.empty() ? "wheel" : uid)};
    });
    add("GET", "ticket/(\\d+)", [this](PlayerRecord& player, const Request& request) {
        return Describe(player, FindForTicket(std::atoll(request.matches[1].str().c_str())));
    });
    add("POST", "ticket/(\\d+)", [this](PlayerRecord& player, const Request& request) {
        return PlayTicket(player, std::atoll(request.matches[1].str().c_str()));
    });
    add("GET", "([^/]+)/config",
        [this](PlayerRecord& player, const Request& request) { return Describe(player, Find(request.matches[1])); });
    add("POST", "([^/]+)/play", [this](PlayerRecord& player, const Request& request) {
        return Play(player, Find(request.matches[1]), request);
    });
}

ValueList Minigames::Games() const { return ListIn(ReadJsonTable(file_), "games"); }

Minigames::Object Minigames::Find(const std::string& uid) const {
    for (const Value& each : Games())
        if (TextIn(TableOf(each), "uid") == uid) return TableOf(each);
    return {};
}

Minigames::Object Minigames::FindForTicket(std::int64_t item) const {
    for (const Value& each : Games())
        if (Contains(ListIn(TableOf(each), "tickets"), item)) return TableOf(each);
    return {};
}

// What clients are told

BackendReply Minigames::Describe(PlayerRecord& player, const Object& game) {
    if (game.IsEmpty()) return {.status = Unknown};
    const std::int64_t currency = NumberIn(game, "currency");
    Object config{{"currencyTypeBet", currency}, {"betType", 1}};
    for (const char* const key : {"minBet", "maxBet", "bets", "prizeDivisor"})
        if (const Value* const value = game.Find(key)) config.Set(key, *value);
    if (game.Contains("payTable")) config.Set("payTableData", game["payTable"]);
    if (!game.Contains("bets")) {
        ValueList bets;
        for (const std::int64_t bet : NumbersOf(ListIn(game, "availableBets")))
            bets.push_back(ValueList{bet, currency});
        if (bets.empty()) bets.push_back(ValueList{0, 0});
        config.Set("availableBets", bets);
    }
    return {.body = Object{{"miniGameUid", game["uid"]},
                           {"miniGameType", game["type"]},
                           {"minigameconfig", config},
                           {"prizes", PrizesOf(player, game)},
                           {"ranking", ValueList()},
                           {"extract", ExtractOf(player)}}};
}

ValueList Minigames::PrizesOf(PlayerRecord& player, const Object& game) {
    const bool hasAll = goods_.NextPart(player) == 0;
    ValueList prizes;
    std::int64_t id = 0;
    for (const Value& each : ListIn(game, "prizes")) {
        const Object& prize = TableOf(each);
        Object told{{"id", ++id},
                    {"description", prize["description"]},
                    {"type", "INTEGER"},
                    {"value", NumberIn(prize, "value")},
                    {"amount", 1}};
        const std::int64_t parts = NumberIn(prize, "parts");
        if (parts > 0 && hasAll) {
            told.Set("description", "lobby.coins");
            told.Set("value", parts * Payouts::WorthOfPart);
        } else if (parts > 0) {
            told.Set("type", "ITEM");
            told.Set("amount", parts);
            told.Set("item",
                     Object{{"id", 1000}, {"maxUses", 1}, {"equipmentTypes", ValueList{Object{{"id", "item.part"}}}}});
        }
        prizes.push_back(told);
    }
    return prizes;
}

Minigames::Object Minigames::ExtractOf(const PlayerRecord& player) {
    const Account& account = players_.AccountOf(player);
    return {{"idUser", account.id},        {"nickname", account.nickname}, {"coins", account.coins},
            {"credits", account.credits},  {"points", account.experience}, {"games", account.gamesPlayed},
            {"wonGames", account.gamesWon}};
}

Value& Minigames::LastCollect(PlayerRecord& player, const std::string& uid) {
    return Kept(player.more, "minigames")[uid];
}

Minigames::Object Minigames::ExtraBonusOf(PlayerRecord& player, const std::string& uid) {
    const std::int64_t every = PeriodIn(Find(uid), "everyMs"), last = LastCollect(player, uid).ToInt64();
    const bool isDue = every > 0 && game_.Options().IsOlder(last, every);
    return {{"lastCollect", last},
            {"nextCollect", isDue ? game_.Options().UnixTime() : last + every},
            {"canCollect", isDue},
            {"timeBetweenCollect", every}};
}

// Plays

int Minigames::Refusal(PlayerRecord& player, const Object& game, std::int64_t bet) {
    if (game.IsEmpty() || game.Contains("tickets")) return Unknown;
    if (game.Contains("everyMs")) {
        const bool canCollect = FlagIn(ExtraBonusOf(player, TextIn(game, "uid")), "canCollect");
        return bet != 0 ? NotAllowed : canCollect ? 0 : NotYet;
    }
    const bool isOffered = game.Contains("bets") ? bet >= NumberIn(game, "minBet") && bet <= NumberIn(game, "maxBet")
                                                 : Contains(ListIn(game, "availableBets"), bet);
    if (!isOffered) return NotAllowed;
    const Account& account = players_.AccountOf(player);
    const std::int64_t balance = NumberIn(game, "currency") == Credits ? account.credits : account.coins;
    return bet > balance ? TooPoor : 0;
}

BackendReply Minigames::Play(PlayerRecord& player, const Object& game, const Request& request) {
    const std::int64_t bet = std::atoll(request.get_param_value("bet").c_str());
    if (const int refusal = Refusal(player, game, bet)) return {.status = refusal};
    Draw draw;
    if (game.Contains("payTable")) {
        draw = DrawReels(game, bet);
    } else if (game.Contains("choices")) {
        draw = DrawChoice(game, bet, std::atoll(request.get_param_value("choice").c_str()));
    } else {
        draw = DrawPrize(player, game);
        LastCollect(player, TextIn(game, "uid")) = game_.Options().UnixTime();
    }
    const char* const currency = NumberIn(game, "currency") == Credits ? "lobby.credits" : "lobby.coins";
    payouts_.Pay(player, {{currency, draw.prize - bet}});
    draw.answer.Set("extract", ExtractOf(player));
    return {.body = draw.answer};
}

BackendReply Minigames::PlayTicket(PlayerRecord& player, std::int64_t item) {
    const Object game = FindForTicket(item);
    if (game.IsEmpty()) return {.status = Unknown};
    if (!goods_.UseUp(player, item)) return {.status = TooPoor};
    Draw draw = DrawPrize(player, game);
    draw.answer.Set("extract", ExtractOf(player));
    return {.body = draw.answer};
}

int Minigames::Choose(const std::vector<std::int64_t>& chances, std::int64_t chanceOfNone) {
    if (!nextResults.empty()) {
        const int result = nextResults.front();
        nextResults.erase(nextResults.begin());
        return result;
    }
    std::int64_t place = random_.Below(int(std::accumulate(chances.begin(), chances.end(), chanceOfNone)));
    for (std::size_t i = 0; i < chances.size(); ++i)
        if ((place -= chances[i]) < 0) return int(i);
    return -1;
}

/// Whoever wins nothing sees any other symbols: nobody is led on.
Minigames::Draw Minigames::DrawReels(const Object& game, std::int64_t bet) {
    const ValueList& table = ListIn(game, "payTable");
    const std::vector<std::int64_t> chances = NumbersOf(ListIn(game, "chances"));
    const std::int64_t wins = std::accumulate(chances.begin(), chances.end(), std::int64_t(0));
    const int row = Choose(chances, wins * (PlaysPerWin - 1));
    const auto* const won = row < 0 ? nullptr : table.at(std::size_t(row)).If<ValueList>();
    std::vector<std::int64_t> symbols = won ? NumbersOf(*won) : std::vector<std::int64_t>();
    const bool hasWon = !symbols.empty();
    std::int64_t prize = 0;
    if (hasWon) {
        prize = bet * symbols.back() / std::max<std::int64_t>(1, NumberIn(game, "prizeDivisor"));
        symbols.resize(Reels);
    }
    while (!hasWon && (symbols.empty() || std::ranges::count(symbols, symbols.front()) == Reels)) {
        symbols.clear();
        for (int i = 0; i < Reels; ++i) symbols.push_back(random_.Below(ReelSymbols));
    }
    const Object spin{{"bet", bet}, {"prize", prize}, {"spinResult", ValueList(symbols.begin(), symbols.end())}};
    return {{{"spin", spin}, {"prizeAmount", prize}, {"prizeAmountType", NumberIn(game, "currency")}}, prize};
}

Minigames::Draw Minigames::DrawChoice(const Object& game, std::int64_t bet, std::int64_t choice) {
    const std::vector<std::int64_t> even(std::size_t(NumberIn(game, "choices")), 1);
    const int result = Choose(even, 0) + 1;
    const std::int64_t prize = result == choice ? bet * NumberIn(game, "multiplier") : 0;
    return {{{"result", result}, {"prizeAmount", prize}, {"prizeAmountType", NumberIn(game, "currency")}}, prize};
}

Minigames::Draw Minigames::DrawPrize(PlayerRecord& player, const Object& game) {
    std::vector<std::int64_t> chances;
    for (const Value& prize : ListIn(game, "prizes")) chances.push_back(NumberIn(TableOf(prize), "chance"));
    const auto index = std::size_t(Choose(chances, 0));
    const Value told = PrizesOf(player, game).at(index);
    const Object& prize = TableOf(told);
    const std::string kind = TextIn(prize, "description");
    if (kind == "lobby.points")
        players_.AccountOf(player).experience += NumberIn(prize, "value");
    else if (kind == "lobby.item")
        goods_.GrantParts(player, int(NumberIn(prize, "amount")));
    else
        payouts_.Pay(player, {{kind, NumberIn(prize, "value")}});
    return {{{"prize", told}}};
}

}  // namespace sandbox
