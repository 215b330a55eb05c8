#include "client/shell/entry/entry_scene.h"

#include "client/connection/connection_helpers.h"
#include "client/core/diagnostics/core_logger.h"
#include "client/core/events/app_events.h"
#include "client/core/ioc/active_container.h"
#include "client/core/jobs/task_runner.h"
#include "client/core/neighbours/connection_events.h"
#include "client/core/neighbours/i_backend_endpoints.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_locales.h"
#include "client/core/neighbours/i_native_dialogs.h"
#include "client/core/neighbours/i_redirector.h"
#include "client/fx/sound/shouter.h"
#include "client/settings/project/scene_settings.h"
#include "client/settings/server/default_game_server_settings.h"
#include "client/settings/server/room_bundle_settings.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/theme/theme_manager.h"
#include "client/shell/travel/traveler.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/files/preferences.h"

namespace TandrelRudivirod::Application::ScenesLogic {
namespace {

using Kestrow::SDK::Diagnostics::CoreLogger;
using KestrowLib::ConnectionEvents;
using KestrowLib::IStartContent;
using KestrowLib::RequestError;
using KestrowLib::RequestErrorCode;
using KestrowLib::SplashScreen;
using KestrowLib::Settings::DefaultGameServerSettings;

constexpr const char* InitialPrefabs = "Prefabs/InitialPrefabs";
constexpr const char* NumSessions = "num_sessions";

constexpr const char* DEVICE_ID_ACTION = "haveDeviceId";
constexpr const char* SERVER_SETTINGS_ACTION = "haveServerSettings";
constexpr const char* BUNDLES_READY_ACTION = "bundlesReady";
constexpr const char* PRELOAD_READY_ACTION = "preloadReady";
constexpr const char* STORE_READY_ACTION = "storeReady";
constexpr const char* ADDRESSABLES_READY_ACTION = "addressablesReady";

/// Without it neither a login nor a game server can be asked for.
bool AreServersKnown() { return KestrowLib::IBackendEndpoints::Current().Endpoints().Contains("web"); }

}  // namespace

void EntryScene::Describe(engine::ClassBuilder<EntryScene>& type) {
    type.Base<Scene>()
        .Inject(&EntryScene::app_)
        .Inject(&EntryScene::serverSettings_)
        .Inject(&EntryScene::connection_)
        .Inject(&EntryScene::connectionData_)
        .Inject(&EntryScene::issues_)
        .Inject(&EntryScene::store_)
        .Inject(&EntryScene::terms_)
        .Inject(&EntryScene::content_)
        .Field("gameSceneGroupAsset", &EntryScene::gameSceneGroupAsset_)
        .Field("lobbySceneGroupAsset", &EntryScene::lobbySceneGroupAsset_);
}

// Its life

void EntryScene::OnAwake() {
    KeepInitialObjects();
    app_->Entry();
    Scene::OnAwake();
    KestrowLib::TaskRunner::Instance();
    Shouter::ZuruvevShouter::Instance();
    KestrowLib::Traveler::Instance();
    auto& preferences = engine::Application::Current().Get<engine::Preferences>();
    preferences.Set(NumSessions, preferences.GetInt(NumSessions) + 1);
    InitializeTravelGate();
    AddEventListener<&EntryScene::OnSettingsSyncComplete>(this);
    AddEventListener<&EntryScene::OnStoreInitialized>(this);
}

void EntryScene::OnStart() {
    Scene::OnStart();
    InitConnection();
    BaseScene().IsSceneReady = true;
    travelGate_.ClearPerformedActions();
}

void EntryScene::OnDie() {
    ConnectionEvents::OnInitialConnectionDataReady.RemoveListener<&EntryScene::OnInitialConnectionDataReady>(this);
    ConnectionEvents::OnDeviceIdDataReady.RemoveListener<&EntryScene::OnDeviceIdDataReady>(this);
    ConnectionEvents::OnInvalidKWToken.RemoveListener<&EntryScene::GoToLogin>(this);
    Scene::OnDie();
}

void EntryScene::KeepInitialObjects() {
    engine::Application& app = engine::Application::Current();
    const std::string path = KestrowLib::IRedirector::Current().Redirect(InitialPrefabs);
    const auto original = app.Assets().Load<const engine::SceneObject>(path);
    if (!original) throw engine::EngineException("The objects that outlive scenes are missing: " + path);
    KestrowLib::IOC::ActiveContainer::Instantiate(original).MakePersistent();
}

void EntryScene::InitializeTravelGate() {
    for (const char* action : {DEVICE_ID_ACTION, SERVER_SETTINGS_ACTION, BUNDLES_READY_ACTION, PRELOAD_READY_ACTION,
                               STORE_READY_ACTION, ADDRESSABLES_READY_ACTION})
        travelGate_.AddRequiredAction(action);
    travelGate_.OnGateStateChanged.AddListener<&EntryScene::ReadyToTravel>(this);
}

// What the game needs

void EntryScene::InitConnection() {
    ConnectionEvents::OnInvalidKWToken.AddListener<&EntryScene::GoToLogin>(this);
    ConnectionEvents::OnDeviceIdDataReady.AddListener<&EntryScene::OnDeviceIdDataReady>(this);
    if (IsConnectionDataValid()) return OnInitialConnectionDataReady();
    ConnectionEvents::OnInitialConnectionDataReady.AddListenerOnce<&EntryScene::OnInitialConnectionDataReady>(this);
}

bool EntryScene::IsConnectionDataValid() const {
    return !connectionData_->SessionId().empty() && !connectionData_->CountryCode().empty();
}

void EntryScene::OnInitialConnectionDataReady() {
    serverSettings_->InitializeSettingsFromServer();
    store_->Init();
}

void EntryScene::OnDeviceIdDataReady(const std::string& deviceId) {
    const auto onChecked = [this] { travelGate_.NotifyActionPerformed(DEVICE_ID_ACTION); };
    terms_->Check(deviceId, {*this, onChecked});
}

void EntryScene::OnStoreInitialized(const KestrowLib::StoreInitializedEvent&) {
    travelGate_.NotifyActionPerformed(STORE_READY_ACTION);
}

void EntryScene::OnSettingsSyncComplete(const KestrowLib::SyncCompleteEvent& event) {
    const bool isFromServer = event.Manager == static_cast<KestrowLib::ISettingsManager*>(&serverSettings_.Service());
    if (!event.Success || (isFromServer && !AreServersKnown())) return GotErrorInRequiredActions();
    if (isFromServer) UseGlobalProperties();
}

void EntryScene::UseGlobalProperties() {
    if (auto* controller = KestrowLib::GameController::Instance()) controller->OnReceivedGlobalProperties();
    const auto onPreloaded = [this] { travelGate_.NotifyActionPerformed(PRELOAD_READY_ACTION); };
    KestrowLib::ThemeManager::StartupPreload({*this, onPreloaded});
    SetupAddressables();
    DownloadInitialBundle();
    travelGate_.NotifyActionPerformed(SERVER_SETTINGS_ACTION);
    connection_->OnReceivedGlobalProperties();
}

void EntryScene::SetupAddressables() {
    const auto& settings = DefaultGameServerSettings::Current();
    const auto onReady = [this] { travelGate_.NotifyActionPerformed(ADDRESSABLES_READY_ACTION); };
    if (settings.Addressables.Hashes.IsEmpty())
        CoreLogger::AddressableContent().Info()("Addressables not enabled for project");
    const std::string version = content_->PlayerVersion();
    const auto* hash = version.empty() ? nullptr : settings.Addressables.Hashes[version].If<std::string>();
    if (!hash || hash->empty()) return onReady();
    content_->SetUpAddressables(deploymentMode_, settings.Configuration.StaticContentAddressablesUrl, *hash,
                                {*this, onReady});
}

void EntryScene::DownloadInitialBundle() {
    if (!DefaultGameServerSettings::Current().Configuration.LoadInitialBundleInEntry)
        return travelGate_.NotifyActionPerformed(BUNDLES_READY_ACTION);
    const std::string& name = KestrowLib::Settings::RoomBundleSettings::Current().InitialBundleName;
    masterBundle_ = name.empty() ? "initial" : name;
    if (!content_->HasMasterBundle(masterBundle_)) {
        CoreLogger::Bundles().Warning()("No initial master bundle defined in global properties");
        masterBundle_.clear();
        return travelGate_.NotifyActionPerformed(BUNDLES_READY_ACTION);
    }
    SplashScreen::ShowLoadingBar();
    content_->PreloadMasterBundle(
        masterBundle_, engine::Delegate<void(float)>::Free(&SplashScreen::UpdateLoadingProgress),
        engine::Delegate<void(const std::string&, bool)>::Of<&EntryScene::OnInitialBundle>(this));
}

/// A cancelled download gave nothing, either.
void EntryScene::OnInitialBundle(const std::string& error, bool isCancelled) {
    if (error.empty() && !isCancelled) return travelGate_.NotifyActionPerformed(BUNDLES_READY_ACTION);
    CoreLogger::Http().Error()("Download error: {0}", isCancelled ? "cancelled" : error);
    const KestrowLib::ILocales& texts = KestrowLib::ILocales::Current();
    const auto onAnswer = [this](int) { DownloadInitialBundle(); };
    KestrowLib::IOC::ActiveContainer::Resolve<KestrowLib::INativeDialogs>()->Ask(
        texts.Get("PopupError.GenericTitle"), texts.Get("PopupGeneric.FailedToLoadRequiredContent"),
        {texts.Get("Generic.Accept")}, {*this, onAnswer});
}

void EntryScene::ReadyToTravel(bool isOpen) {
    if (!isOpen) return;
    KestrowLib::IGameClient& client = KestrowLib::IGameClient::Current();
    if (!masterBundle_.empty()) client.OnInitialBundleDownloaded(masterBundle_);
    KestrowLib::IToasts::Current().Start();
    client.OnInitialSetupFinished();
    client.ClearPlayerCache();
}

// When the servers don't answer

void EntryScene::GotErrorInRequiredActions() {
    if (std::exchange(isAskingPlayer_, true)) return;
    const auto onRetry = [this] {
        isAskingPlayer_ = false;
        StartRequiredActions();
    };
    const auto onIgnored = [this] {
        isAskingPlayer_ = false;
        UseGlobalProperties();
    };
    const auto onStatus = [this, onRetry, onIgnored](bool isInMaintenance) {
        const auto code = isInMaintenance ? RequestErrorCode::Maintenance : RequestErrorCode::ConnectionLost;
        const bool canGoOn = !isInMaintenance && AreServersKnown();  // as the device remembers them
        issues_->NotifyError({.ErrorCode = code}, {*this, onRetry},
                             canGoOn ? engine::Delegate<void()>(*this, onIgnored) : engine::Delegate<void()>());
    };
    KestrowLib::ConnectionHelpers::RequestMaintenanceStatus({*this, onStatus});
}

void EntryScene::StartRequiredActions() {
    travelGate_.ClearPerformedActions();
    serverSettings_->InitializeSettingsFromServer();
}

// Where to

void EntryScene::RegisterServerCommands() {
    BaseScene().RegisterRoomJoinCommands();
    BaseScene().RegisterUserVariablesInitializedCommand();
}

void EntryScene::OnLobbyJoin() {
    Domain::ILobbyMode::Current().IsInTutorialGame = false;
    KestrowLib::Traveler::Instance()->GoToLobby(lobbySceneGroupAsset_);
}

void EntryScene::OnRoomJoin() {
    auto& lobby = Domain::ILobbyMode::Current();
    lobby.IsInTutorialGame = lobby.IsTutorialActive();
    KestrowLib::Traveler::Instance()->GoToGame(gameSceneGroupAsset_);
}

void EntryScene::GoToLogin() {
    FinishTravelToScene(KestrowLib::Settings::SceneSettings::Current().LoginScene.SceneName, {}, {});
}

/// The bar goes on where the splash has it.
void EntryScene::FinishTravelToScene(const std::string& sceneName, const std::string&, const engine::ValueList&) {
    SplashScreen::FinishEstLoading();
    KestrowLib::Traveler::TravelToScene(KestrowLib::TravelConfig::Transparent(sceneName, {}, false)
                                            .SetInitialProgress(SplashScreen::LoadingProgress()));
}

}  // namespace TandrelRudivirod::Application::ScenesLogic
