#pragma once

#include "client/match/model/providers/status_provider.h"
#include "client/match/model/providers/winners_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/shell/scenes/scene.h"

namespace TandrelRudivirod::Presentation::Helpers {

/// Runs a scene that only leads on to where the player belongs, after an interruption. A tutorial that it finds begins
/// anew.
class BaseRecoverScene : public KestrowLib::Core::ScenesLogic::Scene {
public:
    static void Describe(engine::ClassBuilder<BaseRecoverScene>& type);

    SceneType GetSceneType() const override { return SceneType::Entry; }

protected:
    void OnStart() override;
    void GoToLobby();

private:
    KestrowLib::IOC::ServiceBridge<Domain::Requests::IDestroyRookieRequest> destroyRookieRequest_;
    SceneGroup lobbySceneGroupAsset_;
};

/// Of "RecoveredConnectionScene", which takes the place of a match that the player comes back to: puts the match
/// together anew from what the server says, or leaves it when it has ended meanwhile and nobody knows how. From the
/// match that teaches the game it leads to the lobby, where that begins.
class RecoverFromPauseHelper : public BaseRecoverScene {
public:
    static void Describe(engine::ClassBuilder<RecoverFromPauseHelper>& type);

protected:
    void OnStart() override;
    void OnRoomJoin() override;
    void OnLobbyJoin() override;

private:
    engine::Task<> LeaveMatch();

    SceneGroup gameSceneGroupAsset_;
    KestrowLib::IOC::ServiceBridge<Domain::Providers::IStatusProvider> statusProvider_;
    KestrowLib::IOC::ServiceBridge<Domain::Providers::IWinnersProvider> winners_;
    KestrowLib::IOC::ServiceBridge<Domain::Requests::IExitGameRequest> exitGameRequest_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerClient> server_;
    engine::Ref<engine::SceneObject> waiting_;  ///< seen while there is no connection
};

/// Of "RecoverLobbyHelper": loads the lobby anew, as after two accounts became one.
class RecoverLobbyHelper : public BaseRecoverScene {
public:
    static void Describe(engine::ClassBuilder<RecoverLobbyHelper>& type);

protected:
    void OnStart() override;
};

}  // namespace TandrelRudivirod::Presentation::Helpers
