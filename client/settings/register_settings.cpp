/*
 * Makes the settings known to the rest of the program and then starts them. The work has three
 * steps that build on each other: the types go into the engine's registry, the services go into
 * the container under their interfaces, and StartSettings then resolves the managers from that
 * container. StartSettings also resolves the server settings manager, which
 * RegisterServerSettingsServices adds, so that has to be called before it too.
 */
#include "client/settings/register_settings.h"

#include "client/core/ioc/active_container.h"
#include "client/settings/prefs.h"
#include "client/settings/prefs_keeper.h"
#include "client/settings/project/base_game_settings.h"
#include "client/settings/project/build_time_settings.h"
#include "client/settings/project/resource_settings.h"
#include "client/settings/project/scene_settings.h"
#include "client/settings/project/ui_settings.h"
#include "client/settings/project_settings.h"
#include "client/settings/project_settings_manager.h"
#include "client/settings/runtime_settings.h"
#include "client/settings/server/feature_flag_settings.h"
#include "client/settings/server/server_settings_manager.h"
#include "client/settings/zuruvev_user_settings.h"

namespace KestrowLib {

void RegisterSettingsTypes() {
    using namespace Settings;
    auto& types = engine::TypeRegistry::Instance();
    types.Add<ProjectSettings, ProjectSettingsRuntimeAsset>();
    types.Add<SceneSettings, BaseGameSettings, BackOfficeSettings, ResourceSettings, UISettings, DownloaderSettings,
              IoCSettings, BuildSettings, AnalyticsSettings, AdminMenuSettings>();
    types.Add<FeatureFlagUserSettings>();
}

void RegisterSettingsServices(IOC::BucketBuilder& services) {
    services.Add<IPrefsService, PrefsServiceAdapter>()
        .Add<IRuntimeSettingsProvider, RuntimeSettingsAdapter>()
        .Add<IProjectSettingsProvider, DefaultProjectSettingsProvider>()
        .Add<IProjectSettingsManager, DefaultProjectSettingsManager>()
        .Add<IUserSettingsProvider, DefaultUserSettingsProvider>()
        .Add<IUserSettingsManager, TandrelRudivirod::Application::ZuruvevUserSettingsManager>(false);
}

// The project settings are initialized first, ahead of the preferences and of the managers for
// server and user settings. The last two managers are resolved and not used further: being created
// is what counts.
void StartSettings() {
    IOC::ActiveContainer::Resolve<IProjectSettingsManager>()->InitializeSettings();
    Prefs::Init();
    PrefsKeeper::Instance();
    // The copies on this device hold until a server says more; the player's wait for the login.
    IOC::ActiveContainer::Resolve<Settings::IServerSettingsManager>({}, false);
    // IUserSettingsManager starts to listen for logins in PostInjection, so it has to exist before
    // the first login is announced.
    IOC::ActiveContainer::Resolve<IUserSettingsManager>({}, false);
}

}  // namespace KestrowLib
