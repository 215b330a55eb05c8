#include "client/servers/connection/social/apple_login.h"

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/util/collections/enum_extensions.h"
#include "client/servers/net/rest/backend.h"
#include "engine/data/json.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;

constexpr const char* AppleError = "Apple login error";
constexpr const char* AppleTokenPath = "/login/apple/token";

RequestError NotSignedIn(LoginStatus status) {
    using Kestrow::SDK::Extensions::EnumExtensions::ToString;
    return {"Apple login error. Current status: " + ToString(status), RequestErrorCode::LoginError,
            status == LoginStatus::Cancelled};
}

}  // namespace

void AppleUserName::Describe(ClassBuilder<AppleUserName>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("firstName", &AppleUserName::FirstName)
        .Field("lastName", &AppleUserName::LastName);
}

void AppleUser::Describe(ClassBuilder<AppleUser>& type) {
    type.Field("name", &AppleUser::UserName).Field("email", &AppleUser::Email);
}

void AppleLoginPlatformService::Describe(engine::ClassBuilder<AppleLoginPlatformService>& type) {
    type.Base<BaseLoginPlatformService>()
        .With(IOC::ServiceQualifierAttribute("Apple"))
        .Inject(&AppleLoginPlatformService::signing_);
}

void AppleLoginPlatformService::PostInjection() {
    signing_->OnCredentialsRevoked.AddListener({*this, [this] { isRevoked_ = true; }});
}

/// Gives the backend's name for this login.
Task<std::string> AppleLoginPlatformService::SignIn() {
    using Kestrow::SDK::Extensions::HashtableExtensions::Get;
    Table question;
    try {
        question = co_await Backend::Get<Table>("/login/apple/mobile");
    } catch (const Kestrow::SDK::Http::Exceptions::RestResponseException&) {
        throw ConnectionException(NotSignedIn(LoginStatus::Error));
    }
    const std::string state = Get(question, "state", ""), nonce = Get(question, "nonce", "");
    const Task<LoginStatus> login = signing_->Login(nonce, state);
    const std::function<bool()> isOver = [this, login] { return login.IsDone() || isRevoked_; };
    co_await engine::Until(isOver);
    if (isRevoked_) throw ConnectionException({AppleError, RequestErrorCode::LoginError});
    if (login.Result() != LoginStatus::SignedIn) throw ConnectionException(NotSignedIn(login.Result()));
    co_return state;
}

/// Whoever is still signed in isn't asked again.
Task<Table> AppleLoginPlatformService::FetchCredentials() {
    std::string state;
    const LoginStatus status = co_await signing_->Status();
    if (status != LoginStatus::SignedIn || !connectionData_->IsValidKwToken()) {
        state = co_await SignIn();
    }
    co_return Proof(state);
}

Table AppleLoginPlatformService::Proof(const std::string& state) const {
    const AppleCredentials& credentials = signing_->Credentials();
    Table fields{{"id_token", credentials.IdentityToken}, {"state", state}, {"code", credentials.AuthorizationCode}};
    if (credentials.User.IsUserValid()) fields["user"] = engine::WriteJson(credentials.User.ToHash(true)).value();
    return fields;
}

/// With what the platform still holds of the last time that the player signed in.
Task<> AppleLoginPlatformService::Renew() {
    const LoginStatus status = co_await signing_->Status();
    if (status != LoginStatus::SignedIn || signing_->Credentials().IdentityToken.empty()) co_return;
    const Table credentials = Proof("");
    co_await RenewToken(AppleTokenPath, credentials);
}

Task<KestrowToken> AppleLoginPlatformService::Login(Table) {
    isRevoked_ = false;
    const Table credentials = co_await FetchCredentials();
    co_return co_await FetchToken(AppleTokenPath, credentials, RequestErrorCode::LoginError);
}

}  // namespace KestrowLib
