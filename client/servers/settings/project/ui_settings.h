#pragma once

#include <string>
#include <vector>

#include "client/servers/settings/project/project_settings_group.h"

namespace KestrowLib::Settings {

class UISettings;
struct UISettingsChangedEvent : BaseSettingsChangedEvent<UISettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The layers in which widgets are drawn, the hindmost first.
class UISettings : public ProjectSettingsGroup<UISettings, UISettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<UISettings>& type);

    /// -1 for an unknown name.
    int GetLayerIndex(const std::string& name) const {
        const auto layer = std::find(sortingLayers_.begin(), sortingLayers_.end(), name);
        return layer == sortingLayers_.end() ? -1 : int(layer - sortingLayers_.begin());
    }
    /// Empty where there is no layer.
    std::string GetLayerName(int index) const {
        return index >= 0 && std::size_t(index) < sortingLayers_.size() ? sortingLayers_[std::size_t(index)] : "";
    }

private:
    std::vector<std::string> maskingGroups_;  // kept for the tools that write the file
    std::vector<std::string> sortingLayers_;
};

}  // namespace KestrowLib::Settings
