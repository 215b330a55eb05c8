#include "client/lobby/footer.h"
#include "client/lobby/lobby_scene_listener.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation;
    types.Add<FooterTabButton, FooterLobbyController, FooterMenu, FooterManager, LobbySceneListener>();
}

}  // namespace

const Subsystem Subsystems::Lobby{.addTypes = AddTypes};
