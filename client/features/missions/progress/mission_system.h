#pragma once

#include <map>

#include "client/base/core/neighbours/i_missions.h"
#include "client/features/missions/progress/missions_manager.h"
#include "engine/tasks/cancellation.h"

namespace TandrelRudivirod::Application {

/// Fetches the missions that this game has: those of the tutorial, and those of the day. When a period is over it asks
/// for the next ones; what fails it tries again, and what may be out of date it fetches anew.
class MissionSystem : public KestrowLib::IMissions {
public:
    /// Once the services are there.
    void Start();

    engine::Task<> RequestAllUserMissions() override;
    engine::Task<> RequestUserMissionTutorial() override;
    engine::Task<> RequestUserMissionDaily();
    void OnAtomsReceived(const engine::ValueList& atoms) override;
    void OnInvitationShared() override;

private:
    using DecisionPointType = KestrowLib::Quests::DecisionPointType;

    /// The player is on the way in: what RequestAllUserMissions will want to know is asked now.
    void ExpectAllUserMissions();
    engine::Task<> RequestUserMissions(DecisionPointType type);
    /// The moment of the next request of a family; a request before it takes its place.
    engine::Task<> Renew(DecisionPointType type, bool hasMissions);
    void AskForMoreActiveMissionsIfNeeded(const KestrowLib::Quests::UserMissionPtr& mission);
    void OnLocalesUpdated(const std::string& language);
    void OnControllerReady();

    std::map<DecisionPointType, engine::CancellationSource> renewals_;
    std::map<DecisionPointType, std::size_t> failures_;  ///< in a row
    std::string language_;                               ///< in which missions were asked for last
};

}  // namespace TandrelRudivirod::Application
