#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "engine/types/type.h"

namespace Kestrow::SDK::Scenes {

/// What sort of screen a scene is. The values are flags: an entry scene counts as a login scene, too.
enum class SceneType : std::int32_t {
    None = 0,
    Login = 1,
    Lobby = 2,
    Game = 4,
    Entry = 9,
    Test = std::numeric_limits<std::int32_t>::min()
};

inline std::vector<engine::EnumValue> EnumNames(SceneType*) {
    return {{"None", 0}, {"Login", 1}, {"Lobby", 2},
            {"Game", 4}, {"Entry", 9}, {"Test", std::numeric_limits<std::int32_t>::min()}};
}

/// All that makes up the asked type belongs to this one.
constexpr bool Includes(SceneType type, SceneType asked) {
    return (std::int32_t(type) & std::int32_t(asked)) == std::int32_t(asked);
}

/// The part of a scene that the shared libraries know.
class IScene {
public:
    virtual ~IScene() = default;
    virtual SceneType GetSceneType() const = 0;
    bool IsLobby() const { return Includes(GetSceneType(), SceneType::Lobby); }
    bool IsGame() const { return Includes(GetSceneType(), SceneType::Game); }
};

}  // namespace Kestrow::SDK::Scenes
