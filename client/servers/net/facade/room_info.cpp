#include "client/servers/net/facade/room_info.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/settings/server/default_game_server_settings.h"

namespace KestrowLib {

RoomInfo RoomInfo::Current() {
    const auto server = IOC::ActiveContainer::Resolve<IGameServerClient>();
    return CreateOrEmpty(server ? ServerObject(server->GetRoomVariables("r")) : ServerObject());
}

bool RoomInfo::IsWaiting() { return IGameServerClient::Current().GetRoomVariableString("$GS") == "NEW"; }

bool RoomInfo::IsOver() {
    return ServerObject(IGameServerClient::Current().GetRoomVariables("status")).GetString("state") == "FINISH";
}

bool RoomInfo::IsAtTheTable(std::int64_t account) {
    auto& server = IGameServerClient::Current();
    const auto room = server.GetLastJoinedRoom();
    const auto isMeant = [&](const auto& user) { return server.GetKestrowId(user.second) == account; };
    return room && room->isGame && std::ranges::any_of(room->users, isMeant);
}

bool RoomInfo::HidesButtons() const {
    return Rookie && Settings::DefaultGameServerSettings::Current().Options.RookieHideButtons;
}

void RoomInfo::UpdateObject(const ServerObject& source) {
    Name = source.GetString("roomName");
    Type = source.GetString("type", IProjectSettings::Current().GetGameName());
    Pairs = source.GetBool("pairs", false);
    Private = source.GetBool("private", false);
    Fast = source.GetBool("fast", false);
    Rookie = source.GetBool("rookie", false);
    Rounds = source.GetInt("ro", 0);
    MaxPoints = source.GetInt("mp", 0);
    BagCoins = source.GetLong("bal", 0);
    BetCoins = source.GetLong("bel", 0);
    Special = source.ContainsKey("special") ? std::optional(source.GetString("special", "Special")) : std::nullopt;
    Owner = source.GetInt("o", -1);
    Locale = source.GetString("lang");
    NextRoomAfterRookie = source.GetString("nextRoomAfterRookie");
}

}  // namespace KestrowLib
