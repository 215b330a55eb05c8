#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/bucket.h"
#include "client/base/core/neighbours/i_game_configuration_settings_provider.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/prefs_keeper.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/project/resource_settings.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/project/ui_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/project_settings_manager.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "client/servers/settings/records/vibration.h"
#include "client/servers/settings/runtime_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/server/engine_constants_service.h"
#include "client/servers/settings/server/feature_flag_settings.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/servers/settings/server/tandrel_rudivirod_server_settings_manager.h"
#include "client/servers/settings/zuruvev_user_settings.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

class GameConfigurationSettingsProvider : public KestrowLib::IGameConfigurationSettingsProvider {
public:
    std::string StaticContentServerUrl() const override {
        return KestrowLib::Settings::DefaultGameServerSettings::Current().Configuration.StaticContentServerUrl;
    }
};

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    using namespace KestrowLib::Settings;
    types.Add<ProjectSettings, ProjectSettingsRuntimeAsset>();
    types.Add<SceneSettings, BaseGameSettings, BackOfficeSettings, ResourceSettings, UISettings, DownloaderSettings,
              IoCSettings, BuildSettings, AnalyticsSettings, AdminMenuSettings>();
    types.Add<FeatureFlagUserSettings>();
    types.Add<Kestrow::SDK::Settings::Vibration::VibrationSettings>();
    types.Add<AudioUserSettings>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace KestrowLib;
    using namespace KestrowLib::Settings;
    using namespace TandrelRudivirod::Application;
    services.Add<IPrefsService, PrefsServiceAdapter>()
        .Add<IRuntimeSettingsProvider, RuntimeSettingsAdapter>()
        .Add<IProjectSettingsProvider, DefaultProjectSettingsProvider>()
        .Add<IProjectSettingsManager, DefaultProjectSettingsManager>()
        .Add<IUserSettingsProvider, DefaultUserSettingsProvider>()
        .Add<IUserSettingsManager, ZuruvevUserSettingsManager>(false)
        .Add<IServerSettingsProvider, DefaultServerSettingsProvider>()
        .Add<IServerSettingsManager, TandrelRudivirodServerSettingsManager>(false)
        .Add<IGameConfigurationSettingsProvider, GameConfigurationSettingsProvider>()
        .Add<IFeatureService, FeatureService>()
        .Add<IEngineConstantsService, ZuruvevEngineConstantsService>();
}

}  // namespace

const Subsystem Subsystems::Settings{.addTypes = AddTypes, .addServices = AddServices};
