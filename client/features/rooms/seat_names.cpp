#include "client/features/rooms/seat_names.h"

#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/servers/net/facade/room_info.h"

namespace KestrowLib {

std::string NameAtTable(const UserVariables& player) {
    if (RoomInfo::Current().Rookie)
        return ILocales::Current().Get(player.IsLocalPlayer() ? "Zuruvev.PlayerBox.localPlayer"
                                                              : "Zuruvev.PlayerBox.rival");
    const std::string known = IGameClient::Current().GetNickname(player.PlayerId);
    return known.empty() ? player.NickName() : known;
}

}  // namespace KestrowLib
