#pragma once

namespace sandbox {

class GameServer;

/// What administrators ask of the game server for themselves: to begin anew. Their line is cut then.
void AddAdministration(GameServer& game);

}  // namespace sandbox
