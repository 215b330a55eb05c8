#include "client/servers/settings/server/server_settings_manager.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/callback_extensions.h"

namespace KestrowLib::Settings {

void IServerSettingsManager::InitializeSettingsFromServer(engine::Delegate<void()> onInitialized) {
    const auto onSynced = [onInitialized](bool success) {
        Events::GlobalEventManager::QueueEvent(std::make_shared<ServerSettingsSyncedEvent>(success));
        Kestrow::SDK::Extensions::SafeInvoke(onInitialized);
    };
    SyncSettings(SyncSettingsState::CompleteSync, {*this, onSynced});
}

}  // namespace KestrowLib::Settings
