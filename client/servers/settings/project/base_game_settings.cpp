#include "client/servers/settings/project/base_game_settings.h"

namespace KestrowLib::Settings {

void BaseGameSettings::Describe(ClassBuilder<BaseGameSettings>& type) {
    using Self = BaseGameSettings;
    type.With(NameAttribute("Game"))
        .Field("required_disk_space", &Self::requiredDiskSpace_)
        .Field("match_max_rounds", &Self::MaxRounds)
        .Field("match_max_points_rounds", &Self::MaxPointsRounds)
        .Field("match_min_coins_game", &Self::MinCoinsGame, HashableField(0))
        .Field("popup_dim", &Self::PopupsDimAmount)
        .Field("letter_box_color", &Self::LetterBoxColor, HashableField(engine::Color{0, 0, 0, 0}))
        .Field("automove_duration", &Self::AutoMoveDuration)
        .Field("automove_func", &Self::AutoMoveFunction)
        .Field("lobby_bg_path", &Self::BackgroundMusicPath, Empty())
        .Field("game_bg_path", &Self::GameBackgroundMusicPath, Empty())
        .Field("vol_bg", &Self::DefaultBackgroundVolume)
        .Field("vol_sfx", &Self::DefaultSFXVolume)
        .Field("is_horizontal", &Self::IsHorizontal, HashableField(true))
        .Field("feature_double_or_nothing", &Self::GameFeaturesDoubleOrNothing)
        .Field("feature_missions", &Self::GameHasMissionSystem)
        .Field("feature_generic_currencies", &Self::GameHasGenericCurrencies)
        .Field("feature_lobby_chat", &Self::HasLobbyChat)
        .Field("feature_ads", &Self::showPubli_)
        .Field("feature_custom_currencies", &Self::UseCustomCurrencies)
        .Field("use_custom_loading", &Self::UseCustomLoading)
        .Field("feature_auto_subscribe_gift_check", &Self::AutoSubscribeToGiftCheck)
        .Field("user_letter_box", &Self::UsesLetterBox)
        .Field("feature_custom_lobby_buttons", &Self::UseCustomLobbyButtons)
        .Field("use_versus_match_list", &Self::UseVersusMatchList)
        .Field("hack_aabb", &Self::UseHackyAABB)
        .Field("default_settings", &Self::DefaultSettings)
        .Field("country_end_point", &Self::CountryEndPoint)
        .Field("default_session_inactivity_time", &Self::DefaultSessionInactivityTime, HashableField(0))
        .Field("default_server_reconnect_time", &Self::DefaultServerReconnectTime, HashableField(0));
}

}  // namespace KestrowLib::Settings
