#pragma once

#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/features/tutorial/tutorial_step.h"
#include "client/match/turn/signals/trigger_atom_signal.h"

namespace TandrelRudivirod::Application {

/// Leads new players through their first match. What comes when is a mission of the backend: each state of its quest is
/// a step, and the server's settings tell what is seen then. Screens say what the player does by a TriggerAtomSignal,
/// which moves the quest on.
class TutorialManager : public Domain::IMatchTutorial {
public:
    /// Once the services are there.
    void Start();

    /// The backend has a first match for the player that isn't over.
    bool IsTutorialActive() const override;
    void RemoveTutorialProgression() override;

private:
    enum class Place { Elsewhere, Lobby, Match };
    static Place Here();

    void OnAtom(const Domain::Signals::TriggerAtomSignal& signal);
    void OnMissionsUpdated(const KestrowLib::MissionsUpdatedSignal& signal);
    void OnProgress(const KestrowLib::Quests::UserMission& mission, const KestrowLib::Quests::MissionResult& result);
    void OnTravelStart(const std::string&, const std::string&) { TakeAway(); }
    void OnTravelComplete(const std::string&, const std::string&);
    void OnStepFinished();

    /// The quest doesn't know it after a restart, or when the backend answers late.
    void TellWhereThePlayerIs();
    void Feed(Domain::Signals::AtomTypes atom);
    void ShowNewest();
    /// False when there was none.
    bool TakeAway();

    std::string state_;               ///< that the quest has reached
    bool isOver_ = false;             ///< so is its step
    Place place_ = Place::Elsewhere;  ///< where that was reached
    engine::Ref<Kestrow::SDK::Tutorial::TutorialStep> step_;
};

}  // namespace TandrelRudivirod::Application
