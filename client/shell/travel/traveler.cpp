#include "client/shell/travel/traveler.h"

#include <algorithm>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/server/room_settings.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/configured_bundles.h"
#include "client/shell/waiting/splash_screen.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Scenes::ScenesGroupData;
using Settings::SceneSettings;

/// What the server says that a scene needs, beside what the scene itself asks for. It has a list for this game, and an
/// older one for all games, which counts for scenes that the former leaves out.
void AddConfiguredContent(TravelConfig& config) {
    using TandrelRudivirod::Domain::RoomSettings;
    if (const auto* scene = RoomSettings::GetSceneByName(config.SceneName)) {
        for (const auto& wanted : scene->Resources.Locations)
            config.AddAddressableResource({{wanted.Tags, wanted.MergeMode, wanted.LoadInTravel}});
        GameBundleHelper::AddBundles(scene->LoadingBundleName, scene->SceneBundleNames, config);
    } else {
        GameBundleHelper::AddBundlesFromSceneSettings(config);
        GameBundleHelper::AddBundlesFromRoomSettings(RoomInfo::Current().Name, config);
    }
}

void LoadChildScenes(const ScenesGroupData& group) {
    IOC::ActiveContainer::Resolve<Kestrow::SDK::Scenes::IScenesGroupLoader>()->LoadAsync(group);
}

}  // namespace

void Traveler::Describe(engine::ClassBuilder<Traveler>& type) {
    type.Inject(&Traveler::server_).Inject(&Traveler::scenes_).Inject(&Traveler::exitGame_);
}

void Traveler::OnAwake() {
    PersistentSingleton::OnAwake();
    cover_ = std::make_unique<TravelCover>(Object());
    ITraveler::SetCurrent(this);
    ILoadingPopup::SetCurrent(this);
    RegisterServerCommands();
}

void Traveler::RegisterServerCommands() {
    SubscribeToServerEvent("roomJoin", ServerCommandHandler::Of<&Traveler::OnRoomJoin>(this));
}

// Wishes

void Traveler::TravelToScene(TravelConfig config) {
    if (config.SceneName.empty()) {
        KWLog::W(CommonLogCategories::Traveler)("Can not travel to null or empty scene. Travel aborted.");
        return;
    }
    Traveler* const traveler = Instance();
    if (!traveler) return;
    AddConfiguredContent(config);
    KWLog::L(CommonLogCategories::Traveler)("[{0}] TravelToScene", config.SceneName);
    traveler->TravelTo(std::move(config));
}

void Traveler::TravelTo(TravelConfig config) {
    if (!pendingTravels_.empty()) {
        State().isInterrupted = true;
        pendingTravels_.resize(1, config);
    }
    pendingTravels_.push_back(std::move(config));
    if (IsLastTravel()) ProcessTravelQueue();
}

engine::Task<> Traveler::ProcessTravelQueue() {
    while (!pendingTravels_.empty()) {
        KWLog::L(CommonLogCategories::Traveler)("[{0}] Processing Queue", pendingTravels_.front().SceneName);
        State().isTraveling = true;
        worker_ = std::make_unique<TravelWorker>(*this, pendingTravels_.front());
        try {
            co_await worker_->Run();
        } catch (const std::exception&) {
            if (engine::Application::Current().IsQuitting()) co_return;
            worker_->LogException();  // also a call that ended with its player: the next travel must not wait for it
        }
        State().onTravelFinished.InvokeSafe();  // who travels on from here waits for this one's end
        State().onTravelFinished.Clear();
        State().isInterrupted = false;
        pendingTravels_.pop_front();
    }
    KWLog::L(CommonLogCategories::Traveler)("[{0}] Processing Queue", "End");
    EndQueueRun();
}

void Traveler::EndQueueRun() {
    using namespace Kestrow::SDK::Profiling;
    ScriptProfiler::Create<StartupStat>().Stop();
    ScriptProfiler::Create<EntryToLobbyOrGameStat>().Stop();
    cover_->ForgetIntro();
    worker_.reset();
    State().isTraveling = State().isPreparingScene = false;
    if (!loadingBundle_.empty())
        ITravelContent::Current().UnloadBundles(ITravelContent::Current().BundlesOf(std::exchange(loadingBundle_, {})));
    ITravelContent::Current().DumpLoaded();
    IGameClient::Current().ProcessPendingReconnect();
}

void Traveler::Interrrupt(bool clearUI) {
    State().isInterrupted = true;
    State().isTraveling = State().isPreparingScene = false;
    Traveler* const traveler = Instance();
    if (clearUI && traveler) traveler->cover_->Clear();
}

void Traveler::EnsureTravelState() {
    if (pendingTravels_.empty()) State().isTraveling = false;
}

// Where to

TravelConfig Traveler::SetTravelConfig(std::shared_ptr<const ScenesGroupAsset> group) {
    const ScenesGroupData& data = group->ScenesGroupData();
    const auto onFinished = [group] { LoadChildScenes(group->ScenesGroupData()); };
    TravelConfig config = TravelConfig::Default(data.ParentSceneName(), engine::Delegate<void()>::Free(onFinished));
    config.SetLoadingBundle(data.parentSceneBundles.LoadingBundleName);
    for (const std::string& bundle : data.parentSceneBundles.SceneBundleNames) config.AddMasterBundle(bundle);
    for (const auto& child : data.childScenes)
        if (child) config.AddAddressableResource(child->Resources());
    if (data.parentScene) config.AddAddressableResource(data.parentScene->Resources());
    return config;
}

std::string Traveler::GameSceneName() {
    if (const std::string own = IGameClient::Current().GameSceneName(); !own.empty()) return own;
    const SceneSettings& scenes = SceneSettings::Current();
    if (ScreenUtils::IsSquareDevice() && !scenes.AspectRatio4x3GameSceneName.empty())
        return scenes.AspectRatio4x3GameSceneName;
    const bool isTablet = ScreenUtils::IsTabletDevice() && !scenes.TabletGameSceneName.empty();
    return isTablet ? scenes.TabletGameSceneName : scenes.GameSceneName;
}

void Traveler::GoToGame(const std::shared_ptr<const ScenesGroupAsset>& group) { GoTo(GameSceneName(), group); }

void Traveler::GoToLobby(const std::shared_ptr<const ScenesGroupAsset>& group) {
    GoTo(SceneSettings::Current().LobbySceneName(), group);
}

void Traveler::GoTo(const std::string& scene, const std::shared_ptr<const ScenesGroupAsset>& group) {
    const bool isGroup = group && (scene.empty() || group->ScenesGroupData().ParentSceneName() == scene);
    TravelToScene(isGroup ? SetTravelConfig(group) : TravelConfig::Default(scene));
}

std::string Traveler::Destination() const {
    return pendingTravels_.empty() ? engine::Application::Current().Scenes().Active().Name()
                                   : pendingTravels_.back().SceneName;
}

void Traveler::OnRoomJoined(const engine::GameServerRoom& room) { room.isGame ? GoToGame() : GoToLobby(); }

/// The scene that is on follows a join by itself. Without one, or while it is being left for elsewhere, nobody else
/// would.
void Traveler::OnRoomJoin(const ServerCommand& command) {
    const auto room = command.Room();
    if (!room) return;
    const std::string scene = room->isGame ? GameSceneName() : SceneSettings::Current().LobbySceneName();
    const bool isOnTheWay =
        pendingTravels_.empty() ? CurrentScene::Get() != nullptr : pendingTravels_.back().SceneName == scene;
    if (!isOnTheWay) OnRoomJoined(*room);
}

/// The scene that the player was to see can't be shown.
engine::Task<> Traveler::LeaveRoom() {
    const auto room = server_->GetLastJoinedRoom();
    bool hasLeft = false;
    if (room && room->isGame) hasLeft = co_await exitGame_->SendAsync(true);
    if (!hasLeft) IConnectionStateService::Current().ForceDisconnect();
}

// What covers the screen

engine::Task<> Traveler::PerformIntro(TravelStyle style) {
    State().isTraveling = true;
    return cover_->PerformIntro(std::move(style));
}

void Traveler::PerformIntro(engine::Delegate<void()> onFinished) {
    PerformIntro(TravelStyle(1, TravelConfig::DefaultColor(), true)).OnDone([onFinished] { onFinished(); });
}

void Traveler::ReleaseScreen() {
    EnsureTravelState();
    if (!pendingTravels_.empty()) return;
    cover_->CancelIntro();
}

void Traveler::InitProgress(const TravelConfig& config) {
    if (loadingBundle_.empty()) loadingBundle_ = config.LoadingBundle;
    std::size_t steps = 4 + GetAllBundles(config).size();
    if (!SplashScreen::IsSplashVisible())
        steps += ITravelContent::Current().BundlesOf(loadingBundle_).size() + !config.Style.ShowLoading;
    progress_.Start(int(steps), TravelCover::TakeOverProgress());
}

ITravelContent::Names Traveler::GetAllBundles(const TravelConfig& config) {
    ITravelContent::Names all;
    for (const std::string& master : config.MasterBundles)
        for (const std::string& bundle : ITravelContent::Current().BundlesOf(master))
            if (std::find(all.begin(), all.end(), bundle) == all.end()) all.push_back(bundle);
    return all;
}

std::string Traveler::DownloadErrorText(const std::string& error) {
    // The category is always written; only who asked for it wants to read what went wrong.
    const bool isForExperts = KWLog::EnabledCategories().contains("kestrowlib.commonlogcategories.httpverbose");
    return isForExperts ? error : ILocales::Current().Get("PopupGeneric.FailedToLoadRequiredContent");
}

engine::Task<bool> Traveler::ShowDownloadError(const std::string& error) {
    const ILocales& texts = ILocales::Current();
    engine::CompletionSource<bool> answer;
    const auto decide = [answer](int button) mutable { answer.Complete(button == 0); };
    IOC::ActiveContainer::Resolve<INativeDialogs>()->Ask(
        texts.Get("PopupError.GenericTitle"), DownloadErrorText(error),
        {texts.Get("System.Buttons.TryAgain"), texts.Get("Generic.Cancel")}, engine::Delegate<void(int)>::Free(decide));
    return answer.Task();
}

}  // namespace KestrowLib
