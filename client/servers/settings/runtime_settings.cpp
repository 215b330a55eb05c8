/*
 * Describes the asset that carries the game's identity, and answers runtime queries through an
 * adapter. The adapter keeps no values of its own: each call goes on to ProjectSettings.
 */
#include "client/servers/settings/runtime_settings.h"

#include "client/servers/settings/project_settings.h"

namespace KestrowLib {

void ProjectSettingsRuntimeAsset::Describe(engine::ClassBuilder<ProjectSettingsRuntimeAsset>& type) {
    using Self = ProjectSettingsRuntimeAsset;
    // "version" fills only the text. The parsed version_ has no field, because OnAwake builds it
    // from that text.
    type.Base<engine::DataAsset>()
        .Field("environment", &Self::environment_)
        .Field("backOfficeEnvironment", &Self::backOfficeEnvironment_)
        .Field("gameName", &Self::gameName_)
        .Field("gameId", &Self::gameId_)
        .Field("version", &Self::versionText_)
        .Field("gameVersion", &Self::gameVersion_)
        .Field("versionCode", &Self::versionCode_)
        .Field("bundleIdentifier", &Self::bundleIdentifier_);
}

Environment RuntimeSettingsAdapter::Environment() const { return ProjectSettings::Environment(); }
std::string RuntimeSettingsAdapter::EnvironmentLabel() const { return ProjectSettings::GetEnvironmentLabel(); }
// Asks ProjectSettings and not the asset, whose value is only the one from the build.
BackOfficeEnvironment RuntimeSettingsAdapter::BackOfficeEnvironment() const {
    return ProjectSettings::GetBackOfficeEnvironment();
}
std::string RuntimeSettingsAdapter::GameName() const { return ProjectSettings::GetGameName(); }

}  // namespace KestrowLib
