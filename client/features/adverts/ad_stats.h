#pragma once

#include <map>

#include "client/features/adverts/ad_ticket.h"
#include "client/servers/settings/settings_group.h"

namespace KestrowLib {

class AdStatsUserSettings;
struct AdStatsUserSettingsChangedEvent : BaseSettingsChangedEvent<AdStatsUserSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// How many videos the player has asked for and what became of them, kept with the player's settings at the backend.
class AdStatsUserSettings : public SettingsGroup<AdStatsUserSettings, AdStatsUserSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<AdStatsUserSettings>& type);

    static std::int32_t CountRequested();
    static void AddRequest(AdZone zone);
    static void AddResult(const AdShowResult& result);

private:
    using ByZone = std::map<std::string, std::int32_t>;  ///< by names in lower case

    /// By one.
    void Add(std::int32_t& total, ByZone& byZone, AdZone zone);

    std::int32_t requested_ = 0, failed_ = 0, skipped_ = 0, showed_ = 0;
    ByZone zoneRequested_, zoneFailed_, zoneSkipped_, zoneShowed_;
};

/// Counts all videos, and tells the analytics of each step.
class AdUsageTracker : public virtual engine::Tracked {
public:
    void Start();
};

}  // namespace KestrowLib
