#include "client/shell/scenes/base_scene.h"

#include <numeric>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/theme/theme_manager.h"
#include "client/shell/travel/traveler.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::Core::ScenesLogic {

using Kestrow::SDK::Diagnostics::CoreLogger;
namespace Profiling = Kestrow::SDK::Profiling;

constexpr float CampaignSeconds = 4;

/// From the start of a travel until the player has arrived, whatever other scenes they are led through on the way.
struct MiniGameOnTravels {
    bool isHidden = false;
};

/// The first one that a scene brings outlives it.
struct KeptLoadingScreen {
    engine::Ref<ISceneLoadingScreen> screen;
};

// Its life

void BaseScene::InitializeData() {
    if (IsLobby()) IGameClient::Current().ClearKestrowIdCache();
    const engine::Camera* camera = engine::Camera::Main();
    AspectRatio = ScreenUtils::GetAspectRatio(camera ? camera->Aspect() : 0);
    CoreLogger::Scenes().Info()("Base Scene OnAwake; AspectRatio: {0}", int(AspectRatio));
    notificationsCount_ = -1;
}

void BaseScene::InitializeLoadingScreen() {
    const auto original = scene_.LoadingScreenTemplate();
    if (!original) return;
    auto& kept = engine::Application::Current().Get<KeptLoadingScreen>().screen;
    if (!kept) {
        engine::SceneObject& made = IOC::ActiveContainer::Instantiate(original.get());
        kept = made.Get<ISceneLoadingScreen>();
        if (!kept) made.Destroy();
    }
    LoadingScreen = kept;
}

void BaseScene::OnLeave() {
    if (!std::exchange(engine::Application::Current().Get<MiniGameOnTravels>().isHidden, true)) HideMiniGame();
    ClearListenersOnNextTick = true;
    CurrentScene::SetPreviousType(scene_.GetSceneType());
}

void BaseScene::OnArrived() {
    if (std::exchange(engine::Application::Current().Get<MiniGameOnTravels>().isHidden, false)) ShowMiniGame();
}

void BaseScene::StopJobQueue() {
    travelCompleteTasks_.Stop();
    if (jobQueue_) jobQueue_->Stop();
}

void BaseScene::ResetData() {
    SceneMutexes::Current().CameraFreeze.Reset();
    SceneMutexes::Current().BlockInput.Reset();
    if (GameController* const controller = GameController::Instance())
        controller->UnMuteNotifications(false, true, true);
}

void BaseScene::OnUpdateNotifications() {
    const auto stat = Profiling::ScriptProfiler::Scope<Profiling::BaseScene::UpdateNotificationsStat>();
    if (!std::exchange(isCountDue_, false)) return;
    const int total = std::accumulate(OnGatherUnreadCount.begin(), OnGatherUnreadCount.end(), 0,
                                      [](int sum, const auto& count) { return sum + count(); });
    if (total != std::exchange(notificationsCount_, total)) OnNotificationsUpdated.InvokeSafe(total);
}

void BaseScene::OnClearListeners() {
    if (ClearListenersOnNextTick) IOC::ActiveContainer::Resolve<IServerEvents>()->UnregisterServerListener(*this);
}

// The end of a travel

void BaseScene::StartTravelCompleteTasks(engine::Delegate<void()> onFinished) {
    auto tasks = scene_.GetTravelCompleteTasks();
    if (tasks.empty()) return onFinished();
    travelCompleteTasks_ = scene_.Host().StartRoutine(RunTravelCompleteTasks(std::move(tasks), onFinished));
}

engine::Routine BaseScene::RunTravelCompleteTasks(std::vector<engine::Routine> tasks,
                                                  engine::Delegate<void()> onFinished) {
    for (engine::Routine& task : tasks) {
        const engine::RoutineHandle running = scene_.Host().StartRoutine(std::move(task));
        co_await running;
    }
    scene_.OnTravelCompleteTasksFinished(true);
    onFinished();
}

void BaseScene::TravelFinished() {
    IsSceneReady = true;
    scene_.TravelTransitionFinished();
    SplashScreen::HideSplash();
}

engine::Routine BaseScene::WaitForThemeManager() {
    co_await engine::Until([] { return !ThemeManager::HasInstance() || ThemeManager::Instance().IsReady(); });
}

engine::Routine BaseScene::WaitForCampaigns() {
    const auto now = [] { return engine::Application::Current().Clock().PreciseTime(); };
    const double latest = now() + CampaignSeconds;
    co_await engine::Until([now, latest] { return !ICampaigns::Current().IsListAwaited() || now() >= latest; });
}

bool BaseScene::ShouldHandleTheme(MultiGate& gate) {
    return std::any_of(OnHandleTheme.begin(), OnHandleTheme.end(), [&](const auto& handle) { return handle(gate); });
}

void BaseScene::CheckForBackgroundMusic() {
    if (!IsSceneReady) return;
    const std::string ofTheme = ThemeManager::FindBackgroundMusic();
    if (ofTheme.empty()) return scene_.ShoutBackgroundMusic();
    IShouter::Current().EnableMusic(true);
    const auto* const settings =
        Settings::SceneSettings::Current().GetSceneSettings(engine::Application::Current().Scenes().Active().Name());
    IShouter::Current().ShoutRemoteMusic(ofTheme, settings ? settings->DefaultBackgroundVolume : -1,
                                         {scene_, [this] { scene_.ShoutBackgroundMusic(); }});
}

void BaseScene::ShowMiniGame() { SceneMutexes::Current().MiniGame.Release(); }
void BaseScene::HideMiniGame() { SceneMutexes::Current().MiniGame.Acquire(); }

void BaseScene::UnloadUnusedAssets() {
    if (jobQueue_ && !std::exchange(hasUnloadJob_, true)) jobQueue_->EnqueueJob(UnloadJob(), "UnloadUnusedAssets");
}

engine::Routine BaseScene::UnloadJob() {
    co_await engine::NextFrame();  // what nothing refers to is gone by then
    hasUnloadJob_ = false;
}

// Shortcuts

void BaseScene::TravelToScene(const std::string& sceneName, const std::string& loadingMessageKey,
                              const engine::ValueList& messageArgs) {
    scene_.FinishTravelToScene(sceneName, loadingMessageKey, messageArgs);
}

void BaseScene::GoToLobby() {
    // A match that ends behind whoever has logged out must not take them back.
    const bool isLoggedOut =
        ITraveler::Current().Destination() == Settings::SceneSettings::Current().LoginScene.SceneName;
    if (isLoggedOut && !IGameClient::Current().IsTheoreticallyConnected()) return;
    const std::string& lobby = Settings::SceneSettings::Current().LobbySceneName();
    TravelToScene(lobby.empty() ? "LobbyScene" : lobby, "PopupLoading.connecting");
}

void BaseScene::GoToGame() {
    const std::string game = Traveler::GameSceneName();
    CoreLogger::Traveler().Info()("Loading game scene: {0}", game);
    TravelToScene(game, "PopupLoading.connecting");
}

}  // namespace KestrowLib::Core::ScenesLogic
