#pragma once

#include "client/servers/settings/server/server_settings_definition.h"
#include "client/servers/settings/settings_manager.h"

namespace KestrowLib::Settings {

struct ServerSettingsSyncedEvent : Events::IManagedEvent {
    explicit ServerSettingsSyncedEvent(bool success) : Success(success) {}
    bool Success;
};

/// Owns the global properties. Once it is there, their groups hold what the device keeps of them.
class IServerSettingsManager : public ISettingsManager, public IOC::IService {
public:
    /// Asks the server for new ones, once at the start of the game. Calls back at the end, however it went: the groups
    /// can be used in any case. A SyncCompleteEvent and a ServerSettingsSyncedEvent tell how it went.
    void InitializeSettingsFromServer(engine::Delegate<void()> onInitialized = {});
};

/// A game with more groups gives it a definition of its own.
template <std::derived_from<ServerSettingsDefinition> TDefinition>
using ServerSettingsManager = SettingsManager<TDefinition, IServerSettingsManager>;

using DefaultServerSettingsManager = ServerSettingsManager<ServerSettingsDefinition>;

}  // namespace KestrowLib::Settings
