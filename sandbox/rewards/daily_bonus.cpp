#include "sandbox/rewards/daily_bonus.h"

#include <map>
#include <memory>

#include "sandbox/backend/json_reading.h"
#include "sandbox/community/friendships.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/rewards/payouts.h"

namespace sandbox {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using engine::Table;

constexpr std::int64_t MillisecondsOfDay = 86'400'000, MillisecondsOfHour = 3'600'000;
constexpr int CoinsPerFriend = 5;

struct Present {
    const char* what;
    std::int32_t amount;
    std::int32_t credits;  ///< besides it
};
constexpr Present Calendar[] = {{"lobby.coins", 100, 0}, {"lobby.coins", 150, 0}, {"lobby.credits", 3, 0},
                                {"lobby.coins", 250, 0}, {"lobby.coins", 300, 0}, {"lobby.coins", 400, 0},
                                {"lobby.coins", 800, 5}};

class DailyBonus {
public:
    DailyBonus(GameServer& game, PlayerRecords& players, Payouts& payouts, Friendships& ties)
        : game_(game), players_(players), payouts_(payouts), ties_(ties) {}

    GameServerObject Describe(const Account& account) {
        const std::int64_t date = DateFor(account);
        const State state = StateOf(account, date);
        if (state.lastTaken != date) seen_[account.id] = date;
        GameServerArray days;
        for (std::int64_t i = 0; i < std::int64_t(std::size(Calendar)); ++i) {
            const Present& present = Calendar[i];
            GameServerArray benefits;
            const auto add = [&](const char* what, std::int32_t amount) {
                benefits.Add(GameServerObject{{"t", 2}, {"de", what}, {"int", amount}});
            };
            add(present.what, present.amount);
            if (present.credits > 0) add("lobby.credits", present.credits);
            GameServerObject day{{"b", benefits}};
            if (i == state.day) {
                day.Put("f", FriendsOf(account));
                day.Put("cf", CoinsPerFriend);
            }
            days.Add(day);
        }
        return {{"ncc", (state.lastTaken + 1) * MillisecondsOfDay}, {"db", days}, {"5DayRepeated", false}};
    }

    void Collect(const Account& account) {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        const std::int64_t date = DateFor(account);
        const State state = StateOf(account, date);
        if (!player || state.lastTaken == date) return;
        player->more.Set("dailyBonus", Table{{"day", state.day}, {"taken", date}});
        const Present& present = Calendar[state.day];
        payouts_.Pay(*player, {{present.what, present.amount}});
        if (present.credits > 0) payouts_.Pay(*player, {{"lobby.credits", present.credits}});
        payouts_.Pay(*player, {{"lobby.coins", FriendsOf(account) * CoinsPerFriend}});
    }

private:
    struct State {
        std::int64_t day;        ///< of the calendar
        std::int64_t lastTaken;  ///< since 1970
    };

    std::int64_t Today() const { return game_.Options().UnixTime() / MillisecondsOfDay; }
    /// Whoever looks at yesterday's present as the day ends can still take it for an hour.
    std::int64_t DateFor(const Account& account) const {
        const std::int64_t yesterday = Today() - 1;
        const auto seen = seen_.find(account.id);
        const bool isLate = game_.Options().UnixTime() % MillisecondsOfDay < MillisecondsOfHour;
        const bool waits = isLate && seen != seen_.end() && seen->second == yesterday;
        return waits && StateOf(account, yesterday).lastTaken < yesterday ? yesterday : Today();
    }
    State StateOf(const Account& account, std::int64_t date) const {
        PlayerRecord* const player = players_.FindByAccount(account.id);
        const Table taken = player ? TableOf(player->more["dailyBonus"]) : Table();
        const std::int64_t known = NumberIn(taken, "taken"), day = NumberIn(taken, "day");
        const std::int64_t last = known > Today() ? Today() - 1 : known;  // this computer's clock was ahead then
        if (last == date) return {day, last};
        const bool isNext = last == date - 1 && day + 1 < std::int64_t(std::size(Calendar));
        return {isNext ? day + 1 : 0, last};
    }
    std::int32_t FriendsOf(const Account& account) const { return std::int32_t(ties_.FriendsOf(account.id).size()); }

    GameServer& game_;
    PlayerRecords& players_;
    Payouts& payouts_;
    Friendships& ties_;
    std::map<std::int64_t, std::int64_t> seen_;  ///< by account: the date of the present that it was told of last
};

}  // namespace

void AddDailyBonus(GameServer& game, PlayerRecords& players, Payouts& payouts, Friendships& ties) {
    const auto bonus = std::make_shared<DailyBonus>(game, players, payouts, ties);
    game.Add("lobby.dailybonus",
             [bonus](Account& account, const GameServerObject&) { return bonus->Describe(account); });
    game.Add("lobby.collectbonus", [bonus, &game](Account& account, const GameServerObject&) {
        bonus->Collect(account);
        game.Tell(account, "lobby.dailybonus", bonus->Describe(account));
        return std::optional<GameServerObject>();
    });
}

}  // namespace sandbox
