#pragma once

namespace sandbox {

class BackendServices;
class GameServer;
class PlayerRecords;

/// Remembers the last matches of each player, and tells them to the client.
void AddPastMatches(BackendServices& services, GameServer& game, PlayerRecords& players);

}  // namespace sandbox
