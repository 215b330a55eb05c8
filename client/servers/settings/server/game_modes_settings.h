/*
 * Declares the game modes on offer and the entries that choose a default one by language,
 * optionally limited to part of the players by a test. GameModesSettings owns both lists by value,
 * so pointers into them last only until the lists change. An entry refers to a mode by number,
 * GameModeId against Id, and nothing here checks that such a mode exists.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"
#include "engine/math/color.h"

namespace KestrowLib {
// A declaration is enough, since the header only takes a reference to it.
class UserVariables;
}

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

struct DefaultGameModeHash : Record<DefaultGameModeHash> {
    std::string Locale;
    std::int32_t GameModeId = -1;
    std::int32_t TestAN = -1;  ///< how many groups a test has of which the first one gets this mode

    /// Whether the test admits the player.
    bool CheckTestAN(const UserVariables& player) const;

    static void Describe(ClassBuilder<DefaultGameModeHash>& type);
};

struct GameModeHash : Record<GameModeHash> {
    std::int32_t Id = -1;
    std::string Name;
    bool Enabled = true;
    std::vector<std::string> Locales;
    std::string GameSceneName, GameSceneNameTablet, GameSceneName4x3;
    std::vector<std::int32_t> AllowedNumPlayers;
    bool ForcePairs = false;
    std::string LocaleKey, ServerKey;
    bool ThreePlayersOnlyInPrivate = true;
    engine::Color Color = engine::Color::White();

    static void Describe(ClassBuilder<GameModeHash>& type);
};

// The argument also declares the class, which is defined below and itself needs this event as a
// template argument.
struct GameModesSettingsChangedEvent : BaseSettingsChangedEvent<class GameModesSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class GameModesSettings : public SettingsGroup<GameModesSettings, GameModesSettingsChangedEvent> {
public:
    std::vector<DefaultGameModeHash> DefaultMode;  ///< by the player's language
    std::vector<GameModeHash> AvailableModes;

    static void Describe(ClassBuilder<GameModesSettings>& type);
};

}  // namespace KestrowLib::Settings
