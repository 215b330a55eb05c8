#pragma once

#include <deque>
#include <memory>
#include <string>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/requests/i_room_requests.h"
#include "client/shell/travel/scene_loader_service.h"
#include "client/shell/travel/travel_cover.h"
#include "client/shell/travel/travel_progress.h"
#include "client/shell/travel/travel_worker.h"

namespace KestrowLib {

/// Takes the player from one scene to another, the only way to change the screen:
///   Traveler::TravelToScene(Traveler::SetTravelConfig(lobbyGroup));
/// One travel runs at a time. A wish that comes meanwhile waits, in place of any that waited before, and makes the
/// running travel skip what it hasn't loaded yet. See TravelWorker for the stages of a travel.
class Traveler : public PersistentSingleton<Traveler>, public ITraveler, public ILoadingPopup {
public:
    using ScenesGroupAsset = Kestrow::SDK::Scenes::ScenesGroupAsset;

    static void Describe(engine::ClassBuilder<Traveler>& type);

    /// A wish without a scene is refused.
    static void TravelToScene(TravelConfig config);
    /// The wish to be in a group of scenes, with all that the group needs.
    static TravelConfig SetTravelConfig(std::shared_ptr<const ScenesGroupAsset> group);

    // By the scenes that the project settings name. Where that is the parent of the group, to the whole group.

    void GoToGame(const std::shared_ptr<const ScenesGroupAsset>& group = {});
    void GoToLobby(const std::shared_ptr<const ScenesGroupAsset>& group = {});
    /// For this device.
    static std::string GameSceneName();
    /// Follows the player into a match or the lobby. For joins that no scene can follow.
    void OnRoomJoined(const engine::GameServerRoom& room);

    /// A travel is under way, or its cover was shown ahead of it.
    static bool IsTraveling() { return State().isTraveling; }
    /// The new scene is setting itself up.
    static bool IsPreparingScene() { return State().isPreparingScene; }
    /// Where the last travel leads, or led.
    static const std::string& LastScene() { return State().lastScene; }
    /// Raised at the very end of the running travel, however it ends; then all listeners are gone.
    static Kestrow::SDK::React::Event<>& OnTravelFinished() { return State().onTravelFinished; }

    /// The running travel skips the rest of its way.
    static void Interrrupt(bool clearUI);
    /// Nobody travels any more, unless somebody waits to.
    void EnsureTravelState();

    /// Covers the screen ahead of a travel that the server is asked to start. When it refuses, ReleaseScreen.
    engine::Task<> PerformIntro(TravelStyle style);
    /// The wait is over without a travel.
    void ReleaseScreen() override;
    void HideLoadingDim() { cover_->HideLoadingDim(); }

    /// Asks the player whether to try again.
    static engine::Task<bool> ShowDownloadError(const std::string& error);
    /// The error itself for those who watch the network, else words that everybody understands.
    static std::string DownloadErrorText(const std::string& error);

    // For the folders below

    void TravelToScene(const std::string& scene) override { TravelToScene(TravelConfig::Default(scene)); }
    bool IsOnTheWay() const override { return IsTraveling(); }
    std::string Destination() const override;
    void PerformIntro(engine::Delegate<void()> onFinished) override;
    using ILoadingPopup::ShowLoadingPopup;
    void ShowLoadingPopup(const std::string& waiter, const std::string& reason,
                          engine::Delegate<void()> onShown) override {
        cover_->ShowLoadingPopup(waiter, reason).OnDone([onShown] { onShown(); });
    }
    void HideLoadingPopup(const std::string& waiter) override { cover_->HideLoadingPopup(waiter); }
    void HideLoadingPopup() override { cover_->HideLoadingPopup(); }
    bool IsLoadingShown() const override { return cover_->IsLoadingShown(); }

protected:
    void OnAwake() override;
    void OnLateUpdate() override { cover_->PositionDim(); }
    void RegisterServerCommands() override;

private:
    friend class TravelWorker;

    struct Flags {
        std::string lastScene;
        bool isTraveling = false, isPreparingScene = false, isInterrupted = false;
        Kestrow::SDK::React::Event<> onTravelFinished;
    };
    static Flags& State() { return engine::Application::Current().Get<Flags>(); }

    void TravelTo(TravelConfig config);
    void GoTo(const std::string& scene, const std::shared_ptr<const ScenesGroupAsset>& group);
    engine::Task<> ProcessTravelQueue();
    void EndQueueRun();
    bool IsLastTravel() const { return pendingTravels_.size() == 1; }
    void OnRoomJoin(const ServerCommand& command);

    void InitProgress(const TravelConfig& config);
    void SetProgress(float fraction) { progress_.SetProgress(fraction); }
    void NextDownload() { progress_.NextDownload(); }
    void ShowProgress(float progress) { cover_->SetProgress(progress); }
    /// The bundles of all master bundles, each once.
    static ITravelContent::Names GetAllBundles(const TravelConfig& config);
    void LeaveServer() { LeaveRoom(); }
    engine::Task<> LeaveRoom();

    IOC::ServiceBridge<IGameServerClient> server_;
    IOC::ServiceBridge<Kestrow::SDK::Scenes::ISceneLoaderService> scenes_;
    IOC::ServiceBridge<TandrelRudivirod::Domain::Requests::IExitGameRequest> exitGame_;

    std::deque<TravelConfig> pendingTravels_;  ///< the first one runs; at most one waits behind it
    std::unique_ptr<TravelWorker> worker_;
    std::unique_ptr<TravelCover> cover_;
    TravelProgress progress_{engine::Delegate<void(float)>::Of<&Traveler::ShowProgress>(this)};

    // The content of the scene that is on.
    std::string loadingBundle_;
    ITravelContent::Names loadedBundles_;
    ITravelContent::Locations loadedLocations_;
};

}  // namespace KestrowLib
