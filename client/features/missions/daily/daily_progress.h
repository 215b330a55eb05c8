#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/base/core/react/event.h"
#include "client/features/missions/progress/missions_manager.h"

namespace TandrelRudivirod::Domain::DailyMissions {

/// The events of a whole mission: those of all its rounds.
struct MissionEvents {
    std::int32_t achieved = 0, needed = 0;

    static MissionEvents Of(const KestrowLib::Quests::UserMission& mission);
};

/// How far a daily mission has come since the player looked last.
struct DailyMissionProgress {
    std::int32_t NumEventsBefore = 0, NumEventsAfter = 0, MaxEvents = 0;
    std::string Uid, Description;

    bool HasProgressed() const { return NumEventsBefore < NumEventsAfter; }
};

/// What the player has seen of the daily missions, for whoever tells the rest. It also says at the door to them how
/// many are worth a look.
class DailyMissionsCacheProgress : public virtual engine::Tracked {
public:
    static DailyMissionsCacheProgress& Get();
    /// Once the services are there.
    void Start();

    /// The missions that have come since the player looked last. The first ones of a run aren't new.
    int NewMissionsAmount() const { return int(newMissions_.size()); }
    bool IsNew(const KestrowLib::Quests::UserMission& mission) const { return newMissions_.contains(mission.Id); }
    void ConsumeNewMissions();

    /// The missions that have moved. From now on the player knows.
    std::vector<DailyMissionProgress> ConsumeProgression();

    /// Something about the missions, or about what the player has seen of them.
    Kestrow::SDK::React::Event<> OnChanged;

private:
    void OnMissionsUpdated(const KestrowLib::MissionsUpdatedSignal& signal);
    void Tell() const;

    std::map<std::int32_t, DailyMissionProgress> progress_;  ///< by the ids of the missions
    std::set<std::int32_t> newMissions_;
    bool isInitialized_ = false;
    std::int64_t player_ = 0;
};

/// Seconds until the next daily missions are there; nothing where nobody knows, or none will come.
std::optional<float> GetDailyMissionsExpirationTime();

}  // namespace TandrelRudivirod::Domain::DailyMissions
