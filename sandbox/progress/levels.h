#pragma once

#include <functional>

namespace sandbox {

struct Account;
class BackendServices;
class GameServer;

/// "sandbox_server levelup ACCOUNT": the player reaches the next level, and gets the coins that come with it, and
/// what `reached` has for them.
void AddLevels(BackendServices& services, GameServer& game, std::function<void(const Account& account)> reached);

}  // namespace sandbox
