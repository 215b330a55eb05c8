#pragma once

namespace sandbox {

class GameServer;

/// What players can achieve by playing, told to whoever looks at the wall of it.
void AddAchievements(GameServer& game);

}  // namespace sandbox
