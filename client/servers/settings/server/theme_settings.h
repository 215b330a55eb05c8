#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/settings/settings_group.h"
#include "engine/base/delegate.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Serialization::Record;

enum class AssetType : std::int32_t { RawPath, Background, Logo, Resources };
inline auto EnumNames(AssetType*) {
    return std::vector<engine::EnumValue>{{"RawPath", 0}, {"Background", 1}, {"Logo", 2}, {"Resources", 3}};
}

struct PreloadAssetDefinition : Record<PreloadAssetDefinition> {
    std::string Path;
    bool IsLocalized = false;
    AssetType Type = AssetType::Resources;

    /// Calls back when the asset is there or can't be had.
    void Preload(engine::Delegate<void()> onFinished) const;

    static void Describe(ClassBuilder<PreloadAssetDefinition>& type);
};

/// Assets that are fetched together.
struct PreloadSet : Record<PreloadSet> {
    std::string Name;
    std::vector<PreloadAssetDefinition> Preloads;

    /// Calls back after the last one; at once when there are none.
    void Preload(engine::Delegate<void()> onFinished) const;

    static void Describe(ClassBuilder<PreloadSet>& type);
};

struct ThemeSettingsChangedEvent : BaseSettingsChangedEvent<class ThemeSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// Backgrounds, logos and other assets to fetch before they are needed.
class ThemeSettings : public SettingsGroup<ThemeSettings, ThemeSettingsChangedEvent> {
public:
    bool PreloadSplash = false;
    bool PreloadLogin = true;
    bool PreloadLobby = true;
    bool PreloadGame = true;
    std::string StartupPreloadSetName;
    bool BlockingStartupPreload = false;  ///< the start waits for the assets
    std::vector<PreloadSet> PreloadSets;

    /// Fetches the set for the start. Calls back at once when there is none.
    static void StartupPreload(engine::Delegate<void()> onFinished);
    /// In any case of letters; none for an empty name.
    const PreloadSet* FindPreloadSet(const std::string& name) const;

    static void Describe(ClassBuilder<ThemeSettings>& type);
};

}  // namespace KestrowLib::Settings
