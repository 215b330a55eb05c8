/*
 * Lists the enabled modes and does the arithmetic for moving through them, while the id of the
 * current mode is kept by the game client.
 */
#include "client/rooms/room_modes.h"

#include <algorithm>

#include "client/game_client/game_client.h"

namespace KestrowLib::RoomModes {

std::vector<GameMode> All() {
    std::vector<GameMode> modes;
    for (const auto& mode : GameClient::Get()->Modes().All())
        if (mode->Enabled) modes.push_back(*mode);
    // One default mode stands in, so that index 0 exists and Step never divides by zero.
    if (modes.empty()) modes.emplace_back();
    return modes;
}

int IndexOf(const std::vector<GameMode>& modes, std::int32_t id) {
    const auto found = std::ranges::find(modes, id, &GameMode::Id);
    return found == modes.end() ? 0 : int(found - modes.begin());
}

int Step(const std::vector<GameMode>& modes, int index, int step) {
    const int count = int(modes.size());
    // A negative remainder stays negative in C++: with 3 modes, one step back from place 0 gives
    // -1, then 2.
    return ((index + step) % count + count) % count;
}

std::int32_t CurrentId() { return GameClient::Get()->Modes().CurrentGameModeId(); }
void SetCurrentId(std::int32_t id) { GameClient::Get()->Modes().SetCurrentGameModeId(id); }

}  // namespace KestrowLib::RoomModes
