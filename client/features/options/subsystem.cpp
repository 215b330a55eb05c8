/*
 * Gathers what this feature gives to the program: the types to register and the service to start.
 * Nothing runs here; the constant at the end holds the two functions for whoever sets the
 * subsystems up.
 */
#include "client/features/options/configurable_button.h"
#include "client/features/options/game_settings_popup.h"
#include "client/features/options/menu_destinations.h"
#include "client/features/options/more_games.h"
#include "client/features/options/popup_configuration.h"
#include "client/features/options/screenshot_sharing.h"
#include "client/features/options/settings_corner_button.h"
#include "client/features/options/settings_corner_menu_button.h"
#include "client/features/options/vibration_handler.h"
#include "client/subsystems.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types.Add<PopupMoreGames, MoreGamesWidget, PopupShareScreenshot, WidgetButtonScreenshot>();
    using namespace TandrelRudivirod::Presentation;
    // OptionsPopup is left out: its Outro is pure virtual, so no object of it can be created, only
    // of classes that implement it.
    types.Add<ConfigurableButton, GameSettingsPopup, SettingsCornerButton, OptionsSwitch, PopupConfiguration,
              SettingsCornerMenuButton, VibrationHandler>();
}

void StartServices() { KestrowLib::MenuDestinations::Start(); }

}  // namespace

const Subsystem Subsystems::Options{.addTypes = AddTypes, .startServices = StartServices};
