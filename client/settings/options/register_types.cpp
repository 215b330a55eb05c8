#include "client/settings/options/register_types.h"

#include "client/settings/options/audio_user_settings.h"
#include "client/settings/options/configurable_button.h"
#include "client/settings/options/game_settings_popup.h"
#include "client/settings/options/popup_configuration.h"
#include "client/settings/options/settings_corner_button.h"
#include "client/settings/options/settings_corner_menu_button.h"

void RegisterOptionsTypes() {
    using namespace TandrelRudivirod::Presentation;
    auto& types = engine::TypeRegistry::Instance();
    types.Add(engine::TypeOf<KestrowLib::Settings::AudioUserSettings>());
    types.Add(engine::TypeOf<ConfigurableButton>());
    types.Add(engine::TypeOf<GameSettingsPopup>());
    types.Add(engine::TypeOf<SettingsCornerButton>());
    types.Add(engine::TypeOf<OptionsSwitch>());
    types.Add(engine::TypeOf<PopupConfiguration>());
    types.Add(engine::TypeOf<SettingsCornerMenuButton>());
}
