#include "client/servers/connection/connection_data_provider.h"

#include <openssl/rand.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/server/connection_settings.h"
#include "engine/app/application.h"
#include "engine/culture/culture.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;
using Kestrow::SDK::Http::Exceptions::RestResponseException;
using Settings::BaseGameSettings;
using Settings::ConnectionSettings;

constexpr const char* CountryKey = "kestrowCountry";
constexpr const char* SessionIdKey = "kestrowSessionId";
constexpr const char* SessionExpirationKey = "kestrowSessionIdExpiration";
constexpr const char* TokenKey = "kestrowToken";
constexpr const char* RestOfTheWorld = "ROW";
constexpr int CountryTimeout = 30;
/// Nobody waits longer for what isn't needed to play.
constexpr double LongestWaitForCountry = 2;
constexpr int MaintenanceTimeout = 1;

std::int64_t Now() { return engine::Application::Current().WallClock().UtcMilliseconds(); }

/// 36 characters: 8-4-4-4-12 hexadecimal digits.
std::string MakeGuid() {
    std::string bytes(16, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(bytes.size())) != 1)
        throw engine::EngineException("There is no chance to be had");
    bytes[6] = char((bytes[6] & 0x0f) | 0x40);  // made by chance,
    bytes[8] = char((bytes[8] & 0x3f) | 0x80);  // as the standard marks it
    std::string text = engine::Culture::Invariant().ToLower(Kestrow::SDK::Converters::HexConverter::ToString(bytes));
    for (const std::size_t at : {8, 13, 18, 23}) text.insert(at, "-");
    return text;
}

/// The backend's refusal in the words of the connection.
ConnectionException ToConnectionException(const RestResponseException& error) {
    const int status = error.Response ? int(error.Response->Response().ResponseCode()) : 0;
    const std::string type = error.Response ? error.Response->GetErrorType() : std::string();
    return ConnectionException(RequestError::FromStatus(status, engine::Culture::Invariant().ToUpper(type)));
}

Task<Table> AskBackend(Task<Table> answer) {
    try {
        co_return co_await answer;
    } catch (const RestResponseException& error) {
        throw ToConnectionException(error);
    }
}

LoginPlatform PlatformOf(const std::string& authType) {
    static constexpr std::pair<const char*, LoginPlatform> Platforms[] = {{"KESTROW", LoginPlatform::Guest},
                                                                          {"FACEBOOK", LoginPlatform::Facebook},
                                                                          {"APPLE", LoginPlatform::Apple},
                                                                          {"GOOGLEPLAY", LoginPlatform::GooglePlay},
                                                                          {"HUAWEI", LoginPlatform::Huawei}};
    for (const auto& [name, platform] : Platforms)
        if (authType == name) return platform;
    return LoginPlatform::None;
}

}  // namespace

void ConnectionDataProvider::Describe(engine::ClassBuilder<ConnectionDataProvider>& type) {
    type.Implements<IConnectionData, IConnectionDataProvider>().Inject(&ConnectionDataProvider::device_);
}

ConnectionDataProvider::ConnectionDataProvider() { ILoginState::SetCurrent(this); }

// Country and session

Task<std::string> ConnectionDataProvider::FetchCountryCode() {
    if (countryCode_.empty()) countryCode_ = Prefs::Get(CountryKey, "");
    if (!countryCode_.empty()) co_return countryCode_;
    const Task<> answer = AskForCountry();
    const auto isAnswered = [answer] { return answer.IsDone(); };
    co_await engine::UntilOrAfter(LongestWaitForCountry, isAnswered);
    if (countryCode_.empty()) countryCode_ = RestOfTheWorld;  // until the answer comes, or the next start
    co_return countryCode_;
}

Task<> ConnectionDataProvider::AskForCountry() {
    std::string url = BaseGameSettings::Current().CountryEndPoint;
    if (url.empty()) url = IProjectSettings::Current().GetGameHost() + "/country";
    const Table noParameters;
    const WebResponse response = co_await HTTPClient::GetAsync(url, noParameters, CountryTimeout);
    const auto& answer = response.GetResultHash();
    const auto* code = answer && !response.HasError() ? (*answer)["country_code"].If<std::string>() : nullptr;
    if (code && !code->empty()) {
        countryCode_ = *code;
        Prefs::Set(CountryKey, countryCode_);
    } else {
        ConnectionLogger::Service().Error()(
            "Error fetching country code. Did you set the end point url in Project Settings?");
    }
}

std::string ConnectionDataProvider::FetchSessionId() {
    if (sessionExpirationTime_ == -1)
        sessionExpirationTime_ = Prefs::Get<std::int64_t>(SessionExpirationKey, sessionExpirationTime_);
    if (sessionId_.empty()) sessionId_ = Prefs::Get(SessionIdKey, "");
    if (!IsValidSession()) {
        sessionId_ = MakeGuid();
        Prefs::Set(SessionIdKey, sessionId_);
        RefreshLastSessionTimeCheck();
        didCreateNewSession_ = true;
        OnSessionIdRefreshed.InvokeSafe(sessionId_);
    }
    return sessionId_;
}

bool ConnectionDataProvider::IsValidSession() const { return !sessionId_.empty() && Now() < sessionExpirationTime_; }

void ConnectionDataProvider::RefreshLastSessionTimeCheck() {
    const std::int32_t seconds = ConnectionSettings::Instance()
                                     ? ConnectionSettings::Instance()->SessionInactivityTime
                                     : BaseGameSettings::Current().DefaultSessionInactivityTime;
    sessionExpirationTime_ = Now() + std::int64_t(std::max(seconds, 0)) * 1000;
    Prefs::Set(SessionExpirationKey, sessionExpirationTime_);
}

std::int32_t ConnectionDataProvider::ServerReconnectTime() const {
    return ConnectionSettings::Instance() ? ConnectionSettings::Instance()->ServerReconnectTime
                                          : BaseGameSettings::Current().DefaultServerReconnectTime;
}

// The login that the device remembers

void ConnectionDataProvider::FetchKwToken() {
    if (token_) return;
    std::string stored = Prefs::Get(TokenKey, "", true);
    const bool isInTheClear = stored.empty();
    if (isInTheClear) stored = Prefs::Get(TokenKey, "");
    if (stored.empty()) return;
    const auto json = engine::ParseJson(stored);
    if (const auto* table = json ? json->If<Table>() : nullptr) {
        token_ = KestrowToken::CreateOrNull<KestrowToken>(*table, true);
    } else {
        ConnectionLogger::Service().Warning()("Cannot parse cached kwtoken. Updating from old version.");
        token_.emplace().AuthToken = stored;
    }
    ICampaigns::Current().Initialize(token_->AuthToken);
    if (!isInTheClear) return;
    Prefs::Set(TokenKey, stored, true);
    Prefs::DeleteKey(TokenKey);
}

bool ConnectionDataProvider::IsFreshKwTokenDue() const {
    return token_ && Now() > token_->ValidUntil - token_->ExpiresIn / 2;
}

void ConnectionDataProvider::RenewKwToken(const KestrowToken& token) {
    token_ = token;
    Prefs::Set(TokenKey, engine::WriteJson(token.ToHash(true)).value(), true);
    Prefs::RequestSave();
    ICampaigns::Current().Initialize(token.AuthToken);
}

void ConnectionDataProvider::UpdateLoginData(const std::optional<KestrowToken>& token, LoginPlatform platform) {
    ++LoginEdition;
    loginPlatform_ = platform;
    didCreateNewSession_ = true;
    credentials_.reset();  // they were of the login before
    if (token) return RenewKwToken(*token);
    token_.reset();
    Prefs::Set(TokenKey, "", true);
    Prefs::RequestSave();
}

std::string ConnectionDataProvider::NativeDeviceIdSHA1() {
    if (nativeDeviceIdSHA1_.empty()) {
        // The first versions of the game kept the proof itself. Their guests stay who they are.
        const std::string file = engine::Application::Current().Settings().data + "/guest_secret";
        const std::string kept = engine::ReadTextFile(file).value_or("");
        if (kept.find_first_not_of("0123456789") == kept.npos) nativeDeviceIdSHA1_ = kept;
    }
    if (nativeDeviceIdSHA1_.empty()) {
        const std::string id = device_->NativeId();
        if (!id.empty()) nativeDeviceIdSHA1_ = Kestrow::SDK::Extensions::CipherExt::GenerateSHA1(id);
    }
    return nativeDeviceIdSHA1_;
}

// With the backend

/// False when the backend refuses that server.
Task<bool> ConnectionDataProvider::AskForServer(std::optional<std::int32_t> hostId) {
    Table query;
    if (hostId) query.Set("forceServer", std::to_string(*hostId));
    try {
        const Table answer = co_await Backend::Get<Table>("/game/server", query);
        server_ = std::make_shared<GameServerConfiguration>(
            GameServerConfiguration::CreateOrNull<GameServerConfiguration>(answer, true));
        co_return true;
    } catch (const RestResponseException& error) {
        if (hostId && error.Response &&
            (error.Response->CheckResponseCode(404) || error.Response->CheckResponseCode(400)))
            co_return false;
        throw ToConnectionException(error);
    }
}

/// The match that the player sits in is on the server of before. One that the backend refuses is gone, and what it
/// held with it.
Task<> ConnectionDataProvider::FetchGameServerConfiguration() {
    std::vector<std::optional<std::int32_t>> wishes;
    if (migration_) wishes.push_back(std::exchange(migration_, std::nullopt));
    if (server_) wishes.push_back(server_->Id);
    wishes.push_back({});  // any
    for (const auto& host : wishes) {
        const bool isFound = co_await AskForServer(host);
        if (isFound) co_return;
    }
}

Task<> ConnectionDataProvider::FetchCredentials(bool isNewSession) {
    const int edition = LoginEdition;
    const Table answer =
        co_await AskBackend(Backend::Ask<Table>(isNewSession ? "/login/session/new" : "/login/session/status"));
    if (edition != LoginEdition)
        throw ConnectionException({"Somebody has logged in or out meanwhile", RequestErrorCode::Native});
    const auto* credentials = answer["gameServerCredentials"].If<Table>();
    if (!credentials) throw ConnectionException({"No credentials for the game server", RequestErrorCode::Native});
    credentials_ = std::make_shared<GameServerCredentials>(
        GameServerCredentials::CreateOrNull<GameServerCredentials>(*credentials, true));
    didCreateNewSession_ = false;
    const auto* auth = answer["authData"].If<Table>();
    TakeAuthData(auth ? AuthData::CreateOrNull<AuthData>(*auth, true) : AuthData());
    UpdateAuthExpiration(answer);
    loginPlatform_ = PlatformOf(authData_.AuthType);
    ConnectionLogger::Service().Debug()("Update Login Platform after recieve: {0}", authData_.AuthType);
}

/// A guest who joins an account may play on as somebody else.
void ConnectionDataProvider::TakeAuthData(AuthData data) {
    authData_ = std::move(data);
    const std::int64_t account = authData_.IdUser();
    if (account == 0 || account == player_) return;
    if (player_ != 0) ForgetPlayer();
    player_ = account;
}

void ConnectionDataProvider::ForgetPlayer() {
    player_ = 0;
    ++playerNumber_;
    ConnectionEvents::OnPlayerGone.InvokeSafe();
}

Task<bool> ConnectionDataProvider::FetchMaintenanceStatus() {
    const IProjectSettings& project = IProjectSettings::Current();
    ConnectionLogger::Service().Debug()("Checking for maintenance");
    const std::string url = project.GetGameHost() + "/home/game/" + project.GetGameName() +
                            "/maintenance?environment=" + project.GetEnvironmentLabel();
    const Table noParameters;
    const WebResponse response = co_await HTTPClient::GetAsync(url, noParameters, MaintenanceTimeout);
    if (response.HasError()) {
        ConnectionLogger::Service().Warning()("Maintenance check failed (connection error?)");
        co_return false;
    }
    const auto& answer = response.GetResultHash();
    const auto* status = answer ? (*answer)["maintenance"].If<bool>() : nullptr;
    const bool isClosed = status && *status;
    co_return isClosed;
}

// The account

void ConnectionDataProvider::UpdateAuthExpiration(const Table& answer) {
    const auto* expiration = answer["accountExpiration"].If<Table>();
    authExpiration_ = expiration ? AuthExpiration::CreateOrNull<AuthExpiration>(*expiration, true) : AuthExpiration();
    ConnectionLogger::Service().Debug()("Status: {0}, AuthExpireDate: {1}", authExpiration_.Status,
                                        authExpiration_.ExpirationDate);
}

void ConnectionDataProvider::OnPostMerge(UserMergeResponse result) {
    mergeResult_ = result;
    ICampaigns::Current().KnockMergeGuestDecisionPoint();
    ConnectionEvents::OnPostMerge.InvokeSafe();
}

void ConnectionDataProvider::PurgeCachedData() {
    UpdateLoginData({}, LoginPlatform::None);
    mergeResult_ = UserMergeResponse::NOTHING_TO_MERGE;
    didCreateNewSession_ = false;
    nativeDeviceIdSHA1_.clear();
    migration_.reset();
    credentials_.reset();
    authData_ = {};
    server_.reset();
    ForgetPlayer();
}

}  // namespace KestrowLib
