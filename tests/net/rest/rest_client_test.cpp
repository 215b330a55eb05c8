#include "client/servers/net/rest/rest_client.h"

#include <set>

#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_traveler.h"
#include "client/servers/net/rest/api_requests_utils.h"
#include "client/servers/net/rest/periodic_action.h"
#include "client/servers/net/rest/server_request.h"
#include "client/servers/net/rest/time_now_api_requests.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/net/http/net_test.h"

namespace KestrowLib {
namespace {

using engine::Table;
using engine::Task;
using sandbox::CallMishap;
using test_support::HttpAnswer;
using test_support::ScriptedWebServer;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using namespace Kestrow::SDK::Http::Exceptions;

class RESTClientTest : public test_support::NetTest {
protected:
    RESTClientTest() {
        servers.push_back(&server);
        endpoints = {{"web", server.Url("/web/")}};
    }
    OnRESTRequestCompleted Keep() {
        return {*this, [this](const IRESTClientResponse& response) { answers.push_back(response); }};
    }
    IRESTClientResponse Get(const std::string& answer) {
        says = answer;
        RESTClient::Get("/now", {}, {}, BackendWebService::WebApi, Keep());
        const std::size_t expected = answers.size() + 1;
        EXPECT_TRUE(StepUntil([&] { return answers.size() == expected; }));
        return answers.back();
    }

    std::string says = HttpAnswer("{}");
    ScriptedWebServer server{[this](const std::string&) { return says; }};
    std::vector<IRESTClientResponse> answers;
};

TEST_F(RESTClientTest, SaysInHeadersWhatAPostCant) {
    RESTClient::Put("/a", {{"x", "1"}}, {{"Accept", "nothing"}}, BackendWebService::WebApi, Keep());
    ASSERT_TRUE(StepUntil([&] { return answers.size() == 1; }));
    RESTClient::Delete("b", {}, {}, BackendWebService::WebApi, Keep());
    ASSERT_TRUE(StepUntil([&] { return answers.size() == 2; }));
    RESTClient::Post("/c", {}, "{\"n\":1}", {}, BackendWebService::WebApi, Keep());
    ASSERT_TRUE(StepUntil([&] { return answers.size() == 3; }));
    const auto& put = server.requests[0];
    EXPECT_TRUE(put.starts_with("POST /web/a?x=1 ")) << put;
    EXPECT_THAT(put, HasSubstr("X-HTTP-Method-Override: PUT\r\n"));
    EXPECT_THAT(put, HasSubstr("Accept: application/json;charset=utf-8\r\n"));
    EXPECT_THAT(put, HasSubstr("Content-Type: application/json\r\n"));
    EXPECT_TRUE(put.ends_with(std::string("\r\n\r\n\0", 5)));
    EXPECT_TRUE(server.requests[1].starts_with("POST /web/b "));
    EXPECT_THAT(server.requests[1], HasSubstr("X-HTTP-Method-Override: DELETE\r\n"));
    EXPECT_THAT(server.requests[2], Not(HasSubstr("Override")));
    EXPECT_TRUE(server.requests[2].ends_with("\r\n\r\n{\"n\":1}"));
}

TEST_F(RESTClientTest, ReadsWhatTheBackendSaysOfAFailure) {
    const struct {
        std::string answer;
        std::int64_t code;
        const char* type;
        bool isSuccess, isNotFound, isInsufficientCurrency;
    } cases[] = {
        {HttpAnswer("{}"), -1, "", true, false, false},
        {HttpAnswer("", "304 Not Modified"), -1, "", true, false, false},
        {HttpAnswer("{\"errorCode\":7}", "404 Not Found"), 7, "UNKNOWN", false, true, false},
        {HttpAnswer("{\"errorCode\":0,\"errorType\":\"T\"}", "500 Oops"), 0, "T", false, true, false},
        {HttpAnswer("", "402 Pay"), 2, "UNKNOWN", false, false, true},
        {HttpAnswer("{\"errorCode\":4}", "400 Bad"), 4, "UNKNOWN", false, false, true},
        {HttpAnswer("{\"errorCode\":-1,\"message\":null}", "500 Oops"), 2, "UNKNOWN", false, false, false},
        {HttpAnswer(" <html></html>"), 2, "UNKNOWN", false, false, false},
    };
    for (const auto& expected : cases) {
        const IRESTClientResponse response = Get(expected.answer);
        EXPECT_EQ(response.Result().Code, expected.code) << expected.answer;
        EXPECT_EQ(response.GetErrorType(), expected.type) << expected.answer;
        EXPECT_EQ(response.IsSuccess(), expected.isSuccess) << expected.answer;
        EXPECT_EQ(response.IsNotFound(), expected.isNotFound) << expected.answer;
        EXPECT_EQ(response.IsInsufficientCurrency(), expected.isInsufficientCurrency) << expected.answer;
        EXPECT_EQ(response.GetError().empty(), expected.isSuccess) << expected.answer;
    }
    EXPECT_EQ(Get(HttpAnswer("\"abc\"")).GetResultJsonString(), "abc");
    EXPECT_EQ(Get(HttpAnswer("")).GetResultJsonString(), "");
}

TEST_F(RESTClientTest, CallsBackOnceEvenWhenThatThrows) {
    int calls = 0;
    RESTClient::Get("/now", {}, {}, BackendWebService::WebApi, {*this, [&](const IRESTClientResponse&) {
                                                                    ++calls;
                                                                    throw std::runtime_error("the caller's fault");
                                                                }});
    ASSERT_TRUE(StepUntil([&] { return calls > 0; }));
    app.Step(10);
    EXPECT_EQ(calls, 1);
    EXPECT_THAT(app.errors, testing::Contains(HasSubstr("Failed to complete REST call /now")));
}

TEST_F(RESTClientTest, NeedsAnAddress) {
    try {
        RESTClient::Get("/pets", {}, {}, BackendWebService::McPets, Keep());
        FAIL() << "sent without an address";
    } catch (const engine::MissingReferenceException& error) {
        EXPECT_STREQ(error.what(), "The endpoint for the service mc-pets is not defined in the Global Properties");
    }
    EXPECT_EQ(RESTClient::MakePath("/items/{0}/buy", {"a/../b?c"}), "/items/a%2F..%2Fb%3Fc/buy");
    for (const char* segment : {"", ".", ".."})
        EXPECT_THROW(RESTClient::MakePath("/items/{0}/buy", {segment}), engine::EngineException) << segment;
}

TEST_F(RESTClientTest, KnowsTheTimeOrSaysWhyNot) {
    std::vector<std::string> said;
    const auto ask = [&](const std::string& body) {
        says = HttpAnswer(body);
        TimeNowApiRequests::GetUtcNowAndCETOffset(
            {*this,
             [&](engine::DateTime utc, int hours) {
                 said.push_back(std::to_string(utc.UnixMilliseconds()) + " +" + std::to_string(hours));
             }},
            {*this, [&](const std::string& error) { said.push_back(error.empty() ? "no reason" : "failed"); }});
        const std::size_t expected = said.size() + 1;
        EXPECT_TRUE(StepUntil([&] { return said.size() == expected; })) << body;
    };
    ask(R"({"utc":"1970-01-01T00:00:01Z","cet":"1970-01-01T01:30:01","backend":"1970-01-01T00:00:01Z"})");
    ask(R"({"utc":"1970-01-01T00:00:01Z","cet":"1970-01-01T01:30:01"})");
    ask("[]");
    ask("{\"utc\":");
    EXPECT_THAT(said, ElementsAre("1000 +1", "failed", "failed", "failed"));
}

struct Pet : Kestrow::SDK::Serialization::Record<Pet> {
    std::string name;
    static void Describe(ClassBuilder<Pet>& type) { type.Field("name", &Pet::name); }
};

struct TooLateException : RestResponseException {
    using RestResponseException::RestResponseException;
};

template <class T>
class Request : public ServerRequest<T> {
public:
    Request()
        : ServerRequest<T>(IOC::ServiceBridge<IRestClientService>(std::make_shared<RestClientServiceProxy>()),
                           IOC::ServiceBridge<IServerResponseHandler>(std::make_shared<ServerResponseHandler>())) {}
    Task<T> SendAsync() { return this->PostRequest("/pets", {{"which", engine::ValueList{"a", "b"}}}); }

protected:
    std::exception_ptr EvalResponseException(const IRESTClientResponse& response) const override {
        if (response.CheckResponseCode(412)) return std::make_exception_ptr(TooLateException(response));
        return ServerRequest<T>::EvalResponseException(response);
    }
};

class ServerRequestTest : public RESTClientTest {
protected:
    template <class T>
    Task<T> Send(const std::string& answer) {
        says = answer;
        Request<T> request;
        const Task<T> task = request.SendAsync();
        EXPECT_TRUE(StepUntil([&] { return task.IsDone(); }));
        return task;
    }
};

TEST_F(ServerRequestTest, AwaitsWhatTheAnswerHolds) {
    EXPECT_EQ(Send<Pet>(HttpAnswer("{\"name\":\"Rex\"}")).Result().name, "Rex");
    EXPECT_TRUE(server.requests[0].starts_with("POST /web/pets?which=a&which=b "));
    const auto pets = Send<std::vector<Pet>>(HttpAnswer("[{\"name\":\"Rex\"},{}]")).Result();
    EXPECT_EQ(pets.size(), 2u);
    EXPECT_TRUE(Send<bool>(HttpAnswer("true")).Result());
    Send<VoidResponse>(HttpAnswer("whatever")).Result();

    engine::CompletionSource<bool> plain;
    ServerResponseHandler().ParseResponse(plain, Get(HttpAnswer("true")), nullptr);
    EXPECT_TRUE(plain.Task().Result()) << "nobody wants to tell failures apart";
}

TEST_F(ServerRequestTest, FailsWithWhatWentWrong) {
    EXPECT_THROW(Send<Pet>(HttpAnswer("", "404 Not Found")).Result(), RestResponseNotFoundException);
    EXPECT_THROW(Send<Pet>(HttpAnswer("", "402 Pay")).Result(), RestResponseInsufficientCurrencyException);
    EXPECT_THROW(Send<Pet>(HttpAnswer("", "412 Late")).Result(), TooLateException);
    EXPECT_THROW(Send<Pet>(HttpAnswer("{\"name\":")).Result(), RestResponseException);
    for (const char* const odd : {"[]", "null", "true", "\"OK\"", ""})
        EXPECT_THROW(Send<Pet>(HttpAnswer(odd)).Result(), RestResponseUnreadableException) << odd;
    endpoints = {};
    Request<Pet> request;
    EXPECT_THROW(request.SendAsync(), engine::MissingReferenceException);
}

/// Who is told of a refusal doesn't ask again.
TEST_F(ServerRequestTest, TellsRefusalsFromWhatMayHaveBeenDoneOrWorksLater) {
    const std::pair<const char*, bool> answers[] = {
        {"403 Forbidden", true},      {"404 Not Found", true},       {"412 Late", true},  {"401 Log in again", false},
        {"408 Took too long", false}, {"429 Too many calls", false}, {"500 Oops", false}, {"200 OK", false}};
    for (const auto& [status, isRefusal] : answers) {
        try {
            Send<Pet>(HttpAnswer("", status)).Result();
            ADD_FAILURE() << status;
        } catch (const std::exception& error) {
            EXPECT_EQ(IsRefusal(error), isRefusal) << status;
        }
    }
}

TEST_F(ServerRequestTest, CancelsWhatIsPending) {
    Request<Pet> request;
    const auto first = request.SendAsync(), second = request.SendAsync();
    request.CancelAllPending();
    EXPECT_EQ(first.Status(), engine::TaskStatus::Cancelled);
    EXPECT_EQ(second.Status(), engine::TaskStatus::Cancelled);
    ASSERT_TRUE(StepUntil([&] { return server.requests.size() == 2; }));
    app.Step(10);
    EXPECT_EQ(request.SendAsync().Status(), engine::TaskStatus::Pending);
}

/// A screen that is closed while it waits.
struct PetScreen : virtual engine::Tracked {
    Task<> Load() {
        try {
            name = *(co_await Backend::Get<Table>("/pets/1"))["name"].If<std::string>();
        } catch (const RestResponseNotFoundException& error) {
            name = error.what();
        }
    }
    std::string name;
};

TEST_F(ServerRequestTest, IsAwaitedByAScreenForAsLongAsTheScreenIsThere) {
    says = HttpAnswer(R"({"name": "Owl"})");
    PetScreen screen;
    const Task<> loaded = screen.Load();
    auto closed = std::make_unique<PetScreen>();
    const Task<> cancelled = closed->Load();
    closed.reset();
    EXPECT_EQ(cancelled.Status(), engine::TaskStatus::Cancelled);
    EXPECT_TRUE(StepUntil([&] { return loaded.IsDone() && server.requests.size() == 2; }));
    EXPECT_EQ(screen.name, "Owl");
    says = HttpAnswer("", "404 Not Found");
    const Task<> again = screen.Load();
    EXPECT_TRUE(StepUntil([&] { return again.IsDone(); }));
    EXPECT_THAT(screen.name, HasSubstr("404"));
}

/// What was asked for somebody else would become the next player's.
TEST_F(ServerRequestTest, AnswersNobodyWhosePlayerHasGone) {
    struct Login : ILoginState {
        int PlayerNumber() const override { return number; }
        int number = 0;
    } login;
    ILoginState::SetCurrent(&login);
    const auto pets = Backend::Get<Table>("/pets"), session = Backend::Ask<Table>("/login/session/new");
    const auto look = []() -> Task<Table> { co_return co_await Backend::Get<Table>("/energy"); };
    const auto energy = look();
    Request<Pet> request;
    const Task<Pet> pet = request.SendAsync();
    Backend::Post("/nobody waits for it");
    ++login.number;
    const auto later = Backend::Get<Table>("/pets");
    ASSERT_TRUE(StepUntil([&] { return later.IsDone() && server.requests.size() == 6; }));
    ASSERT_TRUE(StepUntil([&] { return pets.IsDone() && session.IsDone() && energy.IsDone() && pet.IsDone(); }));
    EXPECT_THROW(pets.Result(), PlayerGoneException);
    EXPECT_THROW(energy.Result(), PlayerGoneException);
    EXPECT_THROW(pet.Result(), PlayerGoneException);
    EXPECT_EQ(energy.Status(), engine::TaskStatus::Cancelled);
    EXPECT_EQ(session.Status(), engine::TaskStatus::Succeeded);
    EXPECT_EQ(later.Status(), engine::TaskStatus::Succeeded);
    app.Step(1);
    EXPECT_THAT(app.errors, IsEmpty());
}

TEST_F(ServerRequestTest, CoversTheScreenWhileThePlayerWaits) {
    struct Popup : ILoadingPopup {
        using ILoadingPopup::HideLoadingPopup;
        void ShowLoadingPopup(const std::string& waiter, const std::string&, engine::Delegate<void()>) override {
            waiters.insert(waiter);
        }
        void HideLoadingPopup(const std::string& waiter) override { waiters.erase(waiter); }
        std::set<std::string> waiters;
    } popup;
    ILoadingPopup::SetCurrent(&popup);
    const auto pets = APIRequestsUtils::Get<Table>("/pets", BackendWebService::WebApi);
    const auto energy = APIRequestsUtils::Get<Table>("/energy", BackendWebService::WebApi);
    EXPECT_EQ(popup.waiters.size(), 2u);
    EXPECT_TRUE(StepUntil([&] { return pets.IsDone() || energy.IsDone(); }));
    EXPECT_EQ(popup.waiters.empty(), pets.IsDone() && energy.IsDone()) << "the other one is still waited for";
    EXPECT_TRUE(StepUntil([&] { return pets.IsDone() && energy.IsDone(); }));
    EXPECT_THAT(popup.waiters, IsEmpty());

    struct Traveler : ITraveler {
        bool IsOnTheWay() const override { return true; }
    } traveler;
    ITraveler::SetCurrent(&traveler);
    const auto unseen = APIRequestsUtils::Get<Table>("/pets", BackendWebService::WebApi);
    EXPECT_THAT(popup.waiters, IsEmpty()) << "the travel covers the screen";
    EXPECT_TRUE(StepUntil([&] { return unseen.IsDone(); }));
    EXPECT_THAT(popup.waiters, IsEmpty());
    const auto unknown = APIRequestsUtils::Get<Table>("/pets", BackendWebService::McPets);
    EXPECT_THROW(unknown.Result(), engine::MissingReferenceException);
    EXPECT_THAT(popup.waiters, IsEmpty());
}

/// Whatever happens on the way, a caller hears of it once and clearly.
TEST_F(RESTClientTest, EveryMishapReachesItsCallerAsAFailure) {
    sandbox::GameServer game({.listens = false});
    sandbox::Backend backend(game);
    endpoints = {{"web", backend.Url("/web")}};
    using Kind = CallMishap::Kind;
    const CallMishap mishaps[] = {
        {.kind = Kind::Dropped},
        {.kind = Kind::Cut},
        {.kind = Kind::Stalled},
        {.kind = Kind::Misstated},
        {.kind = Kind::Failed, .status = 500},
        {.kind = Kind::Refused, .status = 401},
        {.kind = Kind::Refused, .status = 500},
        {.kind = Kind::RefusedWithoutBody, .status = 503},
        {.kind = Kind::WebPage},
        {.kind = Kind::Redirected, .url = "http://127.0.0.1:1/"},
        {.delay = std::chrono::hours(1)},
    };
    for (const CallMishap& mishap : mishaps) {
        backend.Options().mishap = [&](const sandbox::BackendCall&) { return mishap; };
        int failures = 0, successes = 0;
        TimeNowApiRequests::GetTimeNow("", TimeNowApiRequests::OnTable(*this, [&](const Table&) { ++successes; }),
                                       {*this, [&](const std::string& error) { failures += error.empty() ? 100 : 1; }});
        const std::size_t calls = backend.Calls().size();
        for (int i = 0; i < 5'000 && failures + successes == 0; ++i) {
            backend.Update();
            // A minute passes only once the server has said all that it will say.
            app.Step(1, backend.Calls().size() > calls && i > 1'000 ? 1 : 0);
        }
        app.Step(10);
        EXPECT_EQ(failures, 1) << int(mishap.kind);
        EXPECT_EQ(successes, 0) << int(mishap.kind);
    }
}

TEST(PeriodicAction, ReadsTheBackendsKeysAsTheyAreWritten) {
    const PeriodicActionResponse answer(Table{
        {"isGranted", true},
        {"status", "OK_NEED_MORE_ACTIONS"},
        {"periodicAction", Table{{"everyMs", 60'000}, {"givenLimit", 5}, {"benefits", engine::ValueList{Table()}}}},
        {"totalGiven", 3}});
    EXPECT_TRUE(answer.IsGranted);
    EXPECT_EQ(answer.Status, PeriodicActionResultType::OK_NEED_MORE_ACTIONS);
    EXPECT_EQ(answer.PeriodicAction.EveryMs, 60'000);
    EXPECT_EQ(answer.PeriodicAction.Benefits.size(), 1u);
    EXPECT_EQ(answer.PeriodicAction.Amount, -1);
    EXPECT_EQ(answer.TotalGiven, 3);
    EXPECT_FALSE(PeriodicActionResponse(Table()).IsGranted);

    PeriodicActionParameters parameters;
    parameters.FromHash({{"periodicAction", "../admin"}}, true);
    EXPECT_EQ(parameters.IncAmount, 1);
    EXPECT_EQ(parameters.GetPath(5), "/game/5/periodicAction/..%2Fadmin");
}

}  // namespace
}  // namespace KestrowLib
