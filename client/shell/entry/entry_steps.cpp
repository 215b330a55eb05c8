#include "client/shell/entry/entry_steps.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/jobs/task_runner.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_admin_menu.h"
#include "client/base/core/neighbours/i_backend_endpoints.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/base/core/neighbours/i_redirector.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/server/room_bundle_settings.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/theme/theme_manager.h"
#include "client/shell/travel/traveler.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/files/preferences.h"
#include "engine/web/web_address.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Diagnostics::CoreLogger;
namespace Profiling = Kestrow::SDK::Profiling;
using Settings::DefaultGameServerSettings;

constexpr const char* InitialPrefabs = "Prefabs/InitialPrefabs";
constexpr const char* NumSessions = "num_sessions";

constexpr const char* DEVICE_ID_ACTION = "haveDeviceId";
constexpr const char* SERVER_SETTINGS_ACTION = "haveServerSettings";
constexpr const char* BUNDLES_READY_ACTION = "bundlesReady";
constexpr const char* PRELOAD_READY_ACTION = "preloadReady";
constexpr const char* STORE_READY_ACTION = "storeReady";
constexpr const char* ADDRESSABLES_READY_ACTION = "addressablesReady";

/// Without it neither a login nor a game server can be asked for.
bool AreServersKnown() {
    const engine::Table endpoints = IBackendEndpoints::Current().Endpoints();
    const auto* address = endpoints["web"].If<std::string>();
    return address && engine::WebAddress::Parse(*address);
}

}  // namespace

void EntrySteps::Describe(engine::ClassBuilder<EntrySteps>& type) {
    type.Inject(&EntrySteps::app_)
        .Inject(&EntrySteps::serverSettings_)
        .Inject(&EntrySteps::connection_)
        .Inject(&EntrySteps::connectionData_)
        .Inject(&EntrySteps::device_)
        .Inject(&EntrySteps::issues_)
        .Inject(&EntrySteps::terms_)
        .Inject(&EntrySteps::network_)
        .Inject(&EntrySteps::content_);
}

std::shared_ptr<EntrySteps> EntrySteps::Create() { return IOC::ActiveContainer::CreateInstance<EntrySteps>(); }

EntrySteps::~EntrySteps() {
    EndWatch();
    if (isAskingPlayer_) issues_->RemoveNotifications();  // the player has come in all the same
    ClearEventListeners();
    Profiling::ScriptProfiler::Create<Profiling::EntrySceneStat>().Stop();
    Profiling::ScriptProfiler::Create<Profiling::EntryToLobbyOrGameStat>().Start();
}

void EntrySteps::StartConnection() {
    Profiling::ScriptProfiler::Create<Profiling::StartupToEntryStat>().Stop();
    Profiling::ScriptProfiler::Create<Profiling::EntrySceneStat>().Start();
    Profiling::ScriptProfiler::Create<Profiling::EntryAwakeStat>().Start();
    KeepInitialObjects();
    app_->Entry();
}

void EntrySteps::Prepare() {
    TaskRunner::Instance();
    Traveler::Instance();
    IToasts::Current().Start();
    auto& preferences = engine::Application::Current().Get<engine::Preferences>();
    preferences.Set(NumSessions, preferences.GetInt(NumSessions) + 1);
    for (const char* action : {DEVICE_ID_ACTION, SERVER_SETTINGS_ACTION, BUNDLES_READY_ACTION, PRELOAD_READY_ACTION,
                               STORE_READY_ACTION, ADDRESSABLES_READY_ACTION})
        travelGate_.AddRequiredAction(action);
    travelGate_.OnGateStateChanged.AddListener<&EntrySteps::ReadyToTravel>(this);
    AddEventListener<&EntrySteps::OnSettingsSyncComplete>(this);
    AddEventListener<&EntrySteps::OnStoreInitialized>(this);
    Profiling::ScriptProfiler::Create<Profiling::EntryTasksStat>().Start();
    Profiling::ScriptProfiler::Create<Profiling::EntryAwakeStat>().Stop();
    notice_ = std::make_unique<WaitingNotice>(
        issues_, [] { return "connection.waiting.settings"; },
        engine::Delegate<void()>::Of<&EntrySteps::StartRequiredActions>(this));
    FetchGlobalProperties();
}

void EntrySteps::Start() {
    InitConnection();
    IAdminMenu::Current().Init({*this, [this] { deployMode_ = IStartContent::DeployMode::Pre; }});
    travelGate_.ClearPerformedActions();
}

void EntrySteps::KeepInitialObjects() {
    engine::Application& app = engine::Application::Current();
    const std::string path = IRedirector::Current().Redirect(InitialPrefabs);
    const auto original = app.Assets().Load<const engine::SceneObject>(path);
    if (!original) throw engine::EngineException("The objects that outlive scenes are missing: " + path);
    IOC::ActiveContainer::Instantiate(original).MakePersistent();
}

// What the game needs

void EntrySteps::InitConnection() {
    ConnectionEvents::OnInvalidKWToken.AddListener<&EntrySteps::GoToLogin>(this);
    ConnectionEvents::OnDeviceIdDataReady.AddListener<&EntrySteps::OnDeviceIdDataReady>(this);
    if (IsConnectionDataValid()) return OnInitialConnectionDataReady();
    ConnectionEvents::OnInitialConnectionDataReady.AddListenerOnce<&EntrySteps::OnInitialConnectionDataReady>(this);
}

bool EntrySteps::IsConnectionDataValid() const {
    return !connectionData_->SessionId().empty() && !connectionData_->CountryCode().empty();
}

void EntrySteps::OnInitialConnectionDataReady() {
    network_->InitOrActivate();
    IPurchases::Current().StartStore();
}

void EntrySteps::OnDeviceIdDataReady(const std::string& deviceId) {
    const auto onChecked = [this] { travelGate_.NotifyActionPerformed(DEVICE_ID_ACTION); };
    terms_->Check(deviceId, {*this, onChecked});
}

void EntrySteps::OnStoreInitialized(const Services::InApps::StoreInitializedEvent&) {
    travelGate_.NotifyActionPerformed(STORE_READY_ACTION);
}

void EntrySteps::FetchGlobalProperties() {
    notice_->Begin();
    serverSettings_->InitializeSettingsFromServer();
}

/// Saving is nothing that the game waits for; it is refused while the settings are fetched. Whoever asks for global
/// properties later tells what becomes of that.
void EntrySteps::OnSettingsSyncComplete(const SyncCompleteEvent& event) {
    if (event.State != SyncSettingsState::CompleteSync) return;
    const bool isFromServer = event.Manager == static_cast<ISettingsManager*>(&serverSettings_.Service());
    if (isFromServer && hasGlobalProperties_) return;
    if (!event.Success || (isFromServer && !AreServersKnown())) return GotErrorInRequiredActions(event.Manager);
    if (isFromServer) UseGlobalProperties();
}

void EntrySteps::UseGlobalProperties() {
    if (std::exchange(hasGlobalProperties_, true)) return;
    notice_->End();
    if (isAskingPlayer_) issues_->RemoveNotifications();
    if (auto* controller = GameController::Instance()) controller->OnReceivedGlobalProperties();
    const auto onPreloaded = [this] { travelGate_.NotifyActionPerformed(PRELOAD_READY_ACTION); };
    ThemeManager::StartupPreload({*this, onPreloaded});
    if (setsUpAddressables) SetupAddressables();
    DownloadInitialBundle();
    travelGate_.NotifyActionPerformed(SERVER_SETTINGS_ACTION);
    connection_->OnReceivedGlobalProperties();
    device_->InitializeIds();
}

void EntrySteps::SetupAddressables() {
    if (std::exchange(hasAddressables_, true)) return;
    const auto& settings = DefaultGameServerSettings::Current();
    const auto onReady = [this] { travelGate_.NotifyActionPerformed(ADDRESSABLES_READY_ACTION); };
    if (settings.Addressables.Hashes.IsEmpty())
        CoreLogger::AddressableContent().Info()("Addressables not enabled for project");
    const std::string version = content_->PlayerVersion();
    const auto* hash = version.empty() ? nullptr : settings.Addressables.Hashes[version].If<std::string>();
    if (!hash || hash->empty()) return onReady();
    content_->SetUpAddressables(deployMode_, settings.Configuration.StaticContentAddressablesUrl, *hash,
                                {*this, onReady});
}

void EntrySteps::DownloadInitialBundle() {
    if (!DefaultGameServerSettings::Current().Configuration.LoadInitialBundleInEntry)
        return travelGate_.NotifyActionPerformed(BUNDLES_READY_ACTION);
    const std::string& name = Settings::RoomBundleSettings::Current().InitialBundleName;
    masterBundle_ = name.empty() ? "initial" : name;
    if (!content_->HasMasterBundle(masterBundle_)) {
        CoreLogger::Bundles().Warning()("No initial master bundle defined in global properties");
        masterBundle_.clear();
        return travelGate_.NotifyActionPerformed(BUNDLES_READY_ACTION);
    }
    SplashScreen::FinishEstLoading();
    SplashScreen::ShowLoadingBar();
    content_->PreloadMasterBundle(
        masterBundle_, engine::Delegate<void(float)>::Free(&SplashScreen::UpdateLoadingProgress),
        engine::Delegate<void(const std::string&, bool)>::Of<&EntrySteps::OnInitialBundle>(this));
}

/// A cancelled download gave nothing, either.
void EntrySteps::OnInitialBundle(const std::string& error, bool isCancelled) {
    if (error.empty() && !isCancelled) return travelGate_.NotifyActionPerformed(BUNDLES_READY_ACTION);
    const std::string problem = isCancelled ? "cancelled" : error;
    CoreLogger::Http().Error()("Download error: {0}", problem);
    const ILocales& texts = ILocales::Current();
    const auto onAnswer = [this](int) { DownloadInitialBundle(); };
    IOC::ActiveContainer::Resolve<INativeDialogs>()->Ask(texts.Get("PopupError.GenericTitle"),
                                                         Traveler::DownloadErrorText(problem),
                                                         {texts.Get("Generic.Accept")}, {*this, onAnswer});
}

void EntrySteps::ReadyToTravel(bool isOpen) {
    if (!isOpen) return;
    Profiling::ScriptProfiler::Create<Profiling::EntryTasksStat>().Stop();
    IGameClient& client = IGameClient::Current();
    if (!masterBundle_.empty()) client.OnInitialBundleDownloaded(masterBundle_);
    client.OnInitialSetupFinished();
    client.ClearPlayerCache();
}

// When the servers don't answer

void EntrySteps::GotErrorInRequiredActions(engine::Ref<ISettingsManager> failed) {
    if (std::exchange(isAskingPlayer_, true)) return;
    notice_->End();
    const auto onRetry = [this, failed] {
        isAskingPlayer_ = false;
        if (!hasGlobalProperties_)
            StartRequiredActions();
        else if (failed)
            failed->SyncSettings(SyncSettingsState::CompleteSync);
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
    ConnectionHelpers::RequestMaintenanceStatus({*this, onStatus});
}

void EntrySteps::StartRequiredActions() {
    travelGate_.ClearPerformedActions();
    FetchGlobalProperties();
}

// Where to

void EntrySteps::GoToLogin() {
    if (!setsUpAddressables) SetupAddressables();
    TravelToScene(Settings::SceneSettings::Current().LoginScene.SceneName);
}

void EntrySteps::TravelToScene(const std::string& sceneName) {
    Traveler::TravelToScene(TravelConfig::Transparent(sceneName, {}, false));
}

}  // namespace KestrowLib
