#pragma once

#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/match/model/providers/signals.h"
#include "client/match/model/providers/step_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/shell/scenes/scene.h"

namespace TandrelRudivirod::Application::ScenesLogic {

/// Runs the scene of a match: its services exist as long as this does. What needs them comes with the scenes that are
/// added to this one.
class GameScene : public KestrowLib::Core::ScenesLogic::Scene {
public:
    static void Describe(engine::ClassBuilder<GameScene>& type);

    SceneType GetSceneType() const override { return SceneType::Game; }
    void ExitGame(bool logsOut) override;
    void OpenStoreWithCurrency(KestrowLib::CurrencyType) override {}  // nothing covers a match

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;
    /// The results stay until the player has read them, wherever the server puts them meanwhile.
    void OnLobbyJoin() override;
    /// Another match begins with a scene of its own.
    void OnRoomJoin() override;

private:
    void OnStepChanged(const Domain::Signals::RoomVars::StepChangeSignal&);
    /// Tells the server once that the player's first match needs no help any more.
    void DestroyRookie();

    std::string CurrentRoom() const;

    SceneGroup lobbySceneGroupAsset_, gameSceneGroupAsset_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerClient> server_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signalBus_;
    KestrowLib::IOC::ServiceBridge<Domain::Requests::IDestroyRookieRequest> destroyRookieRequest_;
    KestrowLib::IOC::ServiceBridge<Domain::Providers::IStepProvider> stepProvider_;
    KestrowLib::IOC::ServiceBridge<Domain::GameFramework::IGameModeLoader> gameModeLoader_;
    engine::Ref<Kestrow::SDK::Gameplay::IGameModeProvider> gameModeProvider_;
    std::string room_;  ///< in which the match is played
    bool destroyedRookie_ = false;
};

}  // namespace TandrelRudivirod::Application::ScenesLogic
