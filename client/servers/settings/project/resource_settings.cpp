#include "client/servers/settings/project/resource_settings.h"

#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"

namespace KestrowLib::Settings {

const std::vector<std::string>& ResourceDatabase::Resources() {
    auto& resources = engine::Application::Current().Get<ResourceDatabase>().resources_;
    if (resources.empty()) resources = engine::PackagedFiles();
    return resources;
}

void ResourceDatabase::Clear() { engine::Application::Current().Get<ResourceDatabase>().resources_.clear(); }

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
