/*
 * Adds the services around the server's settings to the container, each under the interface by
 * which others ask for it. It has to run before StartSettings, which resolves
 * IServerSettingsManager.
 */
#include "client/settings/server/register_services.h"

#include "client/core/ioc/bucket.h"
#include "client/core/neighbours/i_game_configuration_settings_provider.h"
#include "client/settings/server/default_game_server_settings.h"
#include "client/settings/server/engine_constants_service.h"
#include "client/settings/server/feature_service.h"
#include "client/settings/server/tandrel_rudivirod_server_settings_manager.h"

namespace {

// Lets code that knows only the interface read one value out of the server's settings.
class GameConfigurationSettingsProvider : public KestrowLib::IGameConfigurationSettingsProvider {
public:
    std::string StaticContentServerUrl() const override {
        // Looks up the current settings on every call and keeps nothing, so an address that
        // changes with a later sync is seen at the next call.
        return KestrowLib::Settings::DefaultGameServerSettings::Current().Configuration.StaticContentServerUrl;
    }
};

}  // namespace

void RegisterServerSettingsServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace KestrowLib::Settings;
    using namespace TandrelRudivirod::Application;
    services.Add<IServerSettingsProvider, DefaultServerSettingsProvider>()
        .Add<IServerSettingsManager, TandrelRudivirodServerSettingsManager>(false)
        .Add<KestrowLib::IGameConfigurationSettingsProvider, GameConfigurationSettingsProvider>()
        .Add<IFeatureService, FeatureService>()
        .Add<IEngineConstantsService, ZuruvevEngineConstantsService>();
}
