#include "client/shell/recover_from_pause_helper.h"

#include "client/turn/neighbours/i_match_tutorial.h"

namespace TandrelRudivirod::Presentation::Helpers {

void RecoverFromPauseHelper::Describe(ClassBuilder<RecoverFromPauseHelper>& type) {
    type.Base<Actor>()
        .Inject(&RecoverFromPauseHelper::status_)
        .Inject(&RecoverFromPauseHelper::exitGame_)
        .Inject(&RecoverFromPauseHelper::destroyRookie_)
        .Inject(&RecoverFromPauseHelper::travel_)
        .Inject(&RecoverFromPauseHelper::server_)
        .Field("waiting", &RecoverFromPauseHelper::waiting_);
}

void RecoverFromPauseHelper::OnStart() {
    Actor::OnStart();
    if (!server_->GetLastJoinedRoom()) {
        // The connection was lost. The room that the player is in after the next login is followed.
        if (waiting_) waiting_->SetActive(true);
        return;
    }
    auto& tutorial = Domain::IMatchTutorial::Current();
    if (tutorial.IsTutorialActive()) {
        tutorial.RemoveTutorialProgression();
        destroyRookie_->SendAsync();
        travel_->GoToFront();
    } else if (status_->IsInState(Domain::Models::GameStateType::FINISH)) {
        exitGame_->SendAsync(false);  // the server takes the player out of the room, and that is followed
    } else {
        travel_->GoToMatch();
    }
}

}  // namespace TandrelRudivirod::Presentation::Helpers
