#pragma once

#include <string>
#include <vector>

#include "client/settings/server/game_modes_settings.h"

/// The modes that the server offers, in which a room can be made or joined. There is always one.
namespace KestrowLib::RoomModes {

using Mode = Settings::GameModeHash;

std::vector<Mode> All();
/// Where the mode of this id stands in the list; the first one for an unknown id.
int IndexOf(const std::vector<Mode>& modes, std::int32_t id);
/// The one after it, or before it; after the last comes the first.
int Step(const std::vector<Mode>& modes, int index, int step);

/// That which the player chose last, kept from run to run.
std::int32_t CurrentId();
void SetCurrentId(std::int32_t id);

/// For quick matches the player may have a mode of their own remembered, by its id.
inline constexpr char PLAYNOW_KEY[] = "lobby.playnow.remember";

}  // namespace KestrowLib::RoomModes
