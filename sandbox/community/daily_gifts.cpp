#include "sandbox/community/daily_gifts.h"

#include "sandbox/backend/backend_services.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/community/friendships.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/rewards/gifts.h"

namespace sandbox {
namespace {

using engine::Value;
using engine::ValueList;
using Today = engine::Table;

constexpr std::int64_t kMostSent = 5, kMostCollected = 5, kPresent = 50;

/// Of this day: whom the player has given something, and who has given them something.
Today GiftsOf(const PlayerRecord& player, std::int64_t day) {
    const auto* const known = player.more["dailyGifts"].If<Today>();
    if (known && (*known)["day"] == Value(day)) return *known;
    return {{"day", day}, {"sentToUsers", ValueList()}, {"receivedFromUsers", ValueList()}};
}
/// False when there is no room for more, or it is there already.
bool CanAdd(const PlayerRecord& player, std::int64_t day, const char* list, std::int64_t account, std::int64_t most) {
    const Today today = GiftsOf(player, day);
    const ValueList& ids = ListIn(today, list);
    return std::int64_t(ids.size()) < most && !Contains(ids, account);
}
void Add(PlayerRecord& player, std::int64_t day, const char* list, std::int64_t account) {
    Today today = GiftsOf(player, day);
    today[list].If<ValueList>()->push_back(account);
    player.more["dailyGifts"] = today;
}

}  // namespace

void AddDailyGifts(BackendServices& services, GameServer& game, PlayerRecords& players, Friendships& ties,
                   Gifts& gifts) {
    constexpr const char* Path = "/web/game/gift/[^/]+/[^/]+/dailyGifts";
    const auto day = [&game] { return game.Options().UnixTime() / 86'400'000; };
    services.AddForPlayer("GET", Path, [day](PlayerRecord& player, const httplib::Request&) {
        Today today = GiftsOf(player, day());
        today.Set("maxDailyGiftsSent", kMostSent);
        today.Set("maxDailyGiftsCollect", kMostCollected);
        return BackendReply{.body = today};
    });
    services.AddForPlayer("POST", Path, [&, day](PlayerRecord& player, const httplib::Request& request) {
        const auto [begin, end] = request.params.equal_range("idFriends");
        for (auto id = begin; id != end; ++id) {
            const std::int64_t receiver = std::atoll(id->second.c_str());
            PlayerRecord* const other = players.FindByAccount(receiver);
            const bool isPossible =
                ties.AreFriends(player.account, receiver) &&
                CanAdd(player, day(), "sentToUsers", receiver, kMostSent) &&
                (!other || CanAdd(*other, day(), "receivedFromUsers", player.account, kMostCollected));
            if (!isPossible) return BackendReply{.status = 409};
            Add(player, day(), "sentToUsers", receiver);
            if (!other) continue;  // lives in the sandbox
            Add(*other, day(), "receivedFromUsers", player.account);
            const std::string& sender = players.AccountOf(player).nickname;
            gifts.Give(*other, {{"value", kPresent},
                                {"reason", "give.friend.gift"},
                                {"sender", Today{{"id", player.account}, {"nickname", sender}}}});
        }
        players.Save();
        return BackendReply();
    });
}

}  // namespace sandbox
