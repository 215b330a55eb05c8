#pragma once

#include "client/match/ui/match_exit.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "engine/input/button.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation {

/// Asks before a player leaves a match: a slip of the finger must not cost the game. The back key asks, too, and takes
/// the question away again.
class ExitQuestion : public Actor {
public:
    static void Describe(ClassBuilder<ExitQuestion>& type);

protected:
    void OnStart() override;
    void Frame() override;

private:
    void Ask();
    void Stay();
    engine::Task<> Leave();

    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    std::shared_ptr<MatchExit> way_;
    Ref<engine::CanvasGroup> panel_;
    Ref<engine::TapButton> exitButton_, stay_, leave_;
};

}  // namespace TandrelRudivirod::Presentation
