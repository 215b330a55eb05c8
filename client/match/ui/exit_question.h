#pragma once

#include "client/base/core/behaviour/localized_label.h"
#include "client/match/ui/match_exit.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "engine/input/button.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation {

/// Asks before a player leaves a match, and says what it costs: a slip of the finger must not cost the game. The back
/// key asks, too, and takes the question away again.
class ExitQuestion : public Actor {
public:
    static void Describe(ClassBuilder<ExitQuestion>& type);

protected:
    void OnStart() override;

private:
    void OnExitWanted(const ExitWantedSignal& signal) { Ask(signal.LogsOut); }
    bool TakeBackKey();
    void Ask(bool logsOut);
    void Stay();
    engine::Task<> Leave();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    std::shared_ptr<MatchExit> way_;
    Ref<engine::CanvasGroup> panel_;
    Ref<KestrowLib::LocalizedLabel> question_, cost_, leaveText_;
    Ref<engine::TapButton> exitButton_, stay_, leave_;
    bool logsOut_ = false;
};

}  // namespace TandrelRudivirod::Presentation
