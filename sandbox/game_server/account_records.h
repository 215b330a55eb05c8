#pragma once

#include <cstdint>
#include <string>

#include "engine/net/game_server_object.h"
#include "sandbox/game_server/accounts.h"

namespace sandbox {

/// The variables that everybody in a room sees of a user. Bots have them too.
engine::GameServerObject PublicVariables(std::int64_t accountId, const std::string& avatar,
                                         const engine::GameServerArray& benefits = {});

/// What the lobby tells of a player. Clients take it only when the version has grown.
engine::GameServerObject Profile(const Account& account, const WeekOfPlayer& week, std::int32_t userId,
                                 const std::string& zone, std::int64_t version);
/// The "currencyUpdates" of a profile: what the player has of the game's own currencies.
engine::GameServerArray Balances(const Account& account);

}  // namespace sandbox
