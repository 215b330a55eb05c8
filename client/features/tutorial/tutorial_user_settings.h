#pragma once

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

struct TutorialUserSettingsChangedEvent : BaseSettingsChangedEvent<class TutorialUserSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// How far the player has come with the tutorials of older versions. The backend keeps it for them.
class TutorialUserSettings : public SettingsGroup<TutorialUserSettings, TutorialUserSettingsChangedEvent> {
public:
    std::int32_t Step = -1;       ///< outside of matches
    std::int32_t StepInGame = 0;  ///< within

    static void Describe(ClassBuilder<TutorialUserSettings>& type);
};

}  // namespace KestrowLib::Settings
