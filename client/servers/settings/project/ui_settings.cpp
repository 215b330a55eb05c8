#include "client/servers/settings/project/ui_settings.h"

namespace KestrowLib::Settings {

void UISettings::Describe(ClassBuilder<UISettings>& type) {
    type.With(NameAttribute("UI"))
        .Field("masking_groups", &UISettings::maskingGroups_)
        .Field("sorting_layers", &UISettings::sortingLayers_);
}

}  // namespace KestrowLib::Settings
