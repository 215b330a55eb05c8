#pragma once

#include "client/base/core/game_names.h"
#include "client/match/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Presentation {

/// Keeps everything away that comes unasked while the match wants something of the player: during their turn, and while
/// one of these objects is seen.
class MatchQuestions : public Actor {
public:
    static void Describe(ClassBuilder<MatchQuestions>& type);

protected:
    void OnStart() override;
    void Frame() override;
    void OnDie() override;

private:
    void OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal& signal) { isLocalTurn_ = signal.IsLocalTurn; }
    void OnEndedTurn(const Domain::Signals::Game::EndedTurnSignal&) { isLocalTurn_ = false; }
    void Hold(bool holds);

    ServiceBridge<ISignalBus> signals_;
    std::vector<Ref<SceneObject>> questions_;
    bool isLocalTurn_ = false;
    bool holds_ = false;
};

}  // namespace TandrelRudivirod::Presentation
