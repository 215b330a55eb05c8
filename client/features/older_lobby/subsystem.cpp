#include "client/features/older_lobby/lobby_buttons.h"
#include "client/features/older_lobby/new_lobby_widget.h"
#include "client/features/older_lobby/user_economy_info_widget.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<GenericLobbyButton, LobbyButtonsManager, LobbyMenuMetroButton, LobbyUserAvatarWidget, NewLobbyWidget,
              UserEconomyInfoWidget>();
}

}  // namespace

const Subsystem Subsystems::OlderLobby{.addTypes = AddTypes};
