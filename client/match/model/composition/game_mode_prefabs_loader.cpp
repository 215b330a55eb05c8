/*
 * Fills a scene with the templates listed for the selected game. The lists come in through the
 * described fields, the selection through the injected loader, and Load brings the two together,
 * either at the start or when somebody calls it.
 */
#include "client/match/model/composition/game_mode_prefabs_loader.h"

#include <algorithm>

#include "client/base/core/ioc/active_container.h"
#include "client/base/util/collections/enum_extensions.h"
#include "engine/scene/scene_reader.h"

namespace TandrelRudivirod::Domain::GameFramework {

GameModeNotRegisteredException::GameModeNotRegisteredException(GameMode mode)
    : EngineException("Game mode " + Kestrow::SDK::Extensions::EnumExtensions::ToString(mode) +
                      " has not been registered") {}

void GameModePrefabsLoader::Describe(engine::ClassBuilder<GameModePrefabsLoader>& type) {
    type.Base<Actor>()
        .Field("loadOnStart", &GameModePrefabsLoader::loadOnStart_)
        .Field("prefabs", &GameModePrefabsLoader::prefabs_)
        .Inject(&GameModePrefabsLoader::modes_);
}

void GameModePrefabsLoader::OnStart() {
    Actor::OnStart();
    // Off by default; without it the scene stays as it is until Load is called from elsewhere.
    if (loadOnStart_) Load();
}

// Nothing remembers an earlier call, so each one instantiates the whole list again.
void GameModePrefabsLoader::Load() {
    const GameMode selected = modes_->SelectedGameMode();
    // The first entry for a mode wins, and a second one for the same mode is never looked at.
    const auto found = std::find_if(prefabs_.begin(), prefabs_.end(),
                                    [&](const GameModePrefabs& prefabs) { return prefabs.GameMode == selected; });
    // Thrown before the first template is instantiated, so a missing entry leaves nothing half
    // built.
    if (found == prefabs_.end()) throw GameModeNotRegisteredException(selected);
    for (const std::string& prefab : found->Prefabs)
        KestrowLib::IOC::ActiveContainer::Instantiate(engine::LoadTemplate(prefab));
}

void GameModePrefabs::Describe(engine::ClassBuilder<GameModePrefabs>& type) {
    type.Field("gameMode", &GameModePrefabs::GameMode).Field("prefabs", &GameModePrefabs::Prefabs);
}

}  // namespace TandrelRudivirod::Domain::GameFramework
