/*
 * Answers whether a feature is on, asking the device's own switches first and then the server's,
 * and remembers the answers by name. PostInjection has to run before a synchronisation can clear
 * them.
 */
#include "client/servers/settings/server/feature_service.h"

#include "client/base/core/events/global_event_manager.h"
#include "client/servers/settings/i_settings_manager.h"
#include "client/servers/settings/server/feature_flag_settings.h"

namespace KestrowLib::Settings {

void FeatureService::PostInjection() { Events::GlobalEventManager::AddListener<&FeatureService::OnSyncComplete>(this); }

void FeatureService::OnSyncComplete(const SyncCompleteEvent& event) {
    // A failed synchronisation keeps the old answers.
    if (event.Success && event.State != SyncSettingsState::NotSyncing) answers_.clear();
}

bool FeatureService::IsEnabled(const std::string& name) {
    if (const auto known = answers_.find(name); known != answers_.end()) return known->second;
    const auto* user = FeatureFlagUserSettings::Instance();
    // An entry of the device counts even when it is off.
    if (user && user->FeatureExists(name)) return answers_[name] = user->IsEnabled(name);
    const auto& server = FeatureFlagServerSettings::Current();
    // An unknown name is off but is not remembered, so it is looked up again next time.
    return server.FeatureExists(name) && (answers_[name] = server.IsEnabled(name));
}

void FeatureService::Enable(const std::string& name, bool value) {
    if (auto* user = FeatureFlagUserSettings::Instance()) user->Enable(name, value);
    // Forgotten after the switch, so an answer stored during the change can't outlast it.
    answers_.erase(name);
}

void FeatureService::Reset() {
    if (auto* user = FeatureFlagUserSettings::Instance()) user->Clear();
    answers_.clear();
}

const std::vector<Feature>& FeatureService::Features() const { return FeatureFlagServerSettings::Current().Features(); }

}  // namespace KestrowLib::Settings
