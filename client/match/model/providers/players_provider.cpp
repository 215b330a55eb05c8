/*
 * Holds the seats and the zone on turn, and hands out pointers into them for dice and re-rolls.
 */
#include "client/match/model/providers/players_provider.h"

namespace TandrelRudivirod::Domain::Providers {

const Models::DiceContainer* PlayersProvider::GetCurrentDiceContainer() const {
    const Models::Player* player = GetCurrentPlayerPlaying();
    return player ? &player->DiceContainer : nullptr;
}

const Models::ReRollInfo* PlayersProvider::GetReRollInfo(int zone) const {
    const Models::Player* player = GetPlayerWithZone(zone);
    return player ? &player->DiceContainer.ReRollInfo : nullptr;
}

// Changes the shared list in place and announces nothing. Whoever kept the list from the signal
// sees the dice disappear too.
void PlayersProvider::ClearCurrentDiceRoll() {
    for (Models::Player& player : *players_) {
        if (player.Zone != currentPlayerZone_) continue;
        player.DiceContainer.CurrentDiceRoll.Dice.clear();
        return;
    }
}

void PlayersProvider::OnPlayersReceived(std::shared_ptr<std::vector<Models::Player>> players, int currentPlayerZone,
                                        Models::GameActionType currentAction) {
    players_ = std::move(players);
    currentPlayerZone_ = currentPlayerZone;
    // For other actions the getters already give the new seats, while the signal keeps those of
    // the last MOVE.
    if (currentAction != Models::GameActionType::MOVE) return;
    signal_.Players = players_;
    Publish();
}

}  // namespace TandrelRudivirod::Domain::Providers
