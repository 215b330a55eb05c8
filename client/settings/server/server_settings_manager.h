#pragma once

#include "client/core/events/global_event_manager.h"
#include "client/settings/server/server_settings_definition.h"
#include "client/settings/settings_manager.h"

namespace KestrowLib::Settings {

struct ServerSettingsSyncedEvent : Events::IManagedEvent {
    explicit ServerSettingsSyncedEvent(bool success) : Success(success) {}
    bool Success;
};

/// Owns the global properties. Once it is there, their groups hold what the device keeps of them.
class IServerSettingsManager : public IOC::IService {
public:
    /// Asks the server for new ones, once at the start of the game. Calls back at the end, however it went: the groups
    /// can be used in any case. A SyncCompleteEvent and a ServerSettingsSyncedEvent tell how it went.
    virtual void InitializeSettingsFromServer(engine::Delegate<void()> onInitialized = {}) = 0;
};

template <std::derived_from<ServerSettingsDefinition> TDefinition>
class ServerSettingsManager : public SettingsManager<TDefinition>, public IServerSettingsManager {
public:
    void InitializeSettingsFromServer(engine::Delegate<void()> onInitialized) override {
        this->SyncSettings(SyncSettingsState::CompleteSync, {*this, [onInitialized](bool success) {
                                                                 Announce(success);
                                                                 onInitialized();
                                                             }});
    }

private:
    static void Announce(bool success) {
        Events::GlobalEventManager::QueueEvent(std::make_shared<ServerSettingsSyncedEvent>(success));
    }
};

class DefaultServerSettingsManager : public ServerSettingsManager<ServerSettingsDefinition> {};

}  // namespace KestrowLib::Settings
