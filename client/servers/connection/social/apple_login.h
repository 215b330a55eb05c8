#pragma once

#include "client/servers/connection/login_platforms.h"
#include "client/servers/connection/social/social_ports.h"

namespace KestrowLib {

struct AppleUserName : Kestrow::SDK::Serialization::Record<AppleUserName> {
    std::string FirstName, LastName;
    static void Describe(ClassBuilder<AppleUserName>& type);
};
struct AppleUser : Kestrow::SDK::Serialization::Record<AppleUser> {
    AppleUserName UserName;
    std::string Email;
    static void Describe(ClassBuilder<AppleUser>& type);

    bool IsUserValid() const { return !UserName.FirstName.empty() && !UserName.LastName.empty() && !Email.empty(); }
};
/// What the platform proves its user with; secrets.
struct AppleCredentials {
    std::string IdentityToken, AuthorizationCode;
    AppleUser User;  ///< told at the first login only
};

/// The platform's own login.
class IAppleSigningService : public IOC::IService {
public:
    Kestrow::SDK::React::Event<> OnCredentialsRevoked;

    /// Of whoever signed in last.
    virtual engine::Task<LoginStatus> Status() = 0;
    virtual const AppleCredentials& Credentials() const = 0;
    /// Runs it, for the backend's own question.
    virtual engine::Task<LoginStatus> Login(std::string nonce, std::string state) = 0;
};

/// Logins with the account of the platform. A build for such a platform registers it, with its signing service.
class AppleLoginPlatformService : public BaseLoginPlatformService, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<AppleLoginPlatformService>& type);
    void PostInjection() override;
    engine::Task<KestrowToken> Login(engine::Table parameters) override;
    engine::Task<> Renew() override;

protected:
    engine::Task<engine::Table> FetchCredentials() override;
    LoginPlatform Platform() const override { return LoginPlatform::Apple; }

private:
    engine::Task<std::string> SignIn();
    engine::Table Proof(const std::string& state) const;

    IOC::ServiceBridge<IAppleSigningService> signing_;
    bool isRevoked_ = false;  ///< since the last login began
};

}  // namespace KestrowLib
