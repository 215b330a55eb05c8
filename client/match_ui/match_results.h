#pragma once

#include "client/core/behaviour/localized_label.h"
#include "client/core/game_names.h"
#include "client/fx/sound/sound_manager.h"
#include "client/match/model/game_signals.h"
#include "client/match/model/match_result.h"
#include "client/match/providers/player_status_provider.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/match/service/game_service_signals.h"
#include "engine/input/button.h"
#include "engine/render/canvas.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace engine {
class ParticleEmitter;
}

namespace TandrelRudivirod::Presentation {

/// The end of a match: who won, and the way back. Winning fills the screen, losing is short and kind.
class MatchResults : public Actor {
public:
    static void Describe(ClassBuilder<MatchResults>& type);

protected:
    void OnStart() override;

private:
    void OnWinners(const Domain::Signals::WinnersReceivedSignal& signal);
    void OnFinished(const Domain::Signals::Game::FinishedGameSignal&);
    void Show();
    void OnLeave();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Kestrow::SDK::GameFramework::Gameplay::IGameService> game_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::Requests::IExitGameRequest> exit_;

    Ref<engine::CanvasGroup> panel_;
    Ref<KestrowLib::LocalizedLabel> title_, list_;
    Ref<engine::TextRenderer> reward_;
    Ref<engine::TapButton> leave_;
    Ref<engine::SpriteRenderer> winner_;  ///< the pawn of the seat that won
    Ref<SceneObject> laurels_;
    Ref<engine::ParticleEmitter> confetti_;
    std::vector<Domain::Models::MatchResult> results_;
    std::shared_ptr<const Domain::Models::PlayerStatus> players_;
    std::int64_t ownId_ = 0;
    bool isFinished_ = false;
    bool isShown_ = false;
};

}  // namespace TandrelRudivirod::Presentation
