#pragma once

#include <functional>

namespace sandbox {

struct Account;
class BackendServices;
class GameServer;
class Pets;

/// Each level that a player reaches brings coins, more energy for the pets, sometimes a new one, and what `reached` has
/// for them. With "sandbox_server levelup ACCOUNT" the player reaches the next one at once.
void AddLevels(BackendServices& services, GameServer& game, const Pets& pets,
               std::function<void(const Account& account)> reached);

}  // namespace sandbox
