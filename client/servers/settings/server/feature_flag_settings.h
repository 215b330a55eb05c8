#pragma once

#include <string>
#include <vector>

#include "client/servers/settings/server/feature.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

struct FeatureFlagSettingsChangedEvent : BaseSettingsChangedEvent<class FeatureFlagServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};
struct FeatureFlagUserSettingsChangedEvent : BaseSettingsChangedEvent<class FeatureFlagUserSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The features that the server knows. Ask IFeatureService, which also knows what was switched on this device.
class FeatureFlagServerSettings : public SettingsGroup<FeatureFlagServerSettings, FeatureFlagSettingsChangedEvent> {
public:
    const std::vector<Feature>& Features() const { return features_; }
    bool FeatureExists(const std::string& name) const { return FindFeature(features_, name); }
    bool IsEnabled(const std::string& name) const {
        const Feature* feature = FindFeature(features_, name);
        return feature && feature->Enabled();
    }

    static void Describe(ClassBuilder<FeatureFlagServerSettings>& type);

private:
    std::vector<Feature> features_;
};

/// Features that were switched by hand on this device; the administrator's tools do that. They never leave it.
class FeatureFlagUserSettings : public SettingsGroup<FeatureFlagUserSettings, FeatureFlagUserSettingsChangedEvent> {
public:
    bool FeatureExists(const std::string& name) const { return FindFeature(features_, name); }
    bool IsEnabled(const std::string& name) const {
        const Feature* feature = FindFeature(features_, name);
        return feature && feature->Enabled();
    }
    /// Nothing for a feature that the server doesn't know.
    void Enable(const std::string& name, bool value);
    void Clear();

    /// Drops what the server no longer knows.
    void Deserialize(const engine::Table& hash) override;

    static void Describe(ClassBuilder<FeatureFlagUserSettings>& type);

private:
    std::vector<Feature> features_;
};

}  // namespace KestrowLib::Settings
