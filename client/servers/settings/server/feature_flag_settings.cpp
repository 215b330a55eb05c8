/*
 * Keeps the features switched on this device in step with those the server knows. Both groups use
 * the name "feature_flags" and the same record, but hold separate lists.
 */
#include "client/servers/settings/server/feature_flag_settings.h"

namespace KestrowLib::Settings {

void FeatureFlagUserSettings::Describe(ClassBuilder<FeatureFlagUserSettings>& type) {
    type.With(NameAttribute("feature_flags"))
        .With(SettingAttribute())
        .Field("features", &FeatureFlagUserSettings::features_);
}

void FeatureFlagUserSettings::Enable(const std::string& name, bool value) {
    if (Feature* feature = FindFeature(features_, name)) {
        // Compares the answer for this player, so a switch that changes nothing sends no
        // notification.
        if (feature->Enabled() == value) return;
        feature->SetEnabled(value);
    } else {
        // Only a new entry is checked against the server's list.
        if (!FeatureFlagServerSettings::Current().FeatureExists(name)) return;
        features_.emplace_back(name, value);
    }
    NotifyPropertyChanged("features");
}

void FeatureFlagUserSettings::Clear() {
    if (features_.empty()) return;
    features_.clear();
    NotifyPropertyChanged("features");
}

void FeatureFlagUserSettings::Deserialize(const engine::Table& hash) {
    SettingsGroup::Deserialize(hash);
    const auto* server = FeatureFlagServerSettings::Instance();
    // With no server group there is nothing to compare with, so all entries stay.
    if (!server) return;
    const auto isUnknown = [&](const Feature& feature) { return !server->FeatureExists(feature.FeatureName()); };
    // Marked dirty only if something was dropped, as the list then differs from what was loaded.
    if (std::erase_if(features_, isUnknown) > 0) SetIsDirty(true);
}

void FeatureFlagServerSettings::Describe(ClassBuilder<FeatureFlagServerSettings>& type) {
    type.With(NameAttribute("feature_flags"))
        .With(SettingAttribute())
        .Field("features", &FeatureFlagServerSettings::features_);
}

}  // namespace KestrowLib::Settings
