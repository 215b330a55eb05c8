#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/servers/settings/settings_group.h"

namespace Kestrow::SDK::Analytics::Settings {

using KestrowLib::BaseSettingsChangedEvent;
using KestrowLib::SettingsGroup;
using Serialization::Record;

/// Somebody who collects what the players do.
struct AnalyticsProviderSettings : Record<AnalyticsProviderSettings> {
    bool Enabled = false;

    static void Describe(ClassBuilder<AnalyticsProviderSettings>& type);
};

struct PlayerAnalyticsKeysHash : Record<PlayerAnalyticsKeysHash> {
    std::string Production, Development;

    static void Describe(ClassBuilder<PlayerAnalyticsKeysHash>& type);
};

struct PlayerAnalyticsProviderSettings : Record<PlayerAnalyticsProviderSettings, AnalyticsProviderSettings> {
    std::string CollectUrl, EngageUrl;
    PlayerAnalyticsKeysHash Keys;

    static void Describe(ClassBuilder<PlayerAnalyticsProviderSettings>& type);
};

struct PinpointerProviderSettings : Record<PinpointerProviderSettings, AnalyticsProviderSettings> {
    std::string AppleDeveloperId, AppStoreId;

    static void Describe(ClassBuilder<PinpointerProviderSettings>& type);
};

/// Says which advertisement brought a player.
struct AttributionProviderSettings : Record<AttributionProviderSettings, AnalyticsProviderSettings> {
    std::string AppId;

    static void Describe(ClassBuilder<AttributionProviderSettings>& type);
};

struct AnalyticsProviders : Record<AnalyticsProviders> {
    PlayerAnalyticsProviderSettings PlayerAnalytics;
    PinpointerProviderSettings Pinpointer;
    AttributionProviderSettings Attribution;

    static void Describe(ClassBuilder<AnalyticsProviders>& type);
};

/// Whether the events of some places are sent. The path may hold "*" and "?"; its letter case doesn't matter, and an
/// empty one is every place.
struct AnalyticHook : Record<AnalyticHook> {
    std::string Path;
    bool Active = true;

    bool IsMatch(const std::string& path) const;

    static void Describe(ClassBuilder<AnalyticHook>& type);
};

struct AnalyticsSettingsChangedEvent : BaseSettingsChangedEvent<class AnalyticsServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class AnalyticsServerSettings : public SettingsGroup<AnalyticsServerSettings, AnalyticsSettingsChangedEvent> {
public:
    bool Enabled = false;
    AnalyticsProviders Providers;
    std::vector<AnalyticHook> Hooks;

    /// Whether the server wants to hear what players do at this place: the last hook that matches decides, of several
    /// with the same path the first counts. Without one it doesn't, but for campaigns, tutorials and the like and for
    /// what has no place it always does.
    static bool IsPathEnabled(const std::string& path, KestrowLib::UIType type);
    /// The one that decides; none when no hook matches the path.
    static const AnalyticHook* FindPriorityHook(const std::string& path);
    void Deserialize(const engine::Table& hash) override;

    static void Describe(ClassBuilder<AnalyticsServerSettings>& type);

private:
    std::map<std::string, bool, std::less<>> answers_;  ///< of the paths asked for so far
};

}  // namespace Kestrow::SDK::Analytics::Settings
