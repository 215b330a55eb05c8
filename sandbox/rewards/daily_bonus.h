#pragma once

namespace sandbox {

class Friendships;
class GameServer;
class Payouts;
class PlayerRecords;

/// The present of the day: seven of them in a row, each once a day, with a little more for every friend. Whoever misses
/// a day begins again.
void AddDailyBonus(GameServer& game, PlayerRecords& players, Payouts& payouts, Friendships& ties);

}  // namespace sandbox
