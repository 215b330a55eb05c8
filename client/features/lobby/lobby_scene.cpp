#include "client/features/lobby/lobby_scene.h"

#include "client/features/rewards/chests/chests_manager.h"
#include "client/features/rewards/daily/popup_daily_gift.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"

namespace TandrelRudivirod::Application::ScenesLogic {

void LobbyScene::Describe(engine::ClassBuilder<LobbyScene>& type) {
    type.Base<Scene>()
        .Inject(&LobbyScene::server_)
        .Inject(&LobbyScene::sounds_)
        .Field("gameSceneGroupAsset", &LobbyScene::gameSceneGroupAsset_);
}

void LobbyScene::OnStart() {
    Scene::OnStart();
    if (Includes(KestrowLib::CurrentScene::PreviousType(), SceneType::Game))
        KestrowLib::IFriends::Current().RefreshMatchList();
    server_->SendRequest("lobby.profile", {{"id", server_->GetPlayerKestrowId()}, {"zone", "cacheInfo"}});
    KestrowLib::DailyGiftOffer::Current().Ask();
    sounds_->Initialize();  // the server may have changed them since the last time
}

std::vector<engine::Routine> LobbyScene::GetTravelCompleteTasks() {
    std::vector<engine::Routine> tasks;
    tasks.push_back(KestrowLib::Core::ScenesLogic::BaseScene::WaitForCampaigns());
    for (engine::Routine& task : Scene::GetTravelCompleteTasks()) tasks.push_back(std::move(task));
    return tasks;
}

void LobbyScene::CheckChests() { KestrowLib::ChestsManager::Current().CheckForAllChests(); }

void LobbyScene::OnRoomJoin() { KestrowLib::Traveler::Instance()->GoToGame(gameSceneGroupAsset_); }

}  // namespace TandrelRudivirod::Application::ScenesLogic
