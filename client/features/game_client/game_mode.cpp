#include "client/features/game_client/game_mode.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/content/texts/locale_codes.h"
#include "client/servers/settings/project/scene_settings.h"

namespace KestrowLib {

void GameMode::UpdateObject(const ServerObject& source) {
    using Extensions::MiscExt::Fmt;
    Id = source.GetInt("id", 0);
    Name = source.GetString("name");
    Enabled = source.GetBool("enabled", true);
    ModeColor = source.GetColor("color", engine::Color::White());
    AllowedNumPlayers = source.GetIntArray("allowed_num_players", {2, 4});
    ThreePlayersOnlyInPrivate = source.GetBool("three_players_only_in_private", true);
    ForcePairs = source.GetBool("force_pairs", false);
    LocaleKey = source.GetString("locale_key", "GameModes." + Name);
    AvailableLocales = source.GetStringArray("locales");
    AspectRatio4x3GameSceneName = source.GetString("game_scene_name_4x3");
    TabletGameSceneName = source.GetString("game_scene_name_tablet");
    DefaultGameSceneName = source.GetString("game_scene_name");

    const std::string locale = ILocales::Current().LocaleCode();
    const bool hasLocale =
        std::find(AvailableLocales.begin(), AvailableLocales.end(), locale) != AvailableLocales.end();
    ResourceName = Fmt("gamemodes/{0}/{1}/{2}", Name, Enabled ? "enabled" : "disabled",
                       hasLocale ? locale : LocaleCodes::GetFallbackLocaleCode());
}

std::string GameMode::GetTitle() const {
    return ILocales::Current().Get(Name.empty() ? "PopupPlayNow.AnyMode" : LocaleKey);
}

std::string GameMode::GetOwnSceneName() const {
    std::string scene = ScreenUtils::IsSquareDevice() ? AspectRatio4x3GameSceneName : "";
    if (scene.empty() && ScreenUtils::IsTabletDevice()) scene = TabletGameSceneName;
    return scene.empty() ? DefaultGameSceneName : scene;
}

std::string GameMode::GetGameSceneName() const {
    const std::string own = GetOwnSceneName();
    return own.empty() ? Settings::SceneSettings::Current().GameSceneName : own;
}

std::string GameMode::ToString() const {
    return Extensions::MiscExt::Fmt("Id: {0}, Name: {1}, Enabled: {2}", Id, Name, Enabled);
}

}  // namespace KestrowLib
