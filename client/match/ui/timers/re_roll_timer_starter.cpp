#include "client/match/ui/timers/re_roll_timer_starter.h"

namespace TandrelRudivirod::Presentation {

void ReRollTimerStarter::Describe(ClassBuilder<ReRollTimerStarter>& type) {
    type.Base<CountdownTimerView>()
        .Inject(&ReRollTimerStarter::signals_)
        .Inject(&ReRollTimerStarter::config_)
        .Field("reRollManager", &ReRollTimerStarter::reRollManager_);
}

void ReRollTimerStarter::OnAwake() {
    CountdownTimerView::OnAwake();
    if (reRollManager_) reRollManager_->SetTimer(*this);
    if (config_->IsReRollEnabled()) signals_->Subscribe<&ReRollTimerStarter::OnDecisionTaken>(this);
}

void ReRollTimerStarter::OnFinished() {
    CountdownTimerView::OnFinished();
    if (reRollManager_) reRollManager_->PublishReRollDecision(true);
}

}  // namespace TandrelRudivirod::Presentation
