#include "client/servers/connection/login_platforms.h"

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_connection_issue_notifier.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/servers/connection/answer_in_time.h"
#include "client/servers/connection/connection_logger.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/rest/backend.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;
using Kestrow::SDK::Http::Exceptions::RestResponseException;

constexpr const char* PendingDelete = "PENDING_DELETE";
constexpr const char* TokenPath = "/login/guest/token";

std::int64_t CodeOf(const RestResponseException& error) { return error.Response ? error.Response->Result().Code : 0; }

/// Whose token it is; 0 for nobody's.
Task<std::int64_t> AccountOf(KestrowToken token) {
    const Table headers{{"Authorization", "Bearer " + token.AuthToken}};
    const Task<Table> request = Backend::Await<Table>([&](auto& client, const auto& completed) {
        client.Post("/login/session/status", {}, {}, headers, BackendWebService::WebApi, completed);
    });
    const Table answer = co_await request;
    const auto* auth = answer["authData"].If<Table>();
    co_return auth ? AuthData::CreateOrNull<AuthData>(*auth, true).IdUser() : 0;
}

/// Whoever goes on as another player isn't at the guest's table any more.
RequestIssueCode WhatItCosts(UserMergeResponse response) {
    if (response == UserMergeResponse::NOTHING_TO_MERGE) return RequestIssueCode::None;
    if (response == UserMergeResponse::NEW_USER) return RequestIssueCode::MergeNewUser;
    const bool isPlaying = ICurrentScene::Current().IsGame() && !RoomInfo::IsWaiting() && !RoomInfo::IsOver();
    return isPlaying ? RequestIssueCode::MergeLeavesMatch : RequestIssueCode::None;
}

Task<bool> AskPlayer(RequestIssueCode issue) {
    engine::CompletionSource<bool> answer;
    const auto say = [answer](bool accepted) {
        return engine::Delegate<void()>::Free([answer, accepted]() mutable { answer.Complete(accepted); });
    };
    IOC::ActiveContainer::Resolve<IConnectionIssueNotifier>()->NotifyIssue(issue, say(true), say(false));
    return answer.Task();
}

std::string MergePath(const std::string& provider, const char* step) {
    return RESTClient::MakePath("/login/{0}/{1}", {provider, step});
}

}  // namespace

void BaseLoginPlatformService::Describe(engine::ClassBuilder<BaseLoginPlatformService>& type) {
    type.Implements<ILoginPlatformService>().Inject(&BaseLoginPlatformService::connectionData_);
}

void BaseLoginPlatformService::EnsureSamePlayer(int edition, RequestErrorCode onFailure) const {
    if (edition != connectionData_->LoginEdition)
        throw ConnectionException({"Somebody has logged in or out meanwhile", onFailure});
}

Task<KestrowToken> BaseLoginPlatformService::FetchToken(std::string path, Table credentials,
                                                        RequestErrorCode onFailure) {
    const int edition = connectionData_->LoginEdition;
    try {
        Task<Table> request = Backend::Form<Table>(path, credentials, Backend::Asker::Game);
        // Two accounts that are becoming one aren't given up: that may have happened.
        if (onFailure == RequestErrorCode::LoginError) request = InTime(request, onFailure);
        const Table answer = co_await request;
        const KestrowToken token = KestrowToken::CreateOrNull<KestrowToken>(answer, true);
        EnsureSamePlayer(edition, onFailure);
        if (token.AuthToken.empty()) throw ConnectionException({"The answer holds no token", onFailure});
        connectionData_->UpdateLoginData(token, Platform());
        co_return token;
    } catch (const RestResponseException& error) {
        throw ConnectionException({error.what(), onFailure}, CodeOf(error));
    }
}

/// What proves a player may be somebody else's by now, who doesn't take over the account.
Task<> BaseLoginPlatformService::RenewToken(std::string path, Table credentials) {
    try {
        const Table answer = co_await Backend::Form<Table>(path, credentials);
        const KestrowToken token = KestrowToken::CreateOrNull<KestrowToken>(answer, true);
        const std::int64_t account = co_await AccountOf(token);
        if (account != 0 && account == connectionData_->GetCachedIdUser()) connectionData_->RenewKwToken(token);
    } catch (const RestResponseException& error) {
        ConnectionLogger::Service().Warning()("No fresh login: {0}", error.what());  // the old one may still do
    }
}

/// The backend says what becomes of the two accounts before anything happens to them.
Task<KestrowToken> BaseLoginPlatformService::Merge() {
    using Kestrow::SDK::Extensions::EnumExtensions::ToString;
    const std::string provider = ProviderKey();
    if (provider.empty())
        throw ConnectionException(
            {"Merge to " + ToString(Platform()) + " not supported", RequestErrorCode::MergeError});
    const Table credentials = co_await FetchNewCredentials();
    const std::string path = MergePath(provider, "mergeType");
    ConnectionLogger::Service().Info()("Pre Evaluate Merge {0}", path);
    std::string verdict;
    try {
        verdict = co_await Backend::Form<std::string>(path, credentials);
    } catch (const RestResponseException& error) {
        throw ConnectionException({error.what(), RequestErrorCode::MergeError}, CodeOf(error));
    }
    using Kestrow::SDK::Extensions::EnumExtensions::TryParse;
    const auto parsed = TryParse(verdict, engine::TypeOf<UserMergeResponse>());
    const auto response = UserMergeResponse(parsed.value_or(-1));
    if (response < UserMergeResponse::NOTHING_TO_MERGE || response > UserMergeResponse::EXIST_USER_MERGED)
        throw ConnectionException({"Unknown merge result", RequestErrorCode::MergeError});
    ConnectionLogger::Service().Info()("Pre Evaluate Merge result: {0}", response);

    const bool isMerged = response == UserMergeResponse::NEW_USER || response == UserMergeResponse::EXIST_USER;
    const RequestIssueCode issue = WhatItCosts(response);
    if (issue != RequestIssueCode::None) {
        const bool accepted = co_await AskPlayer(issue);
        if (!accepted) throw ConnectionException({"The player keeps the guest", RequestErrorCode::MergeError, true});
    }
    KestrowToken token;
    if (isMerged) {
        const Table fresh = co_await FetchCredentials();  // some can be used only once
        const std::string mergePath = MergePath(provider, "merge");
        ConnectionLogger::Service().Info()("Complete Merge {0}", mergePath);
        token = co_await FetchToken(mergePath, fresh, RequestErrorCode::MergeError);
    } else {
        token = co_await LogInInstead(credentials);
    }
    connectionData_->OnPostMerge(response);
    co_return token;
}

/// With what the backend has just seen; with something new where it takes nothing twice.
Task<KestrowToken> BaseLoginPlatformService::LogInInstead(Table credentials) {
    const std::string path = MergePath(ProviderKey(), "token");
    try {
        co_return co_await FetchToken(path, credentials, RequestErrorCode::MergeError);
    } catch (const ConnectionException& error) {
        if (!error.BackendCode) throw;
    }
    const Table fresh = co_await FetchCredentials();
    co_return co_await FetchToken(path, fresh, RequestErrorCode::MergeError);
}

bool BaseLoginPlatformService::IsCancelDeleteAccountOptionAvailable() const {
    return connectionData_->GetCachedAuthExpiration().Status == PendingDelete;
}

Task<> BaseLoginPlatformService::CancelDeleteAccount() {
    if (!IsCancelDeleteAccountOptionAvailable()) {
        ConnectionLogger::Service().Warning()("Cancel delete account request is not available");
        co_return;
    }
    ConnectionLogger::Service().Info()("Cancel delete account request");
    try {
        co_await Backend::Post("/login/cancel");
    } catch (const RestResponseException& error) {
        throw ConnectionException({error.what(), RequestErrorCode::CancelDeleteAccountError});
    }
    connectionData_->UpdateAuthExpiration({});
}

void BaseLoginPlatformService::DeleteAccount() {
    ConnectionLogger::Service().Warning()("Delete account request is not available");
}

void GuestLoginPlatformService::Describe(engine::ClassBuilder<GuestLoginPlatformService>& type) {
    type.Base<BaseLoginPlatformService>().With(IOC::ServiceQualifierAttribute("Guest"));
}

Task<Table> GuestLoginPlatformService::FetchCredentials() {
    const std::string secret = connectionData_->NativeDeviceIdSHA1();
    if (secret.empty()) throw ConnectionException({"The device has no id", RequestErrorCode::LoginError});
    return Task<Table>::Done(Table{{"secret", secret}});
}

Task<KestrowToken> GuestLoginPlatformService::Login(Table) {
    const Table credentials = co_await FetchCredentials();
    co_return co_await FetchToken(TokenPath, credentials, RequestErrorCode::LoginError);
}

Task<> GuestLoginPlatformService::Renew() {
    const std::string secret = connectionData_->NativeDeviceIdSHA1();
    return secret.empty() ? Task<>::Done() : RenewToken(TokenPath, {{"secret", secret}});
}

ILoginPlatformService* BaseLoginPlatformProviderService::GetPlatformService(LoginPlatform platform) {
    const char* qualifier = platform == LoginPlatform::Guest        ? "Guest"
                            : platform == LoginPlatform::Facebook   ? "Facebook"
                            : platform == LoginPlatform::GooglePlay ? "GooglePlay"
                                                                    : nullptr;
    if (!qualifier) return nullptr;
    const auto service =
        IOC::ActiveContainer::Resolve<ILoginPlatformService>(IOC::ServiceQualifierAttribute::Qualify({qualifier}));
    return service ? &service.Service() : nullptr;
}

}  // namespace KestrowLib
