#pragma once

#include <string>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/servers/settings/environment.h"
#include "client/servers/settings/project/project_settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// A packaged resource, or a folder of them, that lies elsewhere in this game.
struct ResourceRedirector : Record<ResourceRedirector> {
    static void Describe(ClassBuilder<ResourceRedirector>& type);
    std::string Original, Redirector;
};

/// A resource that only some platforms have. Kept for the tools that write the file.
struct PlatformVisibilitySetting : Record<PlatformVisibilitySetting> {
    static void Describe(ClassBuilder<PlatformVisibilitySetting>& type);
    std::string Path;
    std::vector<Environment> Platforms;
};

class ResourceSettings;
struct ResourceSettingsChangedEvent : BaseSettingsChangedEvent<ResourceSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// Where this game's resources lie.
class ResourceSettings : public ProjectSettingsGroup<ResourceSettings, ResourceSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<ResourceSettings>& type);

    std::vector<ResourceRedirector> Redirectors;

    /// Raised each time the file has filled the group: whoever redirects starts anew.
    static inline Kestrow::SDK::React::Event<const ResourceSettings&> OnLoaded;
    void Deserialize(const engine::Table& hash) override {
        ProjectSettingsGroup::Deserialize(hash);
        OnLoaded.Invoke(*this);
    }

private:
    std::vector<PlatformVisibilitySetting> platformVisibility_;
};

}  // namespace KestrowLib::Settings
