#pragma once

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/base/core/game_names.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/ui/match_exit.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "engine/input/button.h"

namespace TandrelRudivirod::Presentation {

struct OnlyInScenes : Kestrow::SDK::Behaviour::ActorSingletonFlag {};

/// Says in a match that the game server is out of reach and tried again. It outlives the match's scene, which is loaded
/// anew when the line is mended: a match that ended meanwhile isn't simply gone, the player reads what became of it.
/// One that the player has left meanwhile is left for good as soon as the server can hear of it.
class MatchLine : public Kestrow::SDK::Behaviour::ActorSingleton<MatchLine, OnlyInScenes> {
public:
    static void Describe(ClassBuilder<MatchLine>& type);

protected:
    void OnStart() override;

private:
    void OnLost();
    void OnMended() { ShowLost(false); }
    void OnTravelled(const std::string& from, const std::string& to);
    void OnStartedGame(const Domain::Signals::Game::StartedGameSignal&) { isOver_ = false; }
    void OnFinishedGame(const Domain::Signals::Game::FinishedGameSignal&) { isOver_ = true; }
    void OnAbandoned(const AbandonedMatchSignal&);
    void OnRoomJoin(const KestrowLib::ServerCommand& command);
    void ShowLost(bool isLost) { lost_->SetActive(isLost); }
    void CloseNews() { news_->SetActive(false); }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<KestrowLib::IGameServerClient> server_;
    ServiceBridge<Domain::Requests::IExitGameRequest> exit_;
    Ref<SceneObject> lost_;  ///< the notice
    Ref<SceneObject> news_;  ///< of a match that ended without this player
    Ref<engine::TapButton> close_;
    bool wasLost_ = false;  ///< since the match was on the screen last
    bool isOver_ = false;   ///< and the player knows
    std::string room_;      ///< of the last match
    std::string abandonedRoom_;
};

}  // namespace TandrelRudivirod::Presentation
