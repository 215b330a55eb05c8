#include "client/servers/net/records/game_mode.h"

#include <stdexcept>
#include <utility>

namespace TandrelRudivirod::Domain::GameFramework {
namespace {

constexpr std::pair<GameMode, std::string_view> ServerNames[] = {{GameMode::Ludo, "tandrelLudo"},
                                                                 {GameMode::Rudivirod, "tandrelRudivirod"}};

}  // namespace

std::vector<engine::EnumValue> EnumNames(GameMode*) {
    return {{"Ludo", int(GameMode::Ludo)}, {"Rudivirod", int(GameMode::Rudivirod)}};
}

GameMode GameModeHelper::GetGameModeFromString(std::string_view gameMode) {
    for (const auto& [mode, name] : ServerNames) {
        if (name == gameMode) return mode;
    }
    throw std::out_of_range("gameMode: " + std::string(gameMode));
}

std::string GameModeHelper::GetModeExtensionRequest(GameMode mode) {
    for (const auto& [known, name] : ServerNames) {
        if (known == mode) return std::string(name);
    }
    throw std::out_of_range("mode: " + std::to_string(int(mode)));
}

}  // namespace TandrelRudivirod::Domain::GameFramework
