#pragma once

namespace sandbox {

class GameServer;
class Payouts;
class PlayerRecords;

/// What players do outside of matches, and what that is worth once a day: a story for their social network, and the
/// gift of the day.
void AddRewardActions(GameServer& game, PlayerRecords& players, Payouts& payouts);

}  // namespace sandbox
