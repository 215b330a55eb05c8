#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/features/online/analytics/analytics_events.h"
#include "client/features/online/providers/attribution_library.h"
#include "client/servers/settings/project/project_settings_group.h"

namespace KestrowLib::Settings {

/// "Attribution" in the project's settings: the key by which the attribution service knows the makers of the build.
class AttributionBuildSettings
    : public ProjectSettingsGroup<AttributionBuildSettings, NoopChangedEvent<AttributionBuildSettings>> {
public:
    static void Describe(ClassBuilder<AttributionBuildSettings>& type);
    std::string DeveloperKey;
};

}  // namespace KestrowLib::Settings

namespace Kestrow::SDK::Analytics::Attribution {

/// Tells the attribution service which account came of an installation, and whom the player invites. What the player
/// does in the game is none of its business.
class AttributionProvider : public IAnalyticProvider, public virtual engine::Tracked {
public:
    /// Starts the library, if the server names the app at the service.
    void Init();

private:
    void Start();
    void OnLogin();
    void OnToken(const std::string& token) { library_->UpdateUninstallToken(token); }
    void OnFriendsInvited(int count);

    KestrowLib::IOC::ServiceBridge<IAttributionLibrary> library_;
    AttributionCallbacks callbacks_;
    bool started_ = false;
    std::int64_t prevId_ = 0;  ///< the account that the library knows
};

}  // namespace Kestrow::SDK::Analytics::Attribution
