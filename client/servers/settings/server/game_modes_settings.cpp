/*
 * Decides whether a player falls under a default mode's test, and binds the keys of the game mode
 * settings to their members. GameModesSettings is the group that is read under the name
 * "game_modes"; its two lists hold the records described above it.
 */
#include "client/servers/settings/server/game_modes_settings.h"

#include "client/servers/net/users/user_variables.h"

namespace KestrowLib::Settings {

bool DefaultGameModeHash::CheckTestAN(const UserVariables& player) const {
    // The range is checked first, so the default of -1 answers false without asking the player.
    // With TestAN = 3, a player whose index is 0 is admitted and one whose index is 2 is not.
    return TestAN >= 1 && player.GetTestANIndex(TestAN) == 0;
}

void DefaultGameModeHash::Describe(ClassBuilder<DefaultGameModeHash>& type) {
    type.Field("locale", &DefaultGameModeHash::Locale)
        .Field("game_mode_id", &DefaultGameModeHash::GameModeId)
        .Field("test_an", &DefaultGameModeHash::TestAN);
}

void GameModeHash::Describe(ClassBuilder<GameModeHash>& type) {
    type.Field("id", &GameModeHash::Id)
        .Field("name", &GameModeHash::Name)
        .Field("enabled", &GameModeHash::Enabled)
        .Field("locales", &GameModeHash::Locales)
        .Field("game_scene_name", &GameModeHash::GameSceneName)
        .Field("game_scene_name_tablet", &GameModeHash::GameSceneNameTablet)
        .Field("game_scene_name_4x3", &GameModeHash::GameSceneName4x3)
        .Field("allowed_num_players", &GameModeHash::AllowedNumPlayers)
        .Field("force_pairs", &GameModeHash::ForcePairs)
        .Field("locale_key", &GameModeHash::LocaleKey)
        .Field("server_key", &GameModeHash::ServerKey)
        .Field("three_players_only_in_private", &GameModeHash::ThreePlayersOnlyInPrivate)
        .Field("color", &GameModeHash::Color, HashableField("FFFFFFFF"));
}

void GameModesSettings::Describe(ClassBuilder<GameModesSettings>& type) {
    // The name and the setting mark belong to the group alone; the records inside it are reached
    // through its fields and carry neither.
    type.With(NameAttribute("game_modes"))
        .With(SettingAttribute())
        .Field("default_mode", &GameModesSettings::DefaultMode)
        .Field("available_modes", &GameModesSettings::AvailableModes);
}

}  // namespace KestrowLib::Settings
