#pragma once

#include "client/base/core/game_names.h"
#include "client/match/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Presentation::Helpers {

/// Tells the match that the application goes to the background, and that it is back.
class GamePauseHandler : public Actor {
public:
    static void Describe(ClassBuilder<GamePauseHandler>& type);

protected:
    void OnPauseChanged(bool isPaused) override {
        Domain::Signals::Game::GamePauseChangeSignal change;
        change.IsPaused = isPaused;
        if (signals_) signals_->Publish(change);
    }

private:
    ServiceBridge<ISignalBus> signals_;
};

}  // namespace TandrelRudivirod::Presentation::Helpers
