#pragma once

namespace sandbox {

class BackendServices;
class GameServer;

/// "sandbox_server levelup ACCOUNT": the player reaches the next level, and gets the coins that come with it.
void AddLevels(BackendServices& services, GameServer& game);

}  // namespace sandbox
