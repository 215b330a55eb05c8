#include "client/features/admin/diagnostics_menus.h"

#include "client/base/core/diagnostics/loaded_resources.h"
#include "client/screens/content/bundles/local_bundle_cache.h"
#include "client/servers/settings/server/feature.h"
#include "client/servers/settings/server/server_settings_provider.h"
#include "engine/ports/system_port.h"

namespace KestrowLib {

void AdminPerfMenu::Describe(engine::ClassBuilder<AdminPerfMenu>& type) { type.Base<AdminMenuWidget>(); }
void AdminBundlesMenu::Describe(engine::ClassBuilder<AdminBundlesMenu>& type) { type.Base<AdminMenuWidget>(); }
void AdminGlobalPropertiesMenu::Describe(engine::ClassBuilder<AdminGlobalPropertiesMenu>& type) {
    type.Base<AdminMenuWidget>();
}
void AdminFeatureFlagsMenu::Describe(engine::ClassBuilder<AdminFeatureFlagsMenu>& type) {
    type.Base<AdminMenuWidget>().Inject(&AdminFeatureFlagsMenu::features_);
}

void AdminPerfMenu::OnOpen() {
    for (const LoadedResources& group : GetLoadedResources({ResourceType::Texture, ResourceType::AudioClip})) {
        const bool isTexture = group.type == ResourceType::Texture;
        rows_.Title(std::string(isTexture ? "Texture" : "AudioClip") + " Size:" +
                    std::to_string(group.totalSize / 1024) + " KB Count:" + std::to_string(group.resources.size()));
        std::string lines;
        for (std::size_t i = group.resources.size(); i-- > 0;) {
            const ResourceObject& resource = group.resources[i];
            lines += (lines.empty() ? " - " : "\n - ") + resource.Name + " info: " + resource.ResourceInfo +
                     ", Size:" + resource.HumanReadableSize;
            if (i % MAX_LINES == 0) rows_.Add(std::exchange(lines, {}));
        }
    }
}

void AdminBundlesMenu::OnOpen() {
    const auto& cache = Settings::LocalBundleCache::Current();
    if (cache.Bundles.empty()) rows_.Add("This device has fetched none yet");
    for (const auto& [guid, bundle] : cache.Bundles)
        if (AdminRow& row = rows_.Add(bundle.BaseName + " " + guid); cache.IsLoaded(guid))
            row.SetColor(engine::Color::Hex(0x7BE0AE));
}

void AdminGlobalPropertiesMenu::OnOpen() {
    const std::string address = Settings::DefaultServerSettingsProvider::GetPropertiesUrl("");
    rows_.Add("Address").WithButton(
        "Copy", engine::Delegate<void()>::Free([address] { engine::SystemPort::Current().SetClipboard(address); }));
    rows_.Add(address);
}

void AdminFeatureFlagsMenu::OnOpen() {
    for (const Settings::Feature& feature : features_->Features()) {
        const std::string name = feature.FeatureName();
        rows_.Add(name).WithSwitch(features_->IsEnabled(name),
                                   {*this, [this, name](bool isOn) { features_->Enable(name, isOn); }});
    }
}

}  // namespace KestrowLib
