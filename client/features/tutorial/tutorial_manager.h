#pragma once

#include "client/base/core/neighbours/i_match_tutorial.h"
#include "client/features/missions/progress/missions_manager.h"
#include "client/features/tutorial/tutorial_step.h"
#include "client/match/turn/signals/trigger_atom_signal.h"

namespace TandrelRudivirod::Application {

/// Leads new players through their first match, and to whatever they are to learn later. What comes when is a mission
/// of the backend: each state of its quest is a step, and the server's settings tell what is seen then. Screens say
/// what the player does by a TriggerAtomSignal, which moves the quest on.
class TutorialManager : public Domain::IMatchTutorial {
public:
    /// Once the services are there.
    void Start();

    /// The backend has a first match for the player that isn't over.
    bool IsTutorialActive() const override;
    bool IsStepShown() const override { return bool(step_); }
    void RemoveTutorialProgression() override;

private:
    enum class Place { Elsewhere, Lobby, Match };
    static Place Here();
    /// So the server says. After a login, a match may be on the screen that it has taken the player out of.
    static bool IsAtTable();

    void OnAtom(const Domain::Signals::TriggerAtomSignal& signal);
    void OnMissionsUpdated(const KestrowLib::MissionsUpdatedSignal& signal);
    void OnProgress(const KestrowLib::Quests::UserMission& mission, const KestrowLib::Quests::MissionResult& result);
    void OnTravelStart(const std::string&, const std::string&);
    void OnTravelComplete(const std::string&, const std::string&);
    void OnStepFinished();

    engine::Task<> BeginAnew();
    /// The quest doesn't know it after a restart, or when the backend answers late.
    void TellWhereThePlayerIs();
    void Feed(Domain::Signals::AtomTypes atom);
    void ShowNewest();
    /// False when there was none.
    bool TakeAway();
    /// The step that was there is done.
    void Finish();

    std::string state_;               ///< that the quest has reached
    bool isOver_ = false;             ///< so is its step
    bool isLast_ = false;             ///< so that no other one follows before the player goes elsewhere
    bool hasEndedHere_ = false;       ///< it was seen in this scene
    bool isDark_ = false;             ///< so the last step has left it
    Place place_ = Place::Elsewhere;  ///< where the state was reached
    engine::Ref<Kestrow::SDK::Tutorial::TutorialView> view_;  ///< of the scene that is on
    engine::Ref<Kestrow::SDK::Tutorial::TutorialStep> step_;
};

}  // namespace TandrelRudivirod::Application
