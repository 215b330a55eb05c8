#pragma once

#include "client/screens/fx/sound/sound_manager.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/shell/scenes/scene.h"

namespace TandrelRudivirod::Application::ScenesLogic {

/// Runs the scene of the lobby.
class LobbyScene : public KestrowLib::Core::ScenesLogic::Scene {
public:
    static void Describe(engine::ClassBuilder<LobbyScene>& type);

    SceneType GetSceneType() const override { return SceneType::Lobby; }
    std::vector<engine::Routine> GetTravelCompleteTasks() override;
    void OpenStoreWithCurrency(KestrowLib::CurrencyType) override {}  // the shop is a tab
    void CheckChests() override;

protected:
    void OnStart() override;
    void OnRoomJoin() override;

private:
    SceneGroup gameSceneGroupAsset_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerClient> server_;
    KestrowLib::IOC::ServiceBridge<Shouter::ISoundManager> sounds_;
};

}  // namespace TandrelRudivirod::Application::ScenesLogic
