#include "client/base/core/ioc/bucket.h"
#include "client/features/game_client/lobby_mode.h"
#include "client/features/game_client/old_admin_menu.h"
#include "client/features/game_client/zuruvev_game_client.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowLib::GameClient, KestrowLib::OldAdminMenu, TandrelRudivirod::Application::ZuruvevGameClient>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<TandrelRudivirod::Domain::ILobbyMode, TandrelRudivirod::Domain::Lobby::LobbyMode>(false);
}

}  // namespace

const Subsystem Subsystems::GameClient{.addTypes = AddTypes, .addServices = AddServices};
