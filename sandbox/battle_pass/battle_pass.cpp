#include "sandbox/battle_pass/battle_pass.h"

#include <algorithm>

#include "engine/culture/composite_format.h"
#include "engine/culture/culture.h"
#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/goods/goods.h"
#include "sandbox/rewards/gifts.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {

using engine::Value;
using engine::ValueList;
using Object = engine::Table;
using httplib::Request;

namespace {

constexpr std::int64_t Day = 24 * 3'600'000;

std::string DateText(std::int64_t milliseconds) {
    const auto date = engine::DateTime::FromUnixTime(std::chrono::milliseconds(milliseconds));
    return engine::Culture::Invariant().Format(date, "yyyy-MM-ddTHH:mm:ss.fffZ");
}

ValueList& CollectedOf(Object& way, bool isPremium) { return Kept<ValueList>(way, isPremium ? "premium" : "free"); }

}  // namespace

BattlePass::BattlePass(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts,
                       Goods& goods, Gifts& gifts, std::string dataFile)
    : game_(game), players_(players), payouts_(payouts), goods_(goods), gifts_(gifts), dataFile_(std::move(dataFile)) {
    const auto number = [](const Request& request, std::size_t index) {
        return std::atoll(request.matches[index].str().c_str());
    };
    services.AddForPlayer(
        "POST", "/mc-minigames/battle-pass/current", [this](PlayerRecord& player, const Request& request) {
            const Season season = Present();
            const Object way = DescribeWay(player);  // also ends the last one
            if (season.id == 0) return BackendReply{.status = 404};
            const std::string language = BackendServices::LanguageOf(request);
            const Object data = Data();
            ValueList milestones;
            for (std::int64_t id = 1; id <= PathLength(); ++id)
                milestones.push_back(
                    Object{{"id", id},
                           {"freeBenefits", payouts_.Describe(PrizesOf(player, id, false), language)},
                           {"premiumBenefits", payouts_.Describe(PrizesOf(player, id, true), language)}});
            const std::string label = engine::FormatText(engine::Culture::Invariant(),
                                                         InLanguage(TableOf(data["season"]), language), {season.id});
            const Object pass{{"id", season.id},
                              {"idPremiumPathItem", PremiumItem(season.id)},
                              {"progressPriceType", "GENERIC_3"},
                              {"unlockPriceType", "CREDITS"},
                              {"startDate", DateText(season.start)},
                              {"endDate", DateText(season.end)},
                              {"translated", Object{{"shortDescription", InLanguage(TableOf(data["title"]), language)},
                                                    {"description", label}}}};
            Object answer = DescribeStep();
            answer.Set("activeBattlePass", Object{{"battlePass", pass},
                                                  {"userPath", Object{{"id", season.id}, {"milestones", milestones}}},
                                                  {"userBattlePass", way}});
            return BackendReply{.body = answer};
        });
    services.AddForPlayer("POST", "/mc-minigames/battle-pass/(\\d+)/path/(advance|unlock)",
                          [=, this](PlayerRecord& player, const Request& request) {
                              if (number(request, 1) != Present().id) return BackendReply{.status = 404};
                              const int status = Step(player, request.matches[2] == "unlock");
                              if (status != 200) return BackendReply{.status = status};
                              Object answer = DescribeStep();
                              answer.Set("userBattlePass", DescribeWay(player));
                              answer.Set("positionsToAdvance", 1);
                              return BackendReply{.body = answer};
                          });
    services.AddForPlayer("POST", "/mc-minigames/battle-pass/(\\d+)/milestone/(\\d+)",
                          [=, this](PlayerRecord& player, const Request& request) {
                              if (number(request, 1) != Present().id) return BackendReply{.status = 404};
                              const std::int64_t milestone = number(request, 2);
                              const bool isPremium = request.get_param_value("premium") == "True";
                              const Object prizes = PrizesOf(player, milestone, isPremium);
                              const int status = Collect(player, milestone, isPremium);
                              if (status != 200) return BackendReply{.status = status};
                              const std::string language = BackendServices::LanguageOf(request);
                              return BackendReply{.body = Object{{"userBattlePass", DescribeWay(player)},
                                                                 {"milestonePos", milestone},
                                                                 {"premium", isPremium},
                                                                 {"benefits", payouts_.Describe(prizes, language)}}};
                          });
    services.AddOrder("premium", [this](const Account& account, const Object&) -> std::string {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        if (!player) return "The backend doesn't know this account.";
        MakePremium(*player);
        return {};
    });
    services.AddOrder("season", [this](const Account&, const Object& order) -> std::string {
        EndSeason(PeriodIn(order, "seconds", 1000), order["hasNext"] != Value(false));
        return {};
    });
    game.Options().matchEnded.push_back([this](const Account& account, bool hasWon) {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        if (!player || Present().id == 0) return;
        WayOf(*player);  // the last season ends before this one's first stars
        players_.AccountOf(*player).stars += NumberIn(Data(), hasWon ? "perVictory" : "perMatch");
    });
}

// The season

Object BattlePass::Data() const { return ReadJsonTable(dataFile_); }

std::int64_t BattlePass::Now() const { return game_.Options().UnixTime(); }

/// One follows the other, the first by the calendar. Another number of days counts from the next one on.
BattlePass::Season BattlePass::Present() const {
    Object& kept = Kept(players_.more, "season");
    const std::int64_t now = Now();
    Season season{NumberIn(kept, "id"), NumberIn(kept, "start"), NumberIn(kept, "end")};
    if (now < season.start) season = {};  // this computer's clock was wrong then
    if (now < season.end || PathLength() == 0) return season;
    if (!hasNext_) return {};
    const std::int64_t length = std::max(Day, PeriodIn(Data(), "days", Day));
    const std::int64_t missed = (now - season.end) / length;
    season.id = (season.id + missed) % 1000 + 1;
    season.start = season.end + missed * length;
    season.end = season.start + length;
    kept = {{"id", season.id}, {"start", season.start}, {"end", season.end}};
    players_.Save();
    return season;
}

void BattlePass::EndSeason(std::int64_t milliseconds, bool hasNext) {
    Present();
    Kept(players_.more, "season").Set("end", Now() + milliseconds);
    players_.Save();
    hasNext_ = hasNext;
}

std::int64_t BattlePass::PathLength() const { return std::int64_t(ListIn(Data(), "milestones").size()); }

// The player's way

Object& BattlePass::WayOf(PlayerRecord& player) {
    const std::int64_t season = Present().id;
    const Object known = Kept(player.more, "battle_pass");
    // A file without milestones is one that nobody could read.
    if (NumberIn(known, "season") != season && PathLength() > 0) {
        player.more.Set("battle_pass", Object{{"season", season}, {"milestone", 0}});
        // Stars that came after the end of the last path would carry the player to that of this one as it begins.
        if (NumberIn(known, "milestone") >= PathLength()) players_.AccountOf(player).stars = 0;
        GiveWhatIsLeft(player, known);
    }
    return Kept(player.more, "battle_pass");
}

/// Many would find it too late that a season was over. The money comes as one present of each sort.
void BattlePass::GiveWhatIsLeft(PlayerRecord& player, Object way) {
    const bool isPremium = goods_.Count(player, PremiumItem(NumberIn(way, "season"))) > 0;
    Object money;
    for (std::int64_t milestone = 1; milestone <= NumberIn(way, "milestone"); ++milestone) {
        for (const bool premium : {false, true}) {
            if ((premium && !isPremium) || Contains(CollectedOf(way, premium), milestone)) continue;
            for (const auto& [what, amount] : payouts_.UsefulTo(player, PrizesAt(milestone, premium))) {
                if (what == "lobby.item")
                    gifts_.Give(player, {{"description", what}, {"type", "ITEM"}, {"value", amount}});
                else
                    money.Set(what, NumberIn(money, what) + amount.ToInt64());
            }
        }
    }
    for (const auto& [what, amount] : money) gifts_.Give(player, {{"description", what}, {"value", amount}});
}

Object BattlePass::DescribeWay(PlayerRecord& player) {
    Object& way = WayOf(player);
    return {{"idUser", player.account},
            {"idBattlePass", Present().id},
            {"currentMilestone", way["milestone"]},
            {"premiumPath", goods_.Count(player, PremiumItem(Present().id)) > 0},
            {"collectedFreeMilestones", CollectedOf(way, false)},
            {"collectedPremiumMilestones", CollectedOf(way, true)}};
}

Object BattlePass::DescribeStep() const {
    const Object data = Data();
    return {{"progressPriceAmount", data["progressPrice"]}, {"unlockPriceAmount", data["unlockPrice"]}};
}

int BattlePass::Step(PlayerRecord& player, bool isPaid) {
    Object& way = WayOf(player);
    if (NumberIn(way, "milestone") >= PathLength()) return 412;
    const std::int64_t price = NumberIn(Data(), isPaid ? "unlockPrice" : "progressPrice");
    Account& account = players_.AccountOf(player);
    if ((isPaid ? account.credits : account.stars) < price) return 402;
    way.Set("milestone", NumberIn(way, "milestone") + 1);
    if (isPaid)
        account.credits -= std::int32_t(price);
    else
        account.stars -= price;
    players_.Save();
    return 200;
}

int BattlePass::Collect(PlayerRecord& player, std::int64_t milestone, bool isPremium) {
    Object& way = WayOf(player);
    ValueList& collected = CollectedOf(way, isPremium);
    const bool isReached = milestone >= 1 && milestone <= NumberIn(way, "milestone");
    if (!isReached || (isPremium && goods_.Count(player, PremiumItem(Present().id)) == 0)) return 403;
    if (Contains(collected, milestone)) return 412;
    const Object prizes = PrizesOf(player, milestone, isPremium);
    collected.push_back(milestone);
    payouts_.Pay(player, prizes);
    return 200;
}

BattlePass::Object BattlePass::PrizesAt(std::int64_t milestone, bool isPremium) const {
    if (milestone < 1 || milestone > PathLength()) return {};
    const Object data = Data();
    return TableOf(TableOf(ListIn(data, "milestones")[std::size_t(milestone - 1)])[isPremium ? "premium" : "free"]);
}

BattlePass::Object BattlePass::PrizesOf(PlayerRecord& player, std::int64_t milestone, bool isPremium) {
    const Object prizes = PrizesAt(milestone, isPremium);
    const bool isCollected = Contains(CollectedOf(WayOf(player), isPremium), milestone);
    return isCollected ? prizes : payouts_.UsefulTo(player, prizes);
}

/// Who pays twice, on another device or by a link, has the next season's as well.
void BattlePass::MakePremium(PlayerRecord& player) {
    const std::int64_t season = Present().id;
    const bool isPremium = goods_.Count(player, PremiumItem(season)) > 0;
    goods_.Grant(player, {PremiumItem(isPremium ? season + 1 : season)});
}

}  // namespace sandbox
