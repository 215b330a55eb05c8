#pragma once

#include "client/settings/settings_group.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// A group of the global properties, which the server sends; see ServerSettingsDefinition for how they come. Its
/// members are only read: `ThemeSettings::Get().PreloadLobby`.
template <class Self, class TEvent>
class ServerSettingsGroup : public SettingsGroup<Self, TEvent> {
public:
    /// As the server sent it last. Before there are settings, what a new group holds.
    static const Self& Get() {
        static const Self initial;
        const Self* const current = SettingsGroup<Self, TEvent>::Instance();
        return current ? *current : initial;
    }
};

}  // namespace KestrowLib::Settings
