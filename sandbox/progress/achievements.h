#pragma once

#include <string>

namespace sandbox {

class GameServer;
class PlayerRecords;

/// What players can achieve by playing, as sandbox/data/achievements.json has it: told to whoever looks at the wall of
/// it, and to those who have just reached something.
void AddAchievements(GameServer& game, PlayerRecords& players, std::string file);

}  // namespace sandbox
