#pragma once

#include <vector>

#include "client/game_client/game_mode.h"

/// The modes among which players choose in the older popups. There is always one.
namespace KestrowLib::RoomModes {

/// Those that are enabled.
std::vector<GameMode> All();
/// Where the mode of this id stands in the list; the first one for an unknown id.
int IndexOf(const std::vector<GameMode>& modes, std::int32_t id);
/// The one after it, or before it; after the last comes the first.
int Step(const std::vector<GameMode>& modes, int index, int step);

/// That which the player chose last, see GameModes.
std::int32_t CurrentId();
void SetCurrentId(std::int32_t id);

/// For quick matches the player may have a mode of their own remembered, by its id.
inline constexpr char PLAYNOW_KEY[] = "lobby.playnow.remember";

}  // namespace KestrowLib::RoomModes
