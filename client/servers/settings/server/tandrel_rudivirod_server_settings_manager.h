#pragma once

#include "client/servers/settings/server/server_settings_manager.h"

namespace TandrelRudivirod::Application {

/// The global properties with those that only this game has.
class TandrelRudivirodServerSettingsDefinition : public KestrowLib::Settings::ServerSettingsDefinition {
protected:
    void InitializeSettings() override;
};

using TandrelRudivirodServerSettingsManager =
    KestrowLib::Settings::ServerSettingsManager<TandrelRudivirodServerSettingsDefinition>;

}  // namespace TandrelRudivirod::Application
