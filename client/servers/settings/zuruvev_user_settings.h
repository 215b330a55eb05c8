#pragma once

#include "client/servers/settings/settings_group.h"
#include "client/servers/settings/user_settings_manager.h"

namespace TandrelRudivirod::Application {

struct ZuruvevUserSettingsChangedEvent : KestrowLib::BaseSettingsChangedEvent<class ZuruvevUserSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The player's settings of this game alone. There are none yet; its place on the backend is taken.
class ZuruvevUserSettings : public KestrowLib::SettingsGroup<ZuruvevUserSettings, ZuruvevUserSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<ZuruvevUserSettings>& type);
};

/// Adds the groups of this game to those that all games have.
class ZuruvevUserSettingsDefinition : public KestrowLib::UserSettingsDefinition {
protected:
    void InitializeSettings() override {
        UserSettingsDefinition::InitializeSettings();
        RegisterSettingsGroup<ZuruvevUserSettings>();
        RegisterGroupIfKnown("UserMissionsProgressionSettings");
        RegisterGroupIfKnown("UserCollectionsSettings");
    }
};

using ZuruvevUserSettingsManager = KestrowLib::UserSettingsManager<ZuruvevUserSettingsDefinition>;

}  // namespace TandrelRudivirod::Application
