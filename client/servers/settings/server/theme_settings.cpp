#include "client/servers/settings/server/theme_settings.h"

#include "client/base/core/jobs/multi_gate.h"
#include "client/servers/settings/server/find_by_name.h"
#include "client/servers/settings/server/i_theme_manager.h"

namespace KestrowLib::Settings {

using Kestrow::SDK::Extensions::SafeInvoke;

void PreloadAssetDefinition::Preload(engine::Delegate<void()> onFinished) const {
    IThemeManager::Current().PreloadAsset(
        *this, engine::Delegate<void(bool)>::Free([onFinished](bool) { SafeInvoke(onFinished); }));
}

void PreloadSet::Preload(engine::Delegate<void()> onFinished) const {
    if (Preloads.empty()) return SafeInvoke(onFinished);
    const auto gate = std::make_shared<MultiGate>(int(Preloads.size()), std::move(onFinished));
    for (const PreloadAssetDefinition& asset : Preloads)
        asset.Preload(engine::Delegate<void()>::Free([gate] { gate->Knock(); }));
}

void ThemeSettings::StartupPreload(engine::Delegate<void()> onFinished) {
    const PreloadSet* set = Current().FindPreloadSet(Current().StartupPreloadSetName);
    if (set)
        set->Preload(std::move(onFinished));
    else
        SafeInvoke(onFinished);
}

const PreloadSet* ThemeSettings::FindPreloadSet(const std::string& name) const { return FindByName(PreloadSets, name); }

void PreloadAssetDefinition::Describe(ClassBuilder<PreloadAssetDefinition>& type) {
    type.Field("path", &PreloadAssetDefinition::Path)
        .Field("is_localized", &PreloadAssetDefinition::IsLocalized)
        .Field("type", &PreloadAssetDefinition::Type);
}

void PreloadSet::Describe(ClassBuilder<PreloadSet>& type) {
    type.Field("name", &PreloadSet::Name).Field("preloads", &PreloadSet::Preloads);
}

void ThemeSettings::Describe(ClassBuilder<ThemeSettings>& type) {
    type.With(NameAttribute("theme"))
        .With(SettingAttribute())
        .Field("preload_splash", &ThemeSettings::PreloadSplash)
        .Field("preload_login", &ThemeSettings::PreloadLogin)
        .Field("preload_lobby", &ThemeSettings::PreloadLobby)
        .Field("preload_game", &ThemeSettings::PreloadGame)
        .Field("startup_set_name", &ThemeSettings::StartupPreloadSetName)
        .Field("`startup_blocking_preload", &ThemeSettings::BlockingStartupPreload)  // the server writes it so
        .Field("startup_preload", &ThemeSettings::PreloadSets);
}

}  // namespace KestrowLib::Settings
