#include "client/servers/connection/social/apple_login.h"

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/servers/net/rest/backend.h"
#include "engine/data/json.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;

constexpr const char* AppleError = "Apple login error";

RequestError NotSignedIn(const std::string& status) {
    return {Extensions::MiscExt::Fmt("Apple login error. Current status: {0}", status), RequestErrorCode::LoginError};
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

/// Whoever is still signed in isn't asked again.
Task<Table> AppleLoginPlatformService::FetchCredentials() {
    std::string state;
    if (!signing_->IsSignedIn() || !connectionData_->IsValidKwToken()) {
        using Kestrow::SDK::Extensions::HashtableExtensions::Get;
        const Table question = co_await Backend::Get<Table>("/login/apple/mobile");
        state = Get(question, "state", "");
        const std::string nonce = Get(question, "nonce", "");
        const bool isSignedIn = co_await signing_->Login(nonce, state);
        if (!isSignedIn) throw ConnectionException(NotSignedIn("NotSignedIn"));
    }
    const AppleCredentials& credentials = signing_->Credentials();
    Table fields{{"id_token", credentials.IdentityToken}, {"state", state}, {"code", credentials.AuthorizationCode}};
    if (credentials.User.IsUserValid()) fields["user"] = engine::WriteJson(credentials.User.ToHash(true)).value();
    co_return fields;
}

Task<KestrowToken> AppleLoginPlatformService::Login(Table) {
    Table credentials;
    isRevoked_ = false;
    try {
        credentials = co_await FetchCredentials();
    } catch (const Kestrow::SDK::Http::Exceptions::RestResponseException&) {
        throw ConnectionException(NotSignedIn("Error"));
    }
    if (isRevoked_) throw ConnectionException({AppleError, RequestErrorCode::LoginError});
    co_return co_await FetchToken("/login/apple/token", credentials, RequestErrorCode::LoginError);
}

}  // namespace KestrowLib
