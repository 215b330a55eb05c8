#include "sandbox/progress/ranking.h"

#include <algorithm>
#include <functional>
#include <random>

#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/rewards/gifts.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;
using Object = engine::Table;

namespace {

constexpr std::int64_t Day = 86'400'000, Week = 7 * Day, FirstMonday = 4 * Day;  // 1970 began on a Thursday
constexpr std::int32_t Prizes[] = {5'000, 3'000, 1'000};
constexpr std::int32_t OwnLeague = 1;
constexpr std::int64_t ExperienceOfTrophy = 3;  ///< as matches bring them

constexpr const char* Names[] = {"Wanda", "Emil",  "Pablo", "Mila",  "Hugo",  "Lena",  "Felix", "Clara",
                                 "Tariq", "Amina", "Yusuf", "Layla", "Marta", "Piotr", "Sanne", "Chiara"};
constexpr std::int64_t FirstRival = Accounts::kLastPlayer + 50'001, LivelyPeople = 8;

/// Some win much in one week, others in the next.
std::int32_t TrophiesOf(std::int64_t rival, std::int64_t week, double partOfWeek) {
    const std::uint32_t mixed = std::uint32_t(week * 31 + rival) * 2'654'435'761u;
    return std::int32_t((20 + (mixed >> 16) % 280) * partOfWeek);
}

/// What a week is the growth of.
engine::ValueList SumsOf(const Account& account) {
    return {account.experience, std::int64_t(account.gamesPlayed), std::int64_t(account.gamesWon)};
}

GameServerArray RowsOf(const std::vector<Ranking::Line>& lines) {
    GameServerArray rows;
    for (const auto& line : lines)
        rows.Add(GameServerArray::Of(line.account, line.nickname, 0, line.trophies, line.level));
    return rows;
}

}  // namespace

Ranking::Ranking(BackendServices& services, GameServer& game, PlayerRecords& players, Gifts& gifts)
    : game_(game), players_(players), gifts_(gifts), toldWeek_(ThisWeek()) {
    services.AddForPlayer("GET", "/web/game/\\d+/leagues", [this](PlayerRecord&, const httplib::Request&) {
        Object benefits;
        for (std::size_t i = 0; i < std::size(Prizes); ++i)
            benefits.Set(
                std::to_string(i + 1),
                Object{{"description", "lobby.coins"}, {"type", "INTEGER"}, {"value", Prizes[i]}, {"amount", 1}});
        const Object league{{"league", OwnLeague}, {"benefitsByPos", benefits}};
        return BackendReply{.body = Object{{"values", engine::ValueList{league}},
                                           {"endOfLeagues", FirstMonday + (ThisWeek() + 1) * Week}}};
    });
    services.AddForPlayer("GET", "/web/game/\\d+/ranking", [this](PlayerRecord& player, const auto& request) {
        const std::string most = BackendServices::Field(request, "max");
        std::vector<Line> lines = Of(player, BackendServices::Field(request, "previousWeek") == "true");
        if (!most.empty()) lines.resize(std::min(lines.size(), std::size_t(std::max(0, std::atoi(most.c_str())))));
        engine::ValueList values;
        for (const Line& line : lines)
            values.push_back(Object{{"idUser", line.account},
                                    {"nickname", line.nickname},
                                    {"weekTrophies", line.trophies},
                                    {"position", std::int64_t(values.size()) + 1}});
        return BackendReply{.body = Object{{"values", values}}};
    });

    const auto answer = [this](Account& account, bool previousWeek) {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        GameServerObject ranking;
        if (player) ranking.Put("rt", RowsOf(Of(*player, previousWeek)));
        return ranking;
    };
    game.Add("ranking.rankingstatus",
             [this, answer](Account& account, const GameServerObject&) -> std::optional<GameServerObject> {
                 GameServerObject status = answer(account, false);
                 status.Put("nr", FirstMonday + (ThisWeek() + 1) * Week);
                 status.Put("rw", GameServerObject{{"t", 2}, {"de", "lobby.coins"}, {"int", Prizes[0]}});
                 return status;
             });
    game.Add("ranking.ranking",
             [answer](Account& account, const GameServerObject& params) -> std::optional<GameServerObject> {
                 const auto* const previous = params.Find<std::int16_t>("prev");
                 const bool isPrevious = previous && *previous != 0;
                 GameServerObject ranking = answer(account, isPrevious);
                 if (!isPrevious) ranking.Put("rtp", true);
                 return ranking;
             });
    const auto count = [this](const Account& account) {
        if (PlayerRecord* const player = players_.FindByAccount(account.id)) Count(*player);
    };
    game.Options().matchEnded.push_back([count](const Account& account, bool) { count(account); });
    game.Options().hasCome.push_back(count);
    game.Options().thisWeek = [this](const Account& account) { return WeekOf(account); };
    MakeRivals();
}

std::int64_t Ranking::ThisWeek() const { return (game_.Options().UnixTime() - FirstMonday) / Week; }

void Ranking::Update() {
    if (std::exchange(toldWeek_, ThisWeek()) == ThisWeek()) return;
    for (const Account* const each : game_.ConnectedPeople()) {
        if (PlayerRecord* const player = players_.FindByAccount(each->id)) Count(*player);
        game_.TellProfile(*each, {});
    }
}

double Ranking::PartOfWeek() const { return double((game_.Options().UnixTime() - FirstMonday) % Week) / double(Week); }

WeekOfPlayer Ranking::WeekOf(const Account& account) {
    const std::int64_t week = ThisWeek();
    PlayerRecord* const player = players_.FindByAccount(account.id);
    if (!player) {
        const std::int32_t trophies = TrophiesOf(account.id, week, PartOfWeek());
        const bool isInList = std::ranges::find(rivals_, account.id) != rivals_.end();
        const std::int64_t experience = std::min(trophies * ExperienceOfTrophy, account.experience);
        if (!isInList) return {experience, account.gamesPlayed, account.gamesWon};
        // A victory brings 10 and a defeat takes 3: with as many of both that is 7 for each victory.
        const std::int32_t won = (trophies + 6) / 7, lost = won * std::int32_t(3 + account.id % 3) / 4;
        return {experience, won + lost, won, trophies};
    }
    if (!player->more.Contains("ranking")) Count(*player);  // the first card is told before the player has come
    Object& state = Kept(player->more, "ranking");
    const engine::ValueList start = ListIn(state, "sumsAtStart"), now = SumsOf(account);
    if (NumberIn(state, "week") != week || start.size() < 3) return {};  // hasn't been here since
    // Minigames bring experience, too: what came after the last match of a week isn't that of the next one.
    state.Set("sums", now);
    const auto growth = [&](std::size_t what) {  // administrators set some of them back
        return std::max<std::int64_t>(0, now[what].ToInt64() - start[what].ToInt64());
    };
    const std::int64_t trophies = std::max<std::int64_t>(0, account.trophies - NumberIn(state, "start"));
    return {growth(0), std::int32_t(growth(1)), std::int32_t(growth(2)), std::int32_t(trophies)};
}

/// Those who are somebody's friends by now have to be there before anybody looks at the list.
void Ranking::MakeRivals() {
    for (std::int64_t i = 1; i <= LivelyPeople; ++i) rivals_.push_back(Accounts::kLastPlayer + i);
    for (const char* const name : Names) {
        Account rival;
        rival.id = FirstRival + std::int64_t(rivals_.size());
        rival.user = "rival-" + std::to_string(rivals_.size());
        rival.password = std::to_string(std::random_device()());
        rival.nickname = game_.People().FindByNickname(name) ? name + std::string(" 2") : name;
        rival.experience = std::int64_t(rivals_.size()) * Account::kExperiencePerLevel;
        rival.gamesPlayed = std::int32_t(rival.experience / 20);  // half of the matches were won
        rival.gamesWon = rival.gamesPlayed / 2;
        rivals_.push_back(rival.id);
        game_.People().Add(std::move(rival));
    }
}

std::vector<Ranking::Line> Ranking::Of(PlayerRecord& player, bool previousWeek) {
    Count(player);
    const std::int64_t week = ThisWeek() - (previousWeek ? 1 : 0);
    const double part = previousWeek ? 1 : PartOfWeek();
    std::vector<Line> lines;
    const auto add = [&lines](const Account& account, std::int64_t trophies) {
        lines.push_back({account.id, account.nickname, std::int32_t(std::max<std::int64_t>(0, trophies)),
                         std::int32_t(account.Level())});
    };
    const Object& state = TableOf(player.more["ranking"]);
    const Account& own = players_.AccountOf(player);
    add(own, previousWeek ? NumberIn(state, "last") : own.trophies - NumberIn(state, "start"));
    for (const std::int64_t id : rivals_)
        if (const Account* const rival = game_.People().Find(id)) add(*rival, TrophiesOf(id, week, part));
    std::ranges::stable_sort(lines, std::greater(), &Line::trophies);
    return lines;
}

void Ranking::Count(PlayerRecord& player) {
    Object state = TableOf(player.more["ranking"]);
    const std::int64_t week = ThisWeek(), known = state.Contains("week") ? NumberIn(state, "week") : week;
    const std::int64_t before = NumberIn(state, "seen"), won = before - NumberIn(state, "start");
    const bool isOver = known != week;
    if (isOver) {
        state.Set("last", known + 1 == week ? won : 0);
        state.Set("start", before);
    }
    const Account& account = players_.AccountOf(player);
    if (!state.Contains("sums")) state.Set("sums", SumsOf(account));
    if (isOver || !state.Contains("sumsAtStart")) state.Set("sumsAtStart", state["sums"]);
    // Nobody has won less than nothing: whoever has lost more counts on from what the list shows.
    if (account.trophies < NumberIn(state, "start")) state.Set("start", account.trophies);
    state.Set("week", week);
    state.Set("seen", account.trophies);
    state.Set("sums", SumsOf(account));
    player.more.Set("ranking", state);
    players_.SaveSoon();  // also whoever only looks at the list is counted
    if (known < week && won > 0) Reward(player, known, won);
}

/// However long the winner has been away since.
void Ranking::Reward(PlayerRecord& player, std::int64_t week, std::int64_t trophies) {
    const auto place = std::size_t(
        std::ranges::count_if(rivals_, [&](std::int64_t rival) { return TrophiesOf(rival, week, 1) > trophies; }));
    if (place < std::size(Prizes)) gifts_.Give(player, {{"value", Prizes[place]}});
}

}  // namespace sandbox
