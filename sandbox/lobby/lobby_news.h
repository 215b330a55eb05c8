#pragma once

namespace sandbox {

class GameServer;

/// What older lobbies ask for besides tables. Much of it this server doesn't have, and says so.
void AddLobbyNews(GameServer& game);

}  // namespace sandbox
