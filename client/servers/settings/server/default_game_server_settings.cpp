/*
 * Describes the "game" group and the records nested in it, and answers two lookups on them: the
 * music of a theme and a currency configuration by name. Initialize also makes the group the
 * current IGameOptions, through which other code reaches its options without knowing this class.
 * The nested records bind their own keys, so a new field needs a line in the description of the
 * record that owns it.
 */
#include "client/servers/settings/server/default_game_server_settings.h"

#include <algorithm>

namespace KestrowLib::Settings {

void AddressableRemoteSettings::Describe(ClassBuilder<AddressableRemoteSettings>& type) {
    // The table is taken whole: its keys have no description here.
    type.Field("hashes", &AddressableRemoteSettings::Hashes);
}

void GameStoreHourlyBonus::Describe(ClassBuilder<GameStoreHourlyBonus>& type) {
    type.Field("uid_store_hourly_bonus_coins", &GameStoreHourlyBonus::UidStoreHourlyBonusCoins)
        .Field("uid_store_hourly_bonus_credits", &GameStoreHourlyBonus::UidStoreHourlyBonusCredits);
}

void DeleteCurrencyHash::DeleteCurrencyConfiguration::Describe(ClassBuilder<DeleteCurrencyConfiguration>& type) {
    type.Field("amount", &DeleteCurrencyConfiguration::Amount)
        .Field("currency", &DeleteCurrencyConfiguration::Currency);
}

void DeleteCurrencyHash::Describe(ClassBuilder<DeleteCurrencyHash>& type) {
    type.Field("name", &DeleteCurrencyHash::Name).Field("configurations", &DeleteCurrencyHash::Configurations);
}

void ThemePreset::Describe(ClassBuilder<ThemePreset>& type) {
    type.Field("music", &ThemePreset::Music).Field("is_remote", &ThemePreset::IsRemote);
}

ThemePreset ThemePresets::GetThemeMusicOrDefault(const std::string& theme, const std::string& defaultMusic) const {
    // A theme without an entry falls back to an empty preset, whose empty music then selects the
    // default. The preset is replaced as a whole: one with no music but IsRemote set yields
    // defaultMusic with IsRemote false. The inner overload returns a reference to one of its
    // arguments, so this one returns by value, copying before the temporaries end.
    return GetThemeMusicOrDefault(Get(theme, {}), {defaultMusic, false});
}

void ThemeOptions::Describe(ClassBuilder<ThemeOptions>& type) {
    type.Field("active", &ThemeOptions::Active)
        .Field("apple_login_button_style", &ThemeOptions::AppleLoginButtonStyle)
        .Field("presets", &ThemeOptions::Presets);
}

ISettingsGroup& DefaultGameServerSettings::Initialize(ISettingsDefinition& definition) {
    // Set before the base initializes, so that code asking for the current game options during
    // that step already reaches this object.
    IGameOptions::SetCurrent(this);
    return SettingsGroup::Initialize(definition);
}

const DeleteCurrencyHash* DefaultGameServerSettings::GetDeleteCurrencyByName(const std::string& name) {
    const auto& all = Current().DeleteCurrency;
    const auto found = std::ranges::find(all, name, &DeleteCurrencyHash::Name);
    // The pointer leads into the group's own list, so it must not be kept beyond a change of that
    // list.
    return found == all.end() ? nullptr : &*found;
}

DefaultGameServerSettings::DefaultGameServerSettings() = default;
DefaultGameServerSettings::~DefaultGameServerSettings() = default;

void DefaultGameServerSettings::Describe(ClassBuilder<DefaultGameServerSettings>& type) {
    using Self = DefaultGameServerSettings;
    // Keys must match the data letter for letter, "cache_campaing_webview" included.
    type.With(NameAttribute("game"))
        .With(SettingAttribute())
        .Field("configuration", &Self::Configuration)
        .Field("options", &Self::Options)
        .Field("sources", &Self::Sources)
        .Field("addressables", &Self::Addressables)
        .Field("store_hourly_bonus", &Self::StoreHourlyBonus)
        .Field("delete_currency", &Self::DeleteCurrency)
        .Field("theme", &Self::Theme)
        .Field("cache_version", &Self::CacheVersion)
        .Field("new_ranking_active", &Self::NewRankingActive)
        .Field("cache_campaing_webview", &Self::CacheCampaingWebView)
        .Field("review_version", &Self::ReviewVersion)
        .Field("bet_sprite_segments", &Self::BetSpriteSegments, HashableField(nullptr))
        .Field("lobby_tutorial_max_step", &Self::LobbyTutorialMaxStep)
        .Field("minimum_bet_amount_matchlisting", &Self::MinimumBetAmountMatchListing)
        .Field("disconnect_on_pause_ms", &Self::DisconnectOnPauseMs)
        .Field("reconnect_after_pause_ms", &Self::ReconnectAfterPauseMs)
        .Field("avatar_sprites_for_npc", &Self::AvatarSpritesForNPC);
}

}  // namespace KestrowLib::Settings
