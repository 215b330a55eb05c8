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
bool Add(PlayerRecord& player, std::int64_t day, const char* list, std::int64_t account, std::int64_t most) {
    Today today = GiftsOf(player, day);
    auto& ids = *today[list].If<ValueList>();
    if (std::int64_t(ids.size()) >= most || Contains(ids, account)) return false;
    ids.push_back(account);
    player.more["dailyGifts"] = today;
    return true;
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
            const bool isGiven =
                ties.AreFriends(player.account, receiver) && Add(player, day(), "sentToUsers", receiver, kMostSent);
            if (!isGiven) return BackendReply{.status = 409};
            PlayerRecord* const other = players.FindByAccount(receiver);
            if (other && Add(*other, day(), "receivedFromUsers", player.account, kMostCollected))
                gifts.Give(*other, {{"value", kPresent}});
        }
        players.Save();
        return BackendReply();
    });
}

}  // namespace sandbox
