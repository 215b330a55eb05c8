/*
 * Keeps a range's whole record and picks out the multiplier filed under the current game's id,
 * else 1.
 */
#include "client/servers/net/users/range_info.h"

#include "client/base/core/neighbours/i_game_client.h"

namespace KestrowLib {

void RangeInfo::UpdateObject(const ServerObject& source) {
    Source = source;
    const std::string game = std::to_string(IGameClient::Current().IdVideoGame());
    SpecialGameMult = source.GetDouble(game + ".multiplier.special", 1);
}

}  // namespace KestrowLib
