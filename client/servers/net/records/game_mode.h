#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/types/type.h"

namespace TandrelRudivirod::Domain::GameFramework {

/// The rules that a match is played by.
enum class GameMode { Ludo, Rudivirod };

std::vector<engine::EnumValue> EnumNames(GameMode*);

/// The names by which the game server knows them. Both throw a std::out_of_range for anything else.
struct GameModeHelper {
    static GameMode GetGameModeFromString(std::string_view gameMode);
    static std::string GetModeExtensionRequest(GameMode mode);
};

}  // namespace TandrelRudivirod::Domain::GameFramework
