#include <gmock/gmock.h>

#include <set>

#include "client/servers/connection/social/apple_login.h"
#include "client/servers/connection/social/social_logins.h"
#include "client/servers/net/rest/rest_client_service.h"
#include "engine/data/json.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;
using testing::ElementsAre;

constexpr const char* Token = R"({"authToken":"t","validUntil":9000000000000})";

/// Answers by path; what isn't there is refused.
struct LoginBackend : IRestClientService {
    void Get(const std::string& path, const Table&, const Table&, BackendWebService,
             OnRESTRequestCompleted completed) override {
        Answer(path, completed);
    }
    void Form(const std::string& path, const Table& fields, const Table&, BackendWebService,
              OnRESTRequestCompleted completed) override {
        forms.push_back(path.substr(path.rfind('/') + 1) + engine::WriteJson(fields).value());
        const bool isNew = proofs.insert(engine::WriteJson(fields["id_token"]).value()).second;
        Answer(isNew || !takesProofsOnce ? path : "", completed);
    }
    void Post(const std::string& path, const Table&, std::optional<std::string>, const Table&, BackendWebService,
              OnRESTRequestCompleted completed) override {
        Answer(path, completed);
    }
    void Put(const std::string&, const Table&, const Table&, BackendWebService, OnRESTRequestCompleted) override {}
    void Delete(const std::string&, const Table&, const Table&, BackendWebService, OnRESTRequestCompleted) override {}

    void Answer(const std::string& path, const OnRESTRequestCompleted& completed) const {
        const auto answer = answers.find(path);
        completed({nullptr, answer == answers.end() ? WebResponse::CreateError(401, "Refused")
                                                    : WebResponse::CreateSuccess(200, answer->second)});
    }

    std::map<std::string, std::string> answers;
    bool takesProofsOnce = false;
    std::set<std::string> proofs;
    std::vector<std::string> forms;
};

struct AppleAccount : IAppleSigningService {
    Task<LoginStatus> Status() override { return Task<LoginStatus>::Done(status); }
    const AppleCredentials& Credentials() const override { return credentials; }
    Task<LoginStatus> Login(std::string nonce, std::string state) override {
        asked = nonce + state;
        return login.Task();
    }
    LoginStatus status = LoginStatus::NotSignedIn;
    AppleCredentials credentials{"id", "code", {}};
    engine::CompletionSource<LoginStatus> login;
    std::string asked;
};

/// Each code is a new one.
struct GamesAccount : IGooglePlayPluginService {
    void SetClientIds(const std::string&, const std::string&) override {}
    Task<LoginStatus> ManuallyAuthenticate() override { return Task<LoginStatus>::Done(LoginStatus::SignedIn); }
    bool IsAuthenticated() const override { return true; }
    Task<std::string> RequestServerSideAccess() override {
        return Task<std::string>::Done("code " + std::to_string(++codes));
    }
    int codes = 0;
};

class PlatformLogins : public testing::Test {
protected:
    PlatformLogins() {
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        IOC::ActiveContainer::Push(std::make_shared<IOC::DependencyContainer>(IOC::Bucket()));
        IOC::ActiveContainer::Inject<IRestClientService>(backend);
        IOC::ActiveContainer::Inject<IAppleSigningService>(apple);
        IOC::ActiveContainer::Inject<IGooglePlayPluginService>(games);
    }
    /// Empty after a success.
    static std::string ProblemOf(const Task<KestrowToken>& login) {
        try {
            login.Result();
            return {};
        } catch (const ConnectionException& error) {
            return error.what();
        }
    }

    std::shared_ptr<LoginBackend> backend = std::make_shared<LoginBackend>();
    std::shared_ptr<AppleAccount> apple = std::make_shared<AppleAccount>();
    std::shared_ptr<GamesAccount> games = std::make_shared<GamesAccount>();
    test_support::StartedGame game;
};

TEST_F(PlatformLogins, SayWhyNobodyHasSignedIn) {
    const auto service = IOC::ActiveContainer::CreateInstance<AppleLoginPlatformService>();
    EXPECT_EQ(ProblemOf(service->Login({})), "Apple login error. Current status: Error")
        << "the backend has no question";

    backend->answers = {{"/login/apple/mobile", R"({"state":"s","nonce":"n"})"}, {"/login/apple/token", Token}};
    const auto login = [&](const std::function<void()>& end) {
        apple->login = {};
        const auto outcome = service->Login({});
        EXPECT_EQ(apple->asked, "ns");
        end();
        EXPECT_TRUE(game.Until([&] { return outcome.IsDone(); }));
        return ProblemOf(outcome);
    };
    EXPECT_EQ(login([&] { apple->login.Complete(LoginStatus::Cancelled); }),
              "Apple login error. Current status: Cancelled");
    EXPECT_EQ(login([&] { apple->OnCredentialsRevoked.InvokeSafe(); }), "Apple login error");
    EXPECT_THAT(backend->forms, testing::IsEmpty());
    EXPECT_EQ(login([&] { apple->login.Complete(LoginStatus::SignedIn); }), "");

    apple->status = LoginStatus::SignedIn;  // and the backend's token still holds
    apple->credentials.User.UserName.FirstName = "Ada";
    apple->credentials.User.UserName.LastName = "L";
    apple->credentials.User.Email = "ada@mail.com";
    EXPECT_EQ(ProblemOf(service->Login({})), "");
    EXPECT_THAT(backend->forms,
                ElementsAre(R"(token{"id_token":"id","state":"s","code":"code"})", testing::HasSubstr("ada@mail.com")));
}

TEST_F(PlatformLogins, BringANewCodeWhereTheBackendTakesNoneTwice) {
    const auto service = IOC::ActiveContainer::CreateInstance<GooglePlayLoginPlatformService>();
    const auto merge = [&](const char* verdict) {
        backend->answers = {{"/login/google-play/mergeType", verdict},
                            {"/login/google-play/merge", Token},
                            {"/login/google-play/token", Token}};
        games->codes = 0;
        backend->proofs.clear();
        EXPECT_EQ(ProblemOf(service->Merge()), "");
        return std::exchange(backend->forms, {});
    };
    const std::string asked = R"(mergeType{"id_token":"code 1"})", first = R"(token{"id_token":"code 1"})";
    EXPECT_THAT(merge(R"("EXIST_USER")"), ElementsAre(asked, R"(merge{"id_token":"code 2"})"));
    EXPECT_THAT(merge(R"("NOTHING_TO_MERGE")"), ElementsAre(asked, first));
    backend->takesProofsOnce = true;
    EXPECT_THAT(merge(R"("NOTHING_TO_MERGE")"), ElementsAre(asked, first, R"(token{"id_token":"code 2"})"));
}

/// Somebody else may have signed in with the platform meanwhile.
TEST_F(PlatformLogins, AreRenewedWithoutAQuestionForTheSamePlayerOnly) {
    auto& data = game.Get<IConnectionData>();
    const std::string me = std::to_string(data.GetCachedIdUser()), old = data.GetCachedAuthTokenString();
    const auto google = IOC::ActiveContainer::CreateInstance<GooglePlayLoginPlatformService>();
    const auto appleLogin = IOC::ActiveContainer::CreateInstance<AppleLoginPlatformService>();
    apple->status = LoginStatus::SignedIn;
    const auto renew = [&](BaseLoginPlatformService& service, const std::string& token, const std::string& account) {
        const std::string answer = R"({"authToken":")" + token + R"(","validUntil":9000000000000})";
        backend->answers = {{"/login/google-play/token", answer},
                            {"/login/apple/token", answer},
                            {"/login/session/status", R"({"authData":{"idUser":")" + account + R"("}})"}};
        service.Renew();
        return data.GetCachedAuthTokenString();
    };
    EXPECT_EQ(renew(*google, "another's", "7"), old);
    EXPECT_EQ(renew(*google, "fresh", me), "fresh");
    EXPECT_EQ(renew(*appleLogin, "fresher", me), "fresher");
    EXPECT_EQ(apple->asked, "");
}

}  // namespace
}  // namespace KestrowLib
