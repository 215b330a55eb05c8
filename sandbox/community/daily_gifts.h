#pragma once

namespace sandbox {

class BackendServices;
class Friendships;
class GameServer;
class Gifts;
class PlayerRecords;

/// Friends give each other presents: each one a day, and so many of them. They wait among the other gifts.
void AddDailyGifts(BackendServices& services, GameServer& game, PlayerRecords& players, Friendships& ties,
                   Gifts& gifts);

}  // namespace sandbox
