#include "client/features/community/friends/friend_presence.h"

#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/game_client/friend.h"
#include "client/screens/content/texts/locales.h"

namespace KestrowLib {
namespace {

/// The nearer, the more exactly.
std::string DescribeLastVisit(std::int64_t time) {
    const ILocales& texts = ILocales::Current();
    if (time <= 0) return texts.Get("Friends.Place.Away");
    using std::chrono::days;
    const auto now = TimeUtils::GetLocalDateTime(TimeUtils::GetUtcTimeNow());
    const auto then = TimeUtils::GetLocalDateTime(
        TimeUtils::DateTimeFromUnixTimestampMilliseconds(TimeUtils::GetOffsetedTimeSpanInMiliSeconds(time)));
    const auto dayOf = [](const engine::DateTime& date) {
        return std::chrono::floor<days>(date.SinceUnixEpoch()).count();
    };
    const auto ago = dayOf(now) - dayOf(then);
    if (ago <= 0) return texts.Get("Friends.Last.Today");
    if (ago == 1) return texts.Get("Friends.Last.Yesterday");
    if (ago < 7) return texts.Get("Friends.Last.OnDay", {texts.CI().Format(then, "dddd")});
    if (ago < 14) return texts.Get("Friends.Last.WeekAgo");
    return texts.Get("Friends.Last.InMonth",
                     {texts.CI().Format(then, now.Year() == then.Year() ? "MMMM" : "MMMM yyyy")});
}

}  // namespace

std::string NameOfGame(std::int32_t id, const std::string& uid) {
    const std::string name = uid.empty() ? Locales::LocalizedGameNameKey(id) : uid;
    std::string text;
    return Locales::TryGetStatic("Locales.Games." + name + ".Name", text) ? text : uid;
}

FriendPresence PresenceOf(const FriendExtract& one) {
    if (!one.IsOnline) return FriendPresence::Away;
    if (one.VideoGame != IGameClient::Current().IdVideoGame()) return FriendPresence::OtherGame;
    const auto host = IConnectionStateService::Current().FindHostWithId(one.Server);
    if (host && !host->IsCurrentHost()) return FriendPresence::OtherServer;
    return one.IsPlaying ? FriendPresence::InMatch : FriendPresence::Here;
}

std::string DescribePresence(const FriendExtract& one) {
    const ILocales& texts = ILocales::Current();
    switch (PresenceOf(one)) {
        case FriendPresence::Here:
        case FriendPresence::OtherServer:
            return texts.Get("Friends.Place.Here");
        case FriendPresence::InMatch:
            return texts.Get("Friends.Place.InMatch");
        case FriendPresence::OtherGame: {
            const std::string game = NameOfGame(one.VideoGame, one.GameName);
            return game.empty() ? texts.Get("Friends.Place.Elsewhere") : texts.Get("Friends.Place.OtherGame", {game});
        }
        case FriendPresence::Away:
            break;
    }
    return DescribeLastVisit(one.LastLogin);
}

std::string DisplayNameOf(const FriendExtract& one) { return Friend(one).GetDisplayName(); }

}  // namespace KestrowLib
