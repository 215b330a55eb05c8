#include "client/features/game_client/friend.h"

#include "client/base/core/extensions/ranges.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "engine/culture/collation.h"

namespace KestrowLib {
namespace {

int HigherFirst(std::int64_t own, std::int64_t others) { return own > others ? -1 : own < others; }
int TrueFirst(bool own, bool others) { return HigherFirst(own, others); }

}  // namespace

std::vector<engine::EnumValue> EnumNames(Friend::AuthType*) {
    return {{"Facebook", 0}, {"WebPortal", 1}, {"PartnerPortal", 2}, {"Kestrow", 3}, {"Unkown", 4}};
}

Friend::Friend(const engine::GameServerArray& user)
    : KestrowId(Read::GetLong(user, 6, 0)),
      PlatformId(Read::GetLong(user, 3, 0)),
      Nickname(Read::GetString(user, 1, "Nick_not_found")),
      Realname(Nickname),
      Online(true),
      Level(Read::GetInt(user, 8, 0)),
      Room(engine::GameServerObject()) {}

void Friend::UpdateFriend(const engine::GameServerObject& source) {
    KestrowId = Read::GetLong(source, "id", 0);
    PlatformId = Read::GetLong(source, "f", 0);
    Nickname = Read::GetString(source, "nickname", std::to_string(KestrowId));
    Realname = Read::GetString(source, "realName", Nickname);
    Online = Read::GetBool(source, "online", false);
    const auto points = Read::GetLongArray(source, "p", {});
    WeekPoints = TotalPoints = Extensions::MiscExt::GetFirstOrDefault(points);
    Level = points.size() < 2 ? 0 : std::int32_t(points[1]);
    Coins = Read::GetLong(source, "coinsl", 0);
    Achievements = Read::GetInt(source, "achievement", 0);
    Room = Read::GetObject(source, "r", nullptr);
    Server = Read::GetShort(source, "server", -1);
}

void Friend::UpdateFriend(const FriendExtract& extract) {
    KestrowId = extract.Id;
    PlatformId = -1;
    Auth = Kestrow::SDK::Extensions::EnumExtensions::ToEnumDefault(extract.AuthType, AuthType::Unkown, true);
    Nickname = extract.Nickname;
    Realname = extract.RealName;
    Level = Achievements = 0;
    WeekPoints = TotalPoints = Coins = 0;
    Online = extract.IsOnline && extract.VideoGame == IGameClient::Current().IdVideoGame();
    Room = extract.IsPlaying ? engine::GameServerObject{{"g", true}} : engine::GameServerObject();
    Server = std::int16_t(extract.Server);
}

std::string Friend::GetDisplayName() const {
    const std::string& name = ShouldShowRealName() && !Realname.empty() ? Realname : Nickname;
    return name.empty() ? ILocales::Current().Get("Generic.Player") : name;
}

int Friend::CompareRankingWeekPoints(const Friend& other) const {
    if (const int byWeek = HigherFirst(WeekPoints, other.WeekPoints)) return byWeek;
    if (const int byTotal = HigherFirst(TotalPoints, other.TotalPoints)) return byTotal;
    return engine::CompareWords(Realname, other.Realname);
}

int Friend::CompareWeekPoints(const Friend& other) const {
    if (const int byPresence = TrueFirst(Online, other.Online)) return byPresence;
    if (Online) {
        if (const int byRoom = TrueFirst(bool(Room), bool(other.Room))) return byRoom;
        const auto isPlaying = [](const Friend& each) { return Read::GetBool(each.Room, "g", false); };
        if (const int byMatch = TrueFirst(!isPlaying(*this), !isPlaying(other))) return byMatch;
    }
    return CompareRankingWeekPoints(other);
}

}  // namespace KestrowLib
