#include "client/settings/options/register_types.h"

#include "client/settings/options/audio_user_settings.h"
#include "client/settings/options/game_settings_popup.h"
#include "client/settings/options/options_button.h"

void RegisterOptionsTypes() {
    auto& types = engine::TypeRegistry::Instance();
    types.Add(engine::TypeOf<KestrowLib::Settings::AudioUserSettings>());
    types.Add(engine::TypeOf<TandrelRudivirod::Presentation::GameSettingsPopup>());
    types.Add(engine::TypeOf<TandrelRudivirod::Presentation::OptionsButton>());
    types.Add(engine::TypeOf<TandrelRudivirod::Presentation::OptionsSwitch>());
}
