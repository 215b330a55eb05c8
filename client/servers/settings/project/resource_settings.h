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

/// The paths of all files that came with the game. They are listed when somebody asks for them first, since that is a
/// walk through all folders.
class ResourceDatabase {
public:
    static const std::vector<std::string>& Resources();
    static void Clear();

private:
    std::vector<std::string> resources_;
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
    const std::vector<std::string>& Resources() const { return ResourceDatabase::Resources(); }

    /// Raised each time the file has filled the group: whoever redirects starts anew.
    static inline Kestrow::SDK::React::Event<const ResourceSettings&> OnLoaded;
    void Deserialize(const engine::Table& hash) override {
        ProjectSettingsGroup::Deserialize(hash);
        OnLoaded.Invoke(*this);
        ResourceDatabase::Clear();
    }

private:
    std::vector<PlatformVisibilitySetting> platformVisibility_;
};

}  // namespace KestrowLib::Settings
