#pragma once

#include "client/base/core/behaviour/actor_singleton.h"
#include "client/base/core/game_names.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/ui/match_exit.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/requests/ask_again.h"
#include "engine/input/button.h"

namespace TandrelRudivirod::Presentation {

struct OnlyInScenes : Kestrow::SDK::Behaviour::ActorSingletonFlag {};

/// Outlives the match's scene, which is loaded anew when a lost line is mended: a match that ended meanwhile isn't
/// simply gone, the player reads what became of it. One that the player has left without the server's knowledge is left
/// for good as soon as the server can hear of it.
class MatchLine : public Kestrow::SDK::Behaviour::ActorSingleton<MatchLine, OnlyInScenes> {
public:
    static void Describe(engine::ClassBuilder<MatchLine>& type);

protected:
    void OnStart() override;

private:
    void OnLost();
    void OnMended() { isLost_ = false; }
    void OnTravelled(const std::string& from, const std::string& to);
    void OnStartedGame(const Domain::Signals::Game::StartedGameSignal&);
    void OnFinishedGame(const Domain::Signals::Game::FinishedGameSignal&) { isOn_ = false; }
    void OnLeaving(const LeavingMatchSignal& signal) { isLeaving_ = signal.IsLeaving; }
    void OnAbandoned(const AbandonedMatchSignal& signal);
    void OnRoomJoin(const KestrowLib::ServerCommand& command);
    void TellServer();
    void ShowNews(bool isShown);
    void CloseNews() { ShowNews(false); }
    bool TakeBackKey();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<KestrowLib::IGameServerClient> server_;
    Ref<SceneObject> news_;  ///< of a match that ended without this player
    Ref<engine::TapButton> close_;
    bool isLost_ = false;
    bool wasLost_ = false;            ///< since the match was on the screen last
    bool isOn_ = false;               ///< as far as the player knows
    bool isLeaving_ = false;          ///< by choice
    std::string room_;                ///< of the last match
    engine::GameServerUserPtr user_;  ///< who was in it: another one after each login
    bool hadNotBegun_ = false;        ///< when the player left it
    KestrowLib::AskAgain exitAgain_{engine::Delegate<void()>::Of<&MatchLine::TellServer>(this)};
};

}  // namespace TandrelRudivirod::Presentation
