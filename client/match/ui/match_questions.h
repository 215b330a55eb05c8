#pragma once

#include "client/base/core/game_names.h"
#include "client/match/turn/signals/turn_signals.h"
#include "engine/render/raised.h"

namespace TandrelRudivirod::Presentation {

/// Keeps everything away that comes unasked while the match wants something of the player: during their turn, and while
/// one of these objects is seen.
class MatchQuestions : public Actor {
public:
    static void Describe(ClassBuilder<MatchQuestions>& type);

    /// Whoever plays something else above the match can still answer it, in front of that. Nothing outside of matches.
    static std::vector<engine::Lift> LiftAnswers(const std::string& sortingLayer, std::int32_t sortingOrder);
    /// The middle of what the answers leave free of this part of the world: on screens that lie they have its left
    /// side.
    static engine::Vec2 MiddleBesideAnswers(const engine::Rect& seen);

protected:
    void OnStart() override;
    void Frame() override;
    void OnDie() override;

private:
    void OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal& signal) { isLocalTurn_ = signal.IsLocalTurn; }
    void OnEndedTurn(const Domain::Signals::Game::EndedTurnSignal&) { isLocalTurn_ = false; }
    void Hold(bool holds);

    ServiceBridge<ISignalBus> signals_;
    std::vector<Ref<SceneObject>> questions_, answers_;
    bool isLocalTurn_ = false;
    bool holds_ = false;
};

}  // namespace TandrelRudivirod::Presentation
