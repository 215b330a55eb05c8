#pragma once

#include "client/features/missions/progress/user_missions.h"
#include "client/screens/legacy_ui/lists/data_provider.h"

namespace KestrowLib::Quests {

/// An entry of a list of missions; without one it is a place for a mission that is still to come.
struct UserMissionProvider : UITypes::DataProvider {
    explicit UserMissionProvider(UserMissionPtr mission = nullptr) : UserMission(std::move(mission)) {}
    UserMissionPtr UserMission;
};

/// The missions of one family as screens list them: events first, what was paid for last, then the free places.
class MissionListProvider : public UITypes::ListDataProvider<UserMissionProvider> {
public:
    void UpdateMissions(const std::vector<UserMissionPtr>& missions, std::int32_t emptyPlaces);
    void UpdateEmptyMissions(std::int32_t count);
    /// The mission of this number has changed.
    void UpdateMission(std::int32_t userMission);

private:
    void SortMissionList();
};

}  // namespace KestrowLib::Quests
