#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/base/core/neighbours/i_game_options.h"
#include "client/servers/settings/server/game_configuration.h"
#include "client/servers/settings/server/game_options.h"
#include "client/servers/settings/settings_group.h"
#include "client/servers/settings/string_key_hashable.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

/// Which catalogue of downloadable content belongs to which version of the game.
struct AddressableRemoteSettings : Record<AddressableRemoteSettings> {
    engine::Table Hashes;

    static void Describe(ClassBuilder<AddressableRemoteSettings>& type);
};

struct GameStoreHourlyBonus : Record<GameStoreHourlyBonus> {
    std::string UidStoreHourlyBonusCoins, UidStoreHourlyBonusCredits;

    static void Describe(ClassBuilder<GameStoreHourlyBonus>& type);
};

/// What a currency buys, at prices that are being tried out on groups of players.
struct DeleteCurrencyHash : Record<DeleteCurrencyHash> {
    struct DeleteCurrencyConfiguration : Record<DeleteCurrencyConfiguration> {
        std::int32_t Amount = 0;
        std::int32_t Currency = 0;

        static void Describe(ClassBuilder<DeleteCurrencyConfiguration>& type);
    };

    std::string Name;
    std::vector<DeleteCurrencyConfiguration> Configurations;

    static void Describe(ClassBuilder<DeleteCurrencyHash>& type);
};

struct ThemePreset : Record<ThemePreset> {
    ThemePreset() = default;
    ThemePreset(std::string music, bool isRemote) : Music(std::move(music)), IsRemote(isRemote) {}

    std::string Music;
    bool IsRemote = false;

    static void Describe(ClassBuilder<ThemePreset>& type);
};

/// The presets by the names of their themes.
struct ThemePresets : StringKeyHashable<ThemePreset> {
    /// The theme's; where it has no music, this path.
    ThemePreset GetThemeMusicOrDefault(const std::string& theme, const std::string& defaultMusic) const;
    static const ThemePreset& GetThemeMusicOrDefault(const ThemePreset& preset, const ThemePreset& defaultPreset) {
        return preset.Music.empty() ? defaultPreset : preset;
    }
};

struct ThemeOptions : Record<ThemeOptions> {
    std::string Active = "default";
    std::string AppleLoginButtonStyle = "dark";
    ThemePresets Presets;

    static void Describe(ClassBuilder<ThemeOptions>& type);
};

struct DefaultGameServerSettingsChangedEvent : BaseSettingsChangedEvent<class DefaultGameServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// The root of the global properties: what concerns the whole game.
class DefaultGameServerSettings
    : public SettingsGroup<DefaultGameServerSettings, DefaultGameServerSettingsChangedEvent>,
      public IGameOptions {
public:
    using SettingsGroup::Current;

    DefaultGameServerSettings();
    ~DefaultGameServerSettings() override;

    ISettingsGroup& Initialize(ISettingsDefinition& definition) override;
    bool EnableLagDisconnect() const override { return Options.EnableLagDisconnect; }

    GameConfiguration Configuration;
    GameOptions Options;
    std::map<std::string, std::string> Sources;  ///< addresses of the documents that fill other groups, by name
    AddressableRemoteSettings Addressables;
    GameStoreHourlyBonus StoreHourlyBonus;
    std::vector<DeleteCurrencyHash> DeleteCurrency;
    ThemeOptions Theme;
    std::int32_t CacheVersion = 0;
    bool NewRankingActive = false;
    std::int32_t CacheCampaingWebView = 0;
    std::int32_t ReviewVersion = -1;  ///< the least game version that is in review by a store; -1 for none
    std::vector<std::int32_t> BetSpriteSegments = {13000, 30000, 80000, 150000};
    std::int32_t LobbyTutorialMaxStep = 3;
    std::int64_t MinimumBetAmountMatchListing = 10000;
    std::int32_t DisconnectOnPauseMs = 20000;
    std::int32_t ReconnectAfterPauseMs = 60000;
    std::vector<std::string> AvatarSpritesForNPC;

    /// The first of exactly this name, or none.
    static const DeleteCurrencyHash* GetDeleteCurrencyByName(const std::string& name);

    static void Describe(ClassBuilder<DefaultGameServerSettings>& type);
};

}  // namespace KestrowLib::Settings
