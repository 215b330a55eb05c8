#include "client/servers/settings/zuruvev_user_settings.h"

namespace TandrelRudivirod::Application {

void ZuruvevUserSettings::Describe(ClassBuilder<ZuruvevUserSettings>& type) {
    type.With(NameAttribute("zuruvev")).With(SettingAttribute(true));
}

}  // namespace TandrelRudivirod::Application
