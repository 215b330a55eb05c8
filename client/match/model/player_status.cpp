/*
 * Fills the player status and its seats from server objects, field by field under fixed keys.
 */
#include "client/match/model/player_status.h"

void KestrowLib::PlayerStatusDataWrapper::UpdateObject(const ServerObject& source) {
    PlayerId = source.GetInt("playerId", 0);
    Position = source.GetByte("position", 0);
    // The fallback is -1, where the other numbers have 0.
    KestrowId = source.GetLong("kwId", -1);
    NickName = source.GetString("nickname");
    Level = source.GetShort("level", 0);
    IsNpc = source.GetBool("isNpc", false);
    CanAcceptWin = source.GetBool("canAcceptWin", false);
}

void TandrelRudivirod::Domain::Models::PlayerStatus::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("players", Players);
}
