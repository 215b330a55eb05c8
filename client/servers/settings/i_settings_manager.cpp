#include "client/servers/settings/i_settings_manager.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/servers/settings/travel_blocks.h"

namespace KestrowLib {

using Events::GlobalEventManager;

void ISettingsManager::PostInjection() {
    settingsDefinition_ = CreateDefinition();
    settingsDefinition_->Initialize();
    settingsDefinition_->LoadDeviceSettings();
    TravelBlocks::Add(TravelBlocks::IsBlocked::Of<&ISettingsManager::IsTravelBlocked>(this));
    GlobalEventManager::QueueEvent(std::make_shared<SettingsManagerInitializedEvent>(this));
}

void ISettingsManager::SyncSettings(SyncSettingsState syncState, OnFinished onFinished,
                                    const engine::Table& overrideHash) {
    const OnFinished announce(*this, [this, syncState, onFinished](bool success) {
        GlobalEventManager::QueueEvent(std::make_shared<SyncCompleteEvent>(this, syncState, success));
        Kestrow::SDK::Extensions::SafeInvoke(onFinished, success);
    });
    settingsDefinition_->SyncSettings(syncState, announce, overrideHash);
}

}  // namespace KestrowLib
