#pragma once

#include "client/match/model/providers/config_provider.h"
#include "client/match/turn/dice/re_roll_manager.h"
#include "client/match/ui/timers/countdown_timer_view.h"

namespace TandrelRudivirod::Presentation {

/// The time that the player has to pay for other dice. When it runs out, the dice are kept.
class ReRollTimerStarter : public CountdownTimerView, public Dices::IReRollTimer {
public:
    static void Describe(ClassBuilder<ReRollTimerStarter>& type);

    void StartReRollTimer(float seconds) override { StartTimer(seconds); }
    void StopReRollTimer() override { StopTimer(); }

protected:
    void OnAwake() override;
    void OnFinished() override;

private:
    void OnDecisionTaken(const Domain::Signals::Game::ReRollDecisionTakenSignal&) { StopTimer(); }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Providers::IConfigProvider> config_;
    Ref<Dices::ReRollManager> reRollManager_;
};

}  // namespace TandrelRudivirod::Presentation
