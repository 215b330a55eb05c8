#include "client/servers/settings/server/tandrel_rudivirod_server_settings_manager.h"

#include "client/servers/settings/server/room_settings.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_settings.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_tutorial_settings.h"

namespace TandrelRudivirod::Application {

void TandrelRudivirodServerSettingsDefinition::InitializeSettings() {
    ServerSettingsDefinition::InitializeSettings();
    RegisterSettingsGroup<Domain::TandrelRudivirodGameSettings>();
    RegisterSettingsGroup<Domain::TandrelRudivirodGameTutorialSettings>();
    RegisterSettingsGroup<Domain::RoomSettings>();
}

}  // namespace TandrelRudivirod::Application
