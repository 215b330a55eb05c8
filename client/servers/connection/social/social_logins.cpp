#include "client/servers/connection/social/social_logins.h"

#include <algorithm>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/events/global_listeners.h"
#include "client/base/core/extensions/culture_code.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/servers/connection/answer_in_time.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/net/rest/backend.h"
#include "engine/app/application.h"
#include "engine/files/preferences.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;

constexpr const char* SettingsAsset = "settings/facebook";
constexpr const char* GamesSettingsAsset = "settings/google_play";
constexpr const char* PermissionKey = "facebook.permissions.";
constexpr std::int64_t UsableMargin = 5 * 60 * 1000;
/// As the backend says that a platform's token is worth nothing.
constexpr std::int64_t TokenRefusedCode = 5;

RequestError LoginRefused(const char* message, bool isPlayersChoice = false) {
    return {message, RequestErrorCode::LoginError, isPlayersChoice};
}

/// When the player came back from the pages of a platform; nothing while they are there.
class PlayersReturn : public engine::Tracked, Events::GlobalListeners {
public:
    PlayersReturn() { AddEventListener<&PlayersReturn::OnPause>(this); }
    ~PlayersReturn() override { ClearEventListeners(); }
    bool IsLongAgo() const { return since_ && engine::GameSeconds() > *since_ + LongestAnswer; }

private:
    void OnPause(const Events::AppLifeCyclePauseEvent& event) {
        since_ = event.PauseState ? std::nullopt : std::optional(engine::GameSeconds());
    }
    std::optional<double> since_;
};

/// False for a player who is back in the game for a while: some kits never tell that their pages were left.
template <class T>
Task<bool> IsAnswered(Task<T> question) {
    question.Error();  // a late one is nobody's
    const PlayersReturn player;
    const std::function<bool()> isOver = [&] { return question.IsDone() || player.IsLongAgo(); };
    co_await engine::Until(isOver);
    co_return question.IsDone();
}

/// Keeps the backend's side of the login alive. Nobody waits for it.
Task<> RefreshAtBackend(std::string path, Table credentials) {
    try {
        co_await Backend::Form(path, credentials);
    } catch (const std::exception& error) {
        ConnectionLogger::Service().Debug()("The backend didn't refresh the login: {0}", error.what());
    }
}

}  // namespace

void FacebookRuntimeSettings::Describe(engine::ClassBuilder<FacebookRuntimeSettings>& type) {
    type.Base<DataAsset>()
        .Field("appId", &FacebookRuntimeSettings::AppId)
        .Field("appIdDemo", &FacebookRuntimeSettings::AppIdDemo)
        .Field("appIdDev", &FacebookRuntimeSettings::AppIdDev)
        .Field("appPage", &FacebookRuntimeSettings::AppPage)
        .Field("loginPermissions", &FacebookRuntimeSettings::LoginPermissions)
        .Field("cookie", &FacebookRuntimeSettings::Cookie)
        .Field("frictionlessRequests", &FacebookRuntimeSettings::FrictionlessRequests)
        .Field("logging", &FacebookRuntimeSettings::Logging)
        .Field("status", &FacebookRuntimeSettings::Status)
        .Field("xfbml", &FacebookRuntimeSettings::Xfbml);
}

std::shared_ptr<const FacebookRuntimeSettings> FacebookRuntimeSettings::Current() {
    auto asset = engine::Application::Current().Assets().Load<const FacebookRuntimeSettings>(SettingsAsset);
    return asset ? asset : std::make_shared<const FacebookRuntimeSettings>();
}

const std::string& FacebookRuntimeSettings::AppIdOfEnvironment() const {
    const std::string environment = IProjectSettings::Current().GetBackofficeEnvironmentLabel();
    return environment == "DEV" ? AppIdDev : environment == "DEMO" ? AppIdDemo : AppId;
}

std::vector<std::string> SplitPermissions(const std::string& scope) {
    std::vector<std::string> permissions;
    for (std::size_t start = 0; start <= scope.size();) {
        const std::size_t end = std::min(scope.find(',', start), scope.size());
        if (end > start) permissions.push_back(scope.substr(start, end - start));
        start = end + 1;
    }
    return permissions;
}

// The kit

void FacebookSigningService::Describe(engine::ClassBuilder<FacebookSigningService>& type) {
    type.Implements<IFacebookSigningService>()
        .Inject(&FacebookSigningService::plugin_)
        .Inject(&FacebookSigningService::outside_);
}

void FacebookSigningService::PostInjection() {
    Events::GlobalEventManager::AddListener<&FacebookSigningService::OnTermsAccepted>(this);
}

/// Each login says it once more.
void FacebookSigningService::OnTermsAccepted(const Events::TermsOfServiceAcceptedEvent&) {
    areTermsAccepted_ = true;
    SetUpTracking();
}

Task<bool> FacebookSigningService::InitOrActivate() {
    if (!plugin_->IsInitialized()) return Init();
    plugin_->ActivateApp();
    return Task<bool>::Done(true);
}

/// Once; whoever asks meanwhile waits for the same end. A start that has failed is tried again.
Task<bool> FacebookSigningService::Init() {
    if (plugin_->IsInitialized()) return Task<bool>::Done(true);
    if (!start_ || start_->IsDone()) start_ = Start();
    return *start_;
}

Task<bool> FacebookSigningService::Start() {
    const auto settings = FacebookRuntimeSettings::Current();
    const FacebookKitOptions options{.AppId = settings->AppIdOfEnvironment(),
                                     .Locale = CultureCode(),
                                     .Cookie = settings->Cookie,
                                     .FrictionlessRequests = settings->FrictionlessRequests,
                                     .Logging = settings->Logging,
                                     .Status = settings->Status,
                                     .Xfbml = settings->Xfbml};
    const bool isReady = co_await plugin_->Init(options);
    if (isReady) {
        plugin_->ActivateApp();
        SetUpTracking();
    } else {
        ConnectionLogger::Facebook().Error()("Failed to Initialize the Facebook SDK");
    }
    co_return isReady;
}

/// Only players who have agreed to the terms, and let advertisers know them, are followed.
Task<> FacebookSigningService::SetUpTracking() {
    if (!areTermsAccepted_ || !plugin_->IsInitialized() || std::exchange(isTrackingSet_, true)) co_return;
    const std::string id = co_await outside_->AdvertisingId();
    plugin_->SetAdvertiserTrackingEnabled(!id.empty());
}

Task<std::optional<AccessToken>> FacebookSigningService::Login(std::string permissions) {
    const bool isReady = co_await Init();
    if (!isReady) throw ConnectionException(LoginRefused("There is no social network"));
    std::vector<std::string> names = SplitPermissions(permissions);
    const auto login = plugin_->LogInWithReadPermissions(std::move(names));
    const bool isAnswered = co_await IsAnswered(login);
    const auto token = isAnswered ? login.Result() : std::nullopt;
    if (!token) {
        ConnectionLogger::Facebook().Error()("Null access token. Login probably cancelled.");
    } else if (token->TokenString.empty()) {
        ConnectionLogger::Facebook().Warning()("Logged in with NULL access token. Logging out");
        Logout();
    }
    co_return token;
}

// Permissions

void FacebookPermissionService::Describe(engine::ClassBuilder<FacebookPermissionService>& type) {
    type.Implements<IFacebookPermissionService>().Inject(&FacebookPermissionService::plugin_);
}

bool FacebookPermissionService::ShouldAskForPermission(const std::string& scope) const {
    const auto& known = engine::Application::Current().Get<engine::Preferences>();
    const auto names = SplitPermissions(scope);
    return std::any_of(names.begin(), names.end(), [&](const auto& name) { return !known.Has(PermissionKey + name); });
}

void FacebookPermissionService::SaveAcceptedPermissions(const std::string& scope) {
    for (const std::string& name : SplitPermissions(scope))
        engine::Application::Current().Get<engine::Preferences>().Set(PermissionKey + name, 1);
}

bool FacebookPermissionService::ArePermissionsGranted(const std::string& scope) const {
    static const std::vector<std::string> None;
    const auto& token = plugin_->CurrentAccessToken();
    const auto& granted = token ? token->Permissions : None;
    const auto names = SplitPermissions(scope);
    return std::all_of(names.begin(), names.end(), [&](const std::string& name) {
        return std::find(granted.begin(), granted.end(), name) != granted.end();
    });
}

// The social network

void FacebookPlatformService::Describe(engine::ClassBuilder<FacebookPlatformService>& type) {
    type.Base<BaseLoginPlatformService>()
        .Implements<ISocialPlatformService>()
        .With(IOC::ServiceQualifierAttribute("Facebook"))
        .Inject(&FacebookPlatformService::signing_);
}

Task<Table> FacebookPlatformService::AskPlayer(std::string permissions) {
    const int edition = connectionData_->LoginEdition;
    const auto token = co_await signing_->Login(std::move(permissions));
    EnsureSamePlayer(edition, RequestErrorCode::LoginError);
    if (!token || token->TokenString.empty()) throw ConnectionException(LoginRefused("Facebook Login Error", !token));
    co_return Table{{"token", token->TokenString}};
}

Task<Table> FacebookPlatformService::FetchNewCredentials() {
    return AskPlayer(FacebookRuntimeSettings::Current()->LoginPermissions);
}

Task<Table> FacebookPlatformService::FetchCredentials() {
    if (signing_->IsLoggedIn() && IsTokenUsable()) {
        const Table credentials{{"token", signing_->Token()->TokenString}};
        return Task<Table>::Done(credentials);
    }
    return FetchNewCredentials();
}

Task<KestrowToken> FacebookPlatformService::Login(Table parameters) {
    const auto* permissions = parameters["permissions"].If<std::string>();
    const std::string scope = permissions ? *permissions : FacebookRuntimeSettings::Current()->LoginPermissions;
    const Table credentials = co_await AskPlayer(scope);
    try {
        co_return co_await FetchToken("/login/facebook/token", credentials, RequestErrorCode::LoginError);
    } catch (const ConnectionException& error) {
        ForgetRefusedToken(error);
        throw;
    }
}

Task<> FacebookPlatformService::Renew() {
    if (!signing_->IsLoggedIn() || !IsTokenUsable()) return Task<>::Done();
    return RenewToken("/login/facebook/token", {{"token", signing_->Token()->TokenString}});
}

Task<KestrowToken> FacebookPlatformService::Merge() {
    try {
        co_return co_await BaseLoginPlatformService::Merge();
    } catch (const ConnectionException& error) {
        ForgetRefusedToken(error);
        throw;
    }
}

/// Otherwise the network would give it again at the next try.
void FacebookPlatformService::ForgetRefusedToken(const ConnectionException& error) {
    if (error.BackendCode == TokenRefusedCode) signing_->Logout();
}

bool FacebookPlatformService::IsTokenUsable() const {
    const auto& token = signing_->Token();
    const std::int64_t now = engine::Application::Current().WallClock().UtcMilliseconds();
    return token && !token->TokenString.empty() && token->ExpirationTime > now + UsableMargin;
}

/// The network may vouch for somebody else by now, who doesn't take over the player's account.
Task<> FacebookPlatformService::LoginIfNotLogged() {
    if (!signing_->IsLoggedIn()) {
        co_await FetchNewCredentials();
    } else if (!IsTokenUsable()) {
        co_await signing_->RefreshCurrentAccessToken();
        if (!IsTokenUsable()) throw ConnectionException(LoginRefused("Facebook Login Error"));
    }
    const Table credentials{{"token", signing_->Token() ? signing_->Token()->TokenString : std::string()}};
    RefreshAtBackend("/login/facebook/refreshToken", credentials);
}

// The games services

void GooglePlayRuntimeSettings::Describe(engine::ClassBuilder<GooglePlayRuntimeSettings>& type) {
    type.Base<DataAsset>()
        .Field("clientId", &GooglePlayRuntimeSettings::ClientId)
        .Field("webAppClientId", &GooglePlayRuntimeSettings::WebAppClientId);
}

void GooglePlaySigningService::Describe(engine::ClassBuilder<GooglePlaySigningService>& type) {
    type.Implements<IGooglePlaySigningService>().Inject(&GooglePlaySigningService::plugin_);
}

void GooglePlaySigningService::PostInjection() {
    const auto settings =
        engine::Application::Current().Assets().Load<const GooglePlayRuntimeSettings>(GamesSettingsAsset);
    if (!settings) return;
    plugin_->SetClientIds(settings->ClientId, settings->WebAppClientId);
    ConnectionLogger::GooglePlay().Info()("Integration setup: ClientId {0}, WebAppClientId {1}", settings->ClientId,
                                          settings->WebAppClientId);
}

Task<GamesLogin> GooglePlaySigningService::Login() {
    GamesLogin login;
    const auto signIn = plugin_->ManuallyAuthenticate();
    const bool isAnswered = co_await IsAnswered(signIn);
    login.Status = isAnswered ? signIn.Result() : LoginStatus::Cancelled;
    if (login.Status == LoginStatus::SignedIn) {
        login.Code = co_await plugin_->RequestServerSideAccess();
    } else {
        ConnectionLogger::GooglePlay().Error()("LoginStatus.Error: {0}", login.Status);
    }
    co_return login;
}

void GooglePlayLoginPlatformService::Describe(engine::ClassBuilder<GooglePlayLoginPlatformService>& type) {
    type.Base<BaseLoginPlatformService>()
        .Implements<ISocialPlatformService>()
        .With(IOC::ServiceQualifierAttribute("GooglePlay"))
        .Inject(&GooglePlayLoginPlatformService::signing_);
}

Task<Table> GooglePlayLoginPlatformService::FetchCredentials() {
    const int edition = connectionData_->LoginEdition;
    const GamesLogin login = co_await signing_->Login();
    EnsureSamePlayer(edition, RequestErrorCode::LoginError);
    const bool isCancelled = login.Status == LoginStatus::Cancelled;
    if (login.Code.empty()) throw ConnectionException(LoginRefused("Google Play Login Error", isCancelled));
    co_return Table{{"id_token", login.Code}};
}

Task<KestrowToken> GooglePlayLoginPlatformService::Login(Table) {
    const Table credentials = co_await FetchCredentials();
    co_return co_await FetchToken("/login/google-play/token", credentials, RequestErrorCode::LoginError);
}

/// Whom the games services know is asked nothing.
Task<> GooglePlayLoginPlatformService::Renew() {
    if (!signing_->IsAuthenticated()) co_return;
    const GamesLogin login = co_await signing_->Login();
    const Table credentials{{"id_token", login.Code}};
    if (!login.Code.empty()) co_await RenewToken("/login/google-play/token", credentials);
}

/// The code of an earlier login is used up: only a new one shows the backend that the player is still there.
Task<> GooglePlayLoginPlatformService::LoginIfNotLogged() {
    const Table credentials = co_await FetchCredentials();
    RefreshAtBackend("/login/google-play/refreshToken", credentials);
}

}  // namespace KestrowLib
