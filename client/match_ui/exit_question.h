#pragma once

#include "client/core/game_names.h"
#include "client/fx/sound_manager.h"
#include "client/match/requests/i_game_room_requests.h"
#include "engine/input/button.h"
#include "engine/render/canvas.h"

namespace TandrelRudivirod::Presentation {

/// Asks before a player leaves a match: a slip of the finger must not cost the game.
class ExitQuestion : public Actor {
public:
    static void Describe(ClassBuilder<ExitQuestion>& type);

protected:
    void OnStart() override;

private:
    void Ask();
    void Stay();
    void Leave();

    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    ServiceBridge<Domain::Requests::IExitGameRequest> exit_;
    Ref<engine::CanvasGroup> panel_;
    Ref<engine::TapButton> exitButton_, stay_, leave_;
};

}  // namespace TandrelRudivirod::Presentation
