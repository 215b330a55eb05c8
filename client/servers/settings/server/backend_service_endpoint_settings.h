/*
 * Holds the backend's endpoints as one table and offers it through IBackendEndpoints. Initialize
 * makes the group the current source of endpoints, and Deserialize then replaces what it holds.
 */
#pragma once

#include "client/base/core/neighbours/i_backend_endpoints.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

struct BackendServiceEndpointSettingsChangedEvent : BaseSettingsChangedEvent<class BackendServiceEndpointSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// Where the services of the backend are. The whole table of the group is theirs.
class BackendServiceEndpointSettings
    : public SettingsGroup<BackendServiceEndpointSettings, BackendServiceEndpointSettingsChangedEvent>,
      public IBackendEndpoints {
public:
    using SettingsGroup::Current;

    engine::Table Endpoints() const override { return endpoints_; }
    void SetEndpoints(engine::Table endpoints) { endpoints_ = std::move(endpoints); }

    ISettingsGroup& Initialize(ISettingsDefinition& definition) override {
        // Comes first, so this object is already current while the base initializes.
        IBackendEndpoints::SetCurrent(this);
        return SettingsGroup::Initialize(definition);
    }
    // Doesn't call the base: there are no fields to fill, and entries missing from the new table
    // are gone.
    void Deserialize(const engine::Table& hash) override { SetEndpoints(hash); }
    // Without described fields there are no defaults to leave out.
    engine::Table Serialize(bool /*withDefaults*/) const override { return endpoints_; }

    static void Describe(ClassBuilder<BackendServiceEndpointSettings>& type);

private:
    engine::Table endpoints_;
};

}  // namespace KestrowLib::Settings
