#include "client/match/model/model/game_status.h"

#include <algorithm>

#include "client/base/util/collections/enum_extensions.h"
#include "engine/culture/plausible_time.h"

namespace TandrelRudivirod::Domain::Models {
namespace {

/// By its exact name. A word that this client doesn't know must not cost it the whole status.
template <class Enum>
Enum GetWord(const KestrowLib::ServerObject& source, std::string_view key) {
    return Kestrow::SDK::Extensions::EnumExtensions::ToEnumDefault(source.GetString(key), Enum());
}

}  // namespace

void Player::UpdateObject(const KestrowLib::ServerObject& source) {
    Zone = source.GetInt("zone", -1);
    PartnerZone = source.GetInt("partnerZone", -2);
    source.Read("pawns", Pawns);
    source.Read("lastMovedPawn", LastMovedPawn);
    source.Read("diceContainer", DiceContainer);
}

const Player* FindPlayer(const std::vector<Player>& players, int zone) {
    const auto found = std::find_if(players.begin(), players.end(), [&](const auto& p) { return p.Zone == zone; });
    return found == players.end() ? nullptr : &*found;
}

const DiceRoll* GameStatus::GetCurrentDiceRoll() const {
    const Player* player = GetCurrentPlayerPlaying();
    return player ? &player->DiceContainer.CurrentDiceRoll : nullptr;
}

const Pawn* GameStatus::GetLastPawnFromZone(int zone) const {
    const Player* player = FindPlayer(Players, zone);
    return player ? &player->LastMovedPawn : nullptr;
}

void GameStatus::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("players", Players);
    PlayerTurnZone = source.GetInt("playerTurnZone", -1);
    CurrentAction = GetWord<GameActionType>(source, "action");
    CurrentState = GetWord<GameStateType>(source, "state");
    PreviousState = GetWord<GameStateType>(source, "previousState");
    source.Read("lastMovement", LastMovement);
    EndTurnReason = GetWord<Models::EndTurnReason>(source, "endTurnReason");
    LastInvalidExtraMove = source.GetInt("lastInvalidExtraMove", -1);
}

void GameConfig::UpdateObject(const KestrowLib::ServerObject& source) {
    Pairs = source.GetBool("pairs", false);
    ReRollEnabled = source.GetBool("rerollEnabled", true);
}

void TurnTimer::UpdateObject(const KestrowLib::ServerObject& source) {
    LastTurnTimer = engine::PlausibleTime(source.GetLong("lastTurnTimer", -1));
    TimerDuration = std::max(0, source.GetInt("timerDuration", 10));
    IsReRoll = source.GetBool("isReroll", false);
}

std::int64_t TurnTimer::TimeLeft(std::int64_t serverTime) const {
    const std::int64_t whole = std::max(TimerDuration, 0);
    return std::clamp<std::int64_t>(engine::PlausibleTime(LastTurnTimer) + whole - serverTime, 0, whole);
}

}  // namespace TandrelRudivirod::Domain::Models
