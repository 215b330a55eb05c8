#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/jobs/routine_job_queue.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/react/event.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/shell/neighbours/i_scene_loading_screen.h"
#include "client/shell/scenes/camera_adapter.h"
#include "client/shell/scenes/i_scene.h"

namespace KestrowLib {
struct FriendExtract;
}  // namespace KestrowLib

namespace KestrowLib::Core::ScenesLogic {

/// What every scene has, of whichever family: what kind it is, its jobs, the end of a travel into it, its music, the
/// count of unread messages and the answers to the game server's common commands.
class BaseScene : public ICurrentScene {
public:
    explicit BaseScene(IScene& scene) : scene_(scene) {}

    bool IsScene(Kestrow::SDK::Scenes::SceneType type) const { return Includes(scene_.GetSceneType(), type); }
    bool IsLogin() const override { return IsScene(Kestrow::SDK::Scenes::SceneType::Login); }
    bool IsLobby() const override { return IsScene(Kestrow::SDK::Scenes::SceneType::Lobby); }
    bool IsGame() const override { return IsScene(Kestrow::SDK::Scenes::SceneType::Game); }
    bool IsEntry() const { return IsScene(Kestrow::SDK::Scenes::SceneType::Entry); }

    /// Empty: the scene is named after its type.
    std::string SceneName;
    /// The travel into it has ended: the player can use it.
    bool IsSceneReady = false;
    std::unique_ptr<ICameraAdapter> MainCamera;
    engine::Vec3 InitialCameraPos;
    ScreenAspectRatio AspectRatio = ScreenAspectRatio::Unknown;
    engine::Ref<ISceneLoadingScreen> LoadingScreen;
    bool IsLoadingPopupOpen = false;
    /// Whoever shows purchases in another way mutes what the scene would say.
    bool PurchaseFeedbackMuted = false;
    std::int32_t GamesPlayed = 0, GamesWon = 0;
    /// The scene is being left.
    bool ClearListenersOnNextTick = false;

    // The steps of a scene's life, in this order. The scene calls them.

    void InitializeJobQueue() { jobQueue_.emplace(scene_.Host()).Start(); }
    void InitializeData();
    void InitializeLoadingScreen();
    void InitializeManagers() { scene_.SetupBackground(); }
    // Each frame:
    void OnUpdateNotifications();
    void OnClearListeners();
    void OnCheckBackButton() { scene_.CheckForBackButton(); }
    // For travels:
    void OnLeave();
    void OnArrived();
    // At its end:
    void StopJobQueue();
    void ResetData();

    // The end of a travel into the scene

    /// Runs the scene's set-up tasks one after the other.
    void StartTravelCompleteTasks(engine::Delegate<void()> onFinished);
    void TravelFinished();

    // Unread messages

    /// Each subscriber answers how many it has.
    std::vector<engine::Delegate<int()>> OnGatherUnreadCount;
    Kestrow::SDK::React::Event<int> OnNotificationsUpdated;
    /// -1 until they were counted.
    int NotificationsCount() const { return notificationsCount_; }
    /// Counts them in the next frame, however often it is asked.
    void UpdateNotifications() { isCountDue_ = true; }
    /// Tells this number without keeping it.
    void ForceUpdateNotification(int count) { OnNotificationsUpdated.InvokeSafe(count); }

    /// The first that answers true dresses the scene, and opens the gate.
    std::vector<engine::Delegate<bool(MultiGate&)>> OnHandleTheme;
    bool ShouldHandleTheme(MultiGate& gate);
    /// Ends when the theme of the season has dressed the scene.
    static engine::Routine WaitForThemeManager();
    /// Ends when the lobby's campaigns are there, or haven't come in time.
    static engine::Routine WaitForCampaigns();

    // Music and minigame

    void CheckForBackgroundMusic();
    void RefreshBackgroundMusic() { CheckForBackgroundMusic(); }
    void ShowMiniGame();
    void HideMiniGame();

    RoutineJobQueue& JobQueue() { return *jobQueue_; }
    void UnloadUnusedAssets() override;

    // Shortcuts

    void TravelToScene(const std::string& sceneName, const std::string& loadingMessageKey = {},
                       const engine::ValueList& messageArgs = {});
    void GoToLobby() override;
    void GoToGame();

    // The wheel of extra bonuses. Whatever is missing on the way to it ends the attempt.

    /// For an item that was bought.
    engine::Task<> OpenVipRoulette(std::string itemId);
    /// For an advert that was watched.
    engine::Task<> OpenAdRouletteByItem(std::string itemId, std::string benefitId);
    static void OpenAdRouletteByConfig(const engine::Table& config, const engine::Table& summary);
    /// The item that the advert has earned; an empty table for none.
    engine::Task<engine::Table> GetAdTicketReward(std::string itemId, std::string benefitId);

    /// Forgets the next tournament, and asks for it and for those that are on.
    void RequestTournamentData();

    // The game server's common commands

    /// All of them.
    void RegisterCommonCommands();
    void RegisterRoomJoinCommands();
    void RegisterUserVariablesInitializedCommand();
    /// Something was paid for with the player's coins or credits.
    void OnReceivedDeleteCurrencyEvent(const engine::GameServerObject& params);
    /// Tells everybody of a payment; none is none.
    static void NotifyPayment(const engine::GameServerObject& payment);

    // Friends who play other games of the house, as the friends manager hears of them.

    void OnReceivedNewListFriends(const std::vector<FriendExtract>& friends);
    void OnFriendOffline(const FriendExtract& gone);
    void OnReceivedNewFriend(const FriendExtract& come);

private:
    void OnUserVariablesInitialized(const ServerCommand&);
    void OnReceivedProfile(const engine::GameServerObject& params);
    void OnReceivedCurrencyPacks(const engine::GameServerObject& params);
    void OnReceivedLobbyOG(const engine::GameServerObject& params);
    void OnUserPayment(const engine::GameServerObject& params);
    void OnReceivedUserPayments(const engine::GameServerObject& params);
    void OnLoginUserPayments(const engine::GameServerObject& params);
    void OnReceivedListFriends(const engine::GameServerObject& params);
    void OnReceivedLobbyUsers(const engine::GameServerObject& params);
    void OnFriendUpdate(const engine::GameServerObject& params, bool isOnline);

    static void OpenRoulette(engine::Table content);
    engine::Routine UnloadJob();
    engine::Routine RunTravelCompleteTasks(std::vector<engine::Routine> tasks, engine::Delegate<void()> onFinished);

    IScene& scene_;
    std::optional<RoutineJobQueue> jobQueue_;
    engine::RoutineHandle travelCompleteTasks_;
    int notificationsCount_ = -1;
    bool isCountDue_ = false;
    bool hasUnloadJob_ = false;
};

}  // namespace KestrowLib::Core::ScenesLogic
