/*
 * Creates the definition of a section, loads its stored copy and announces the end of each
 * synchronisation as an event. While a complete one runs, it also holds back travel for a limited
 * time.
 */
#include "client/servers/settings/i_settings_manager.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/servers/settings/travel_blocks.h"
#include "engine/app/application.h"

namespace KestrowLib {

using Events::GlobalEventManager;

namespace {

// In seconds: a synchronisation begun at 100 stops blocking at 105, even if it is still running.
constexpr double LongestBlock = 5;

}  // namespace

void ISettingsManager::PostInjection() {
    // The definition must exist before the travel block is added, because IsTravelBlocked reads it
    // without a check.
    settingsDefinition_ = CreateDefinition();
    settingsDefinition_->Initialize();
    settingsDefinition_->LoadDeviceSettings();
    TravelBlocks::Add(TravelBlocks::IsBlocked::Of<&ISettingsManager::IsTravelBlocked>(this));
    GlobalEventManager::QueueEvent(std::make_shared<SettingsManagerInitializedEvent>(this));
}

void ISettingsManager::SyncSettings(SyncSettingsState syncState, OnFinished onFinished,
                                    const engine::Table& overrideHash) {
    const OnFinished announce(*this, [this, syncState, onFinished](bool success) {
        // The event is queued before the callback runs, also when the definition refuses the
        // request.
        GlobalEventManager::QueueEvent(std::make_shared<SyncCompleteEvent>(this, syncState, success));
        Kestrow::SDK::Extensions::SafeInvoke(onFinished, success);
    });
    if (syncState == SyncSettingsState::CompleteSync) blockedUntil_ = engine::GameSeconds() + LongestBlock;
    settingsDefinition_->SyncSettings(syncState, announce, overrideHash);
}

bool ISettingsManager::IsTravelBlocked() const {
    return settingsDefinition_->SyncState() == SyncSettingsState::CompleteSync && engine::GameSeconds() < blockedUntil_;
}

}  // namespace KestrowLib
