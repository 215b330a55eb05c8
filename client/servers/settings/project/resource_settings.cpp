#include "client/servers/settings/project/resource_settings.h"

namespace KestrowLib::Settings {

void ResourceRedirector::Describe(ClassBuilder<ResourceRedirector>& type) {
    type.Field("original", &ResourceRedirector::Original).Field("redirector", &ResourceRedirector::Redirector);
}

void PlatformVisibilitySetting::Describe(ClassBuilder<PlatformVisibilitySetting>& type) {
    type.Field("path", &PlatformVisibilitySetting::Path).Field("platforms", &PlatformVisibilitySetting::Platforms);
}

void ResourceSettings::Describe(ClassBuilder<ResourceSettings>& type) {
    type.With(NameAttribute("Resources"))
        .Field("redirectors", &ResourceSettings::Redirectors)
        .Field("platform_visibility", &ResourceSettings::platformVisibility_);
}

}  // namespace KestrowLib::Settings
