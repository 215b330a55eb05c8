#pragma once

#include <string>
#include <vector>

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/match/model/composition/i_game_mode_loader.h"

namespace TandrelRudivirod::Domain::GameFramework {

class GameModeNotRegisteredException : public engine::EngineException {
public:
    explicit GameModeNotRegisteredException(GameMode mode);
};

/// The templates of what only one of the games has in its scene.
struct GameModePrefabs {
    static void Describe(engine::ClassBuilder<GameModePrefabs>& type);

    GameFramework::GameMode GameMode = GameFramework::GameMode::Rudivirod;
    std::vector<std::string> Prefabs;
};

/// Adds to the game scene what the selected game has of its own.
class GameModePrefabsLoader : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<GameModePrefabsLoader>& type);

    /// Throws a GameModeNotRegisteredException when the selected game isn't listed.
    void Load();

protected:
    void OnStart() override;

private:
    bool loadOnStart_ = false;
    std::vector<GameModePrefabs> prefabs_;
    KestrowLib::IOC::ServiceBridge<IGameModeLoader> modes_;
};

}  // namespace TandrelRudivirod::Domain::GameFramework
