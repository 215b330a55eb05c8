#include "client/settings/options/register_types.h"

#include "client/settings/options/audio_user_settings.h"
#include "client/settings/options/configurable_button.h"
#include "client/settings/options/game_settings_popup.h"
#include "client/settings/options/popup_configuration.h"
#include "client/settings/options/settings_corner_button.h"
#include "client/settings/options/settings_corner_menu_button.h"

void RegisterOptionsTypes() {
    using namespace TandrelRudivirod::Presentation;
    engine::TypeRegistry::Instance()
        .Add<KestrowLib::Settings::AudioUserSettings, ConfigurableButton, GameSettingsPopup, SettingsCornerButton,
             OptionsSwitch, PopupConfiguration, SettingsCornerMenuButton>();
}
