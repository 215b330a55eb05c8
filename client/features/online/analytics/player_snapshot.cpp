/*
 * Copies the player's progress out of the game client at one moment, so that an event can keep it
 * while the game goes on.
 */
#include "client/features/online/analytics/player_snapshot.h"

#include "client/features/game_client/game_client.h"

namespace Kestrow::SDK::Analytics {

PlayerSnapshot PlayerSnapshot::Take() {
    const auto* const client = KestrowLib::GameClient::Get();
    // Without a client all numbers are zero, the country is empty and both flags are false.
    if (!client) return {};
    const KestrowLib::UserVariables& player = *client->PlayerVariables();
    // Designated initializers must keep the order in which the header declares the fields; a new
    // field needs the same place in both.
    return {.Coins = player.Coins,
            .Credits = player.Credits,
            .Level = player.Level(),
            .Points = player.UserPoints(),
            .Games = player.GamesPlayed,
            .WonGames = player.GamesWon,
            .Trophies = player.Trophies,
            .League = player.TrophiesLeague,
            .Country = player.Country,
            .IsGuest = client->IsGuest(),
            .IsAdmin = client->IsPlayerAdmin()};
}

}  // namespace Kestrow::SDK::Analytics
