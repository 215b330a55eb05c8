/*
 * Holds what the server says about analytics: a main switch, the settings of three providers, and
 * hooks that treat the events of some screens on their own. The records are plain data with
 * defaults and are filled through their Describe methods. AnalyticsServerSettings is the group at
 * the top, which the others are nested in, and it has its own event type for changes.
 */
#pragma once

#include <string>
#include <vector>

#include "client/settings/settings_group.h"

namespace Kestrow::SDK::Analytics::Settings {

using KestrowLib::BaseSettingsChangedEvent;
using KestrowLib::SettingsGroup;
using Serialization::Record;

/// Somebody who collects what the players do.
struct AnalyticsProviderSettings : Record<AnalyticsProviderSettings> {
    // Off until the settings say otherwise, so a provider that isn't mentioned stays off.
    bool Enabled = false;

    static void Describe(ClassBuilder<AnalyticsProviderSettings>& type);
};

struct PlayerAnalyticsKeysHash : Record<PlayerAnalyticsKeysHash> {
    std::string Production, Development;

    static void Describe(ClassBuilder<PlayerAnalyticsKeysHash>& type);
};

// The second argument of Record names the base, which is where Enabled comes from; Describe has to
// name the same base.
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

/// Whether the events of some screens are sent. The path may hold "*" and "?".
struct AnalyticHook : Record<AnalyticHook> {
    std::string Path;
    // Unlike the switches of the providers this starts as true: a hook that brings only a path is
    // an active one.
    bool Active = true;

    static void Describe(ClassBuilder<AnalyticHook>& type);
};

// The word "class" in the argument declares the group ahead of its definition, because the event
// and the group each need the other's name.
struct AnalyticsSettingsChangedEvent : BaseSettingsChangedEvent<class AnalyticsServerSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

class AnalyticsServerSettings : public SettingsGroup<AnalyticsServerSettings, AnalyticsSettingsChangedEvent> {
public:
    // Separate from the Enabled of each provider; both start as false.
    bool Enabled = false;
    AnalyticsProviders Providers;
    std::vector<AnalyticHook> Hooks;

    static void Describe(ClassBuilder<AnalyticsServerSettings>& type);
};

}  // namespace Kestrow::SDK::Analytics::Settings
