#pragma once

namespace sandbox {

class BackendServices;
class GameServer;
class PlayerRecords;

/// The calls with which clients learn what they can play: sizes of tables, and the rooms of each with their stakes. All
/// come from the tables of the game server, which decides alone who may sit down.
void AddTableOffers(BackendServices& services, GameServer& game, PlayerRecords& players);

}  // namespace sandbox
