#include "client/servers/settings/project_settings_manager.h"

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/util/collections/merge_utils.h"
#include "client/base/util/collections/utils.h"
#include "client/servers/settings/project/project_settings_group.h"
#include "client/servers/settings/settings_constants.h"

namespace KestrowLib {

using Kestrow::SDK::Extensions::HashtableExtensions::GetOrDefault;

void DefaultProjectSettingsProvider::Load(OnFinished onFinished) {
    const auto settings = SettingsConstants::LoadHash("settings/project");
    onFinished(settings.has_value(), settings.value_or(engine::Table()));
}

void ProjectSettingsDefinition::Describe(engine::ClassBuilder<ProjectSettingsDefinition>& type) {
    type.Inject(&ProjectSettingsDefinition::provider_);
}

void ProjectSettingsDefinition::InitializeSettings() {
    for (const engine::Type* group : Utils::FindClassesOfType<KestrowLib::Settings::IProjectSettings>())
        RegisterSettingsGroup(*group);
}

void ProjectSettingsDefinition::StartSync(SyncSettingsState, OnFinished onFinished, const engine::Table& overrideHash) {
    provider_->Load({*this, [=, this](bool success, const engine::Table& settings) {
                         if (success)
                             LoadSettingsFromHash(
                                 MergeUtils::DeepMerge(settings, overrideHash, MergeUtils::ArrayCombineOptions));
                         onFinished(success);
                     }});
}

void ProjectSettingsDefinition::LoadSettingsFromHash(const engine::Table& hash) {
    if (hash.IsEmpty()) return;
    for (const auto& group : Settings()) group->Deserialize(GetOrDefault<engine::Table>(hash, group->Name()));
}

void ProjectSettingsMetaData::Describe(ClassBuilder<ProjectSettingsMetaData>& type) {
    type.With(NameAttribute("metadata"));
}

}  // namespace KestrowLib
