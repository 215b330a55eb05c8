#pragma once

#include <vector>

#include "client/servers/settings/records/buttons_configuration.h"
#include "engine/tasks/task.h"

/// Which buttons the backend has put on a part of the game:
///   const auto buttons = co_await ButtonsPreferencesManager::GetButtonsConfiguration(GameUIZones::GAME);
namespace KestrowLib::ButtonsPreferencesManager {

enum class GameUIZones { LOBBY, ROOMS, GAME };
std::vector<engine::EnumValue> EnumNames(GameUIZones*);

/// Fails with a RestResponseException, which has been logged.
engine::Task<Settings::ButtonsConfiguration> GetButtonsConfiguration(GameUIZones zone);

}  // namespace KestrowLib::ButtonsPreferencesManager
