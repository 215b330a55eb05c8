#pragma once

#include <map>
#include <set>

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/event.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/features/missions/progress/mission_lists.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The backend has told the missions of a family, or the player has done something with them.
struct MissionsUpdatedSignal : Kestrow::SDK::React::Signal {
    Quests::DecisionPointType DecisionPointType{};
};
/// The player has come further with one.
struct MissionsProgressUpdateSignal : Kestrow::SDK::React::Signal {
    Quests::DecisionPointType DecisionPoint{};
    Quests::UserMissionPtr UserMission;
    Quests::MissionResult StatusBefore, StatusAfter;
};
/// The player has taken a reward.
struct CollectedMissionSignal : Kestrow::SDK::React::Signal {
    Quests::DecisionPointType DecisionPointType{};
};

/// Between the backend's missions and what the player does: it fetches the missions, plays every atom through their
/// quests, and tells the backend what is finished.
///   MissionsManager::Get().CreateNewAtoms(MissionsManager::TypeAtom::InviteFriends, invited);
/// Games without missions ask for none and get none.
class MissionsManager : public virtual engine::Tracked {
public:
    using DecisionPointType = Quests::DecisionPointType;
    using UserMissionPtr = Quests::UserMissionPtr;

    /// What the client itself knows of.
    enum class TypeAtom { FacebookConnect, InviteFriends, WatchAd, WatchAdFillMeter };
    /// Seconds until a report or a question that failed is sent again; the last one also for all that follow.
    static constexpr float Retries[] = {5, 30, 120};

    static MissionsManager& Get();

    // These calls end with false where the backend doesn't answer, or refuses; the log has the reason.

    engine::Task<bool> RequestMissions(DecisionPointType type);
    /// Asks the backend already for what the next RequestMissions needs. Until then the known missions stay.
    void ExpectMissions(DecisionPointType type);
    /// The player takes the reward.
    engine::Task<bool> CollectMissionRewards(UserMissionPtr mission);
    /// The player wants another mission in its place.
    engine::Task<bool> CancelMission(UserMissionPtr mission);
    /// After one of these calls has failed: it was done all the same, and only the answer got lost. Nothing when the
    /// backend doesn't say so.
    engine::Task<std::optional<bool>> HasGone(UserMissionPtr mission);

    /// The player is about to see how far the missions are: reports that wait for another try are sent now.
    void HurryReports() { ++hurries_; }

    /// The player reads another language: the next answer counts as newer than what is known.
    void ExpectOtherTexts();

    /// While it is set nobody hears how far missions come. What the player does meanwhile counts later. It ends with
    /// the scene that has set it.
    bool MissionNotificationsMuted = false;
    /// Tells now what has come meanwhile, or with the next thing that counts.
    void UnmuteNotifications(bool eval);

    /// As the game server counts them.
    void OnAtomsReceived(const engine::ValueList& atoms);
    void CreateNewAtoms(TypeAtom type, int amount);
    /// One of those that screens raise.
    void CreateNewAtom(const std::string& uid);
    void ProcessNewAtoms(const std::vector<Quests::QAtom>& atoms);

    const Quests::UserMissionsSettings& Missions() const { return missions_; }
    /// One and the same list for as long as the program runs.
    Quests::MissionListProvider& GetMissionsProviderForDecisionPoint(DecisionPointType type) { return lists_[type]; }
    bool HasAnyMissionCompleted(DecisionPointType type) const;
    /// Seconds until the family's next missions come; 0 where none will, nothing while the family is unknown.
    std::optional<float> GetRemainingTimeForNextPeriodInSeconds(DecisionPointType type) const;
    /// The mission's category is one of those that the server leads new players by.
    static bool IsOfTutorial(const Quests::UserMission& mission);

    /// Somebody else plays.
    void Forget();
    /// The copy of another device may come after the missions. It may lack the newest, and has only the names of
    /// quests.
    void CompleteProgressions();

    Kestrow::SDK::React::Event<DecisionPointType> OnUserMissionsUpdated;
    /// The backend agrees that the last round is over.
    Kestrow::SDK::React::Event<const UserMissionPtr&> OnUserMissionCompleted;
    /// The answer to a change got lost: it may have been done.
    Kestrow::SDK::React::Event<DecisionPointType> OnUserMissionsOutdated;
    /// The player has come further with a mission of the tutorial.
    Kestrow::SDK::React::Event<const Quests::UserMission&, const Quests::MissionResult&> OnTutorialUpdated;

private:
    /// A forced evaluation tells nobody what has changed: the player hasn't done it just now.
    void EvalMissions(bool forceEval, DecisionPointType type);
    void OnChanged(const UserMissionPtr& mission, const Quests::MissionResult& before,
                   const Quests::MissionResult& after);
    engine::Task<> UpdateMissionStatus(UserMissionPtr mission, Quests::QuestStatus status);
    engine::Task<bool> Report(UserMissionPtr mission, Quests::QuestStatus status);
    static std::string GetExpectedStatus(const Quests::UserMission& mission);
    engine::Task<engine::Table> AskForMissions(DecisionPointType type);
    void TakeMissions(const engine::Table& answer);
    void UpdateMissions(DecisionPointType type);

    struct Expected {
        engine::Task<engine::Table> answer;
        int changes;   ///< at the time of the question
        double until;  ///< in real seconds: later it counts for nothing
    };

    Quests::UserMissionsSettings missions_;
    std::map<DecisionPointType, Expected> expected_;
    std::map<DecisionPointType, Quests::MissionListProvider> lists_;
    std::set<std::int32_t> reported_;  ///< the missions whose end is being told
    int changes_ = 0;                  ///< after which older answers are outdated
    int hurries_ = 0;                  ///< after which no report waits any longer
    int player_ = 0;                   ///< changes with whoever plays
};

}  // namespace KestrowLib
