#include "client/match/register_types.h"

#include "client/match/composition/game_mode_prefabs_loader.h"

void RegisterMatchTypes() {
    engine::TypeRegistry::Instance().Add(
        engine::TypeOf<TandrelRudivirod::Domain::GameFramework::GameModePrefabsLoader>());
}
