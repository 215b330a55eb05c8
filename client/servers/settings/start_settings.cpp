#include "client/servers/settings/start_settings.h"

#include "client/base/core/ioc/active_container.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/prefs_keeper.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/servers/settings/zuruvev_user_settings.h"

namespace KestrowLib {

void StartSettings() {
    Prefs::Init();
    PrefsKeeper::Instance();
    // The copies on this device hold until a server says more; the player's wait for the login.
    IOC::ActiveContainer::Resolve<Settings::IServerSettingsManager>({}, false);
    IOC::ActiveContainer::Resolve<IUserSettingsManager>({}, false);
}

}  // namespace KestrowLib
