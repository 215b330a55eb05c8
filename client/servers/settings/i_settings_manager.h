#pragma once

#include "client/base/core/events/managed_event.h"
#include "client/base/core/ioc/service.h"
#include "client/servers/settings/i_settings_definition.h"

namespace KestrowLib {

/// The service behind a section of the settings. Make one from SettingsManager.
class ISettingsManager : public IOC::IPostInjectionHook {
public:
    using OnFinished = ISettingsDefinition::OnFinished;

    /// See ISettingsDefinition::SyncSettings. A SyncCompleteEvent follows each end, that of a refused one too.
    void SyncSettings(SyncSettingsState syncState, OnFinished onFinished = {}, const engine::Table& overrideHash = {});
    void LoadLocalSettings() { settingsDefinition_->LoadDeviceSettings(); }
    engine::Table Values() const { return settingsDefinition_->Values(); }
    void SetToDefaults(bool wipe) { settingsDefinition_->SetToDefault(wipe); }

    /// Loads the copy on this device: the settings can be used from here on.
    void PostInjection() override;

protected:
    virtual std::shared_ptr<ISettingsDefinition> CreateDefinition() const = 0;
    ISettingsDefinition& Definition() const { return *settingsDefinition_; }

private:
    /// Nobody leaves a scene with half of the settings, as long as they come soon.
    bool IsTravelBlocked() const;

    std::shared_ptr<ISettingsDefinition> settingsDefinition_;
    double blockedUntil_ = 0;  ///< in game time
};

struct SettingsManagerEvent : Events::IManagedEvent {
    explicit SettingsManagerEvent(ISettingsManager* manager) : Manager(manager) {}
    engine::Ref<ISettingsManager> Manager;
};
/// The manager has loaded the copy on this device.
struct SettingsManagerInitializedEvent : SettingsManagerEvent {
    using SettingsManagerEvent::SettingsManagerEvent;
};
/// A synchronisation that the manager started has ended.
struct SyncCompleteEvent : SettingsManagerEvent {
    SyncCompleteEvent(ISettingsManager* manager, SyncSettingsState state, bool success)
        : SettingsManagerEvent(manager), State(state), Success(success) {}
    SyncSettingsState State;
    bool Success;
};

}  // namespace KestrowLib
