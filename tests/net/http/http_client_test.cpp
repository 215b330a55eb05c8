#include "client/servers/net/http/http_client.h"

#include <algorithm>

#include "client/servers/net/http/web_request_factory.h"
#include "engine/web/web_request.h"
#include "tests/net/http/net_test.h"

namespace KestrowLib {
namespace {

using engine::Table;
using test_support::HttpAnswer;
using test_support::ScriptedWebServer;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::Not;

class HTTPClientTest : public test_support::NetTest {
protected:
    HTTPClient& Client() { return *HTTPClient::Instance(); }
    std::string Header(const std::string& request, const std::string& name) {
        const std::size_t start = request.find("\r\n" + name + ": ");
        if (start == request.npos) return "";
        const std::size_t value = start + name.size() + 4;
        return request.substr(value, request.find("\r\n", value) - value);
    }
};

TEST_F(HTTPClientTest, RunsAThousandRequestsEightAtATime) {
    ScriptedWebServer server(HttpAnswer("{}"));
    servers.push_back(&server);
    constexpr int Count = 1'000;
    std::vector<int> answers(Count);
    for (int i = 0; i < Count; ++i)
        Client().Get(server.Url("/" + std::to_string(i)),
                     HTTPClient::Completion(*this, [&answers, i](const WebResponse& response) {
                         answers[std::size_t(i)] += response.HasError() ? 100 : 1;
                     }));
    std::size_t most = 0;
    EXPECT_TRUE(StepUntil([&] {
        const auto answered = std::size_t(std::count(answers.begin(), answers.end(), 1));
        most = std::max(most, server.requests.size() - std::min(answered, server.requests.size()));
        return answered == Count;
    }));
    EXPECT_LE(most, 8u);
    StepUntil([frames = 0]() mutable { return ++frames > 100; });
    EXPECT_EQ(std::count(answers.begin(), answers.end(), 1), Count);
}

TEST_F(HTTPClientTest, ARequestMadeInACallbackTakesTheSlotThatItFreed) {
    ScriptedWebServer server(HttpAnswer(""));
    servers.push_back(&server);
    Client().Get(server.Url("/first"), HTTPClient::Completion(*this, [&](const WebResponse&) {
                     Client().Get(server.Url("/nested"), Keep());
                 }));
    for (int i = 0; i < 7; ++i) Client().Get(server.Url("/other"), Keep());
    Client().Get(server.Url("/waiting"), Keep());
    ASSERT_TRUE(StepUntil([&] { return responses.size() == 9; }));
    EXPECT_THAT(server.requests[8], HasSubstr("/nested"));
    EXPECT_THAT(server.requests[9], HasSubstr("/waiting"));
}

// Reading 30 million bytes of JSON would hold a frame for seconds.
TEST_F(HTTPClientTest, ReadsLongAnswersBesideTheFrame) {
    std::string list = "[0";
    for (int i = 1; i < 50'000; ++i) list += "," + std::to_string(i);
    const WebResponse answer = WebResponse::CreateSuccess(200, list + "]");
    const auto parsed = answer.ParseInBackground();
    EXPECT_FALSE(parsed.IsDone());
    EXPECT_TRUE(StepUntil([&] { return parsed.IsDone(); }));

    ScriptedWebServer server(HttpAnswer(list + "]"));
    servers.push_back(&server);
    Client().Get(server.Url(), Keep());
    ASSERT_TRUE(StepUntil([&] { return responses.size() == 1; }));
    ASSERT_TRUE(responses[0].GetResultArray());
    EXPECT_EQ(responses[0].GetResultArray()->size(), 50'000u);
}

TEST_F(HTTPClientTest, TellsTheBackendAloneWhoThePlayerIs) {
    ScriptedWebServer backend(HttpAnswer("{}")), stranger(HttpAnswer("{}"));
    servers = {&backend, &stranger};
    endpoints = {{"unknown", "http://127.0.0.1:1/"}, {"mc-pets", ""}, {"web", backend.Url("/api")}};

    Client().Get(backend.Url("/api/now"), Keep());
    ASSERT_TRUE(StepUntil([&] { return responses.size() == 1; }));
    for (const char* name : {"kw-session", "kw-country", "kw-deviceid", "Authorization"})
        EXPECT_EQ(Header(backend.requests[0], name), "") << name;

    connection->session = "s-1";
    connection->country = "ES";
    connection->device = "77";
    connection->token = "secret";
    Client().Get(backend.Url("/API/now"), {{"format", "a b"}}, Keep(), 60, {{"Accept-Language", "xx"}});
    Client().Get(backend.Url("/apis"), Keep());
    Client().Get(stranger.Url("/api/now"), {}, Keep(), 60, {{"X-Mine", 5}});
    ASSERT_TRUE(StepUntil([&] { return responses.size() == 4; }));
    const auto full = std::find_if(backend.requests.begin(), backend.requests.end(),
                                   [](auto& r) { return r.starts_with("GET /API/now?format=a%20b "); });
    ASSERT_NE(full, backend.requests.end());
    EXPECT_EQ(Header(*full, "kw-gameversion"), "1203");
    EXPECT_EQ(Header(*full, "kw-gamename"), "rudivirod");
    EXPECT_EQ(Header(*full, "kw-session"), "s-1");
    EXPECT_EQ(Header(*full, "kw-country"), "ES");
    EXPECT_EQ(Header(*full, "kw-deviceid"), "77");
    EXPECT_EQ(Header(*full, "Authorization"), "Bearer secret");
    EXPECT_EQ(Header(*full, "Accept-Language"), "xx");
    EXPECT_FALSE(Header(*full, "kw-tzoffset").empty());
    EXPECT_THAT(backend.requests, Contains(AllOf(HasSubstr("GET /apis "), Not(HasSubstr("kw-")))));
    EXPECT_THAT(stranger.requests, ElementsAre(AllOf(HasSubstr("X-Mine: 5"), Not(HasSubstr("Authorization")))));
}

TEST_F(HTTPClientTest, GoesOutWithWhatIsKnownOfThePlayer) {
    struct NoDevice : test_support::ConnectionData {
        std::string KestrowDeviceId() const override { throw engine::EngineException("no device"); }
    };
    const auto player = std::make_shared<NoDevice>();
    player->session = "s-1";
    IOC::ActiveContainer::Push(std::make_shared<IOC::DependencyContainer>(IOC::Bucket()));
    IOC::ActiveContainer::Inject<IConnectionDataProvider>(player);
    const Table headers = WebRequestFactory::GenerateDefaultHeaders();
    EXPECT_EQ(headers["kw-session"], engine::Value("s-1"));
    EXPECT_EQ(headers["kw-gamename"], engine::Value("rudivirod"));
}

TEST_F(HTTPClientTest, LeavesThePlayersIdentityBehindWhenItIsRedirected) {
    ScriptedWebServer stranger(HttpAnswer("there"));
    ScriptedWebServer backend(HttpAnswer("", "302 Found", "Location: " + stranger.Url() + "\r\n"));
    servers = {&backend, &stranger};
    endpoints = {{"web", backend.Url()}};
    connection->session = "s-1";
    connection->token = "secret";
    HTTPClient::ResolveUrl(backend.Url("/short"), {*this, [&](const std::string& url) {
                                                       EXPECT_EQ(url, stranger.Url());
                                                       responses.push_back(WebResponse::CreateSuccess(200));
                                                   }});
    ASSERT_TRUE(StepUntil([&] { return !responses.empty(); }));
    EXPECT_THAT(backend.requests[0], HasSubstr("Authorization: Bearer secret"));
    EXPECT_THAT(stranger.requests[0], AllOf(Not(HasSubstr("Authorization")), Not(HasSubstr("kw-"))));
}

TEST_F(HTTPClientTest, SendsBodiesAsTheirKindWants) {
    ScriptedWebServer server(HttpAnswer(""));
    servers.push_back(&server);
    Client().Post(server.Url(), Keep(), "{\"a b\":1}", {{"Content-Type", "application/json"}}, {{"q", "1"}});
    ASSERT_TRUE(StepUntil([&] { return responses.size() == 1; }));
    Client().Post(server.Url(), Keep(), "a b", {});
    ASSERT_TRUE(StepUntil([&] { return responses.size() == 2; }));
    Client().SendForm(server.Url(), {{"name", "Ana"}, {"empty", ""}, {"number", 5}}, {}, Keep());
    ASSERT_TRUE(StepUntil([&] { return responses.size() == 3; }));
    EXPECT_TRUE(server.requests[0].starts_with("POST /?q=1 "));
    EXPECT_TRUE(server.requests[0].ends_with("\r\n\r\n{\"a b\":1}"));
    EXPECT_EQ(Header(server.requests[1], "Content-Type"), "application/x-www-form-urlencoded");
    EXPECT_TRUE(server.requests[1].ends_with("\r\n\r\na%20b"));
    EXPECT_THAT(server.requests[2], AllOf(HasSubstr("name=\"name\"\r\n\r\nAna\r\n"), Not(HasSubstr("name=\"empty\"")),
                                          Not(HasSubstr("name=\"number\""))));
}

TEST_F(HTTPClientTest, KnowsWhatExists) {
    ScriptedWebServer server([](const std::string& request) {
        return HttpAnswer("", request.starts_with("HEAD /there ") ? "200 OK" : "404 Not Found");
    });
    servers.push_back(&server);
    test_support::WriteFile(app.folder / "file", "x");
    std::map<std::string, bool> exists;
    const std::string file = "file://" + (app.folder / "file");
    const std::string trick = server.Url("/?x=file://") + (app.folder / "file");
    for (const std::string& url : {server.Url("/there"), server.Url("/gone"), file, file + "2", trick})
        Client().Head(url, {*this, [&exists, url](bool answer) { exists[url] = answer; }});
    ASSERT_TRUE(StepUntil([&] { return exists.size() == 5; }));
    EXPECT_TRUE(exists[server.Url("/there")]);
    EXPECT_FALSE(exists[server.Url("/gone")]);
    EXPECT_TRUE(exists[file]);
    EXPECT_FALSE(exists[file + "2"]);
    EXPECT_FALSE(exists[trick]);
}

TEST_F(HTTPClientTest, WritesNoSecretIntoTheLog) {
    ScriptedWebServer backend(HttpAnswer("{\"token\":\"from-server\"}", "500 Oops", "Set-Session: from-server\r\n"));
    servers.push_back(&backend);
    endpoints = {{"web", backend.Url()}};
    connection->session = "my-session";
    connection->token = "my-token";
    Client().Get(backend.Url("/login"), {{"secret", "my-secret"}}, Keep());
    ASSERT_TRUE(StepUntil([&] { return !responses.empty(); }));
    std::string log;
    for (const auto& line : console.Lines()) log += line.text + "\n";
    EXPECT_THAT(log, AllOf(HasSubstr("==> " + backend.Url("/login")), HasSubstr("kw-gamename=rudivirod"),
                           HasSubstr("Stats => Tota:1, Active:1 (max:1), Pending:0 (max:0), Sleep:0s")));
    for (const char* secret : {"my-session", "my-token", "my-secret", "from-server"})
        EXPECT_THAT(log, Not(HasSubstr(secret)));
}

TEST_F(HTTPClientTest, ARequestThatCantBeSentFailsAndFreesItsSlot) {
    ScriptedWebServer server(HttpAnswer(""));
    servers.push_back(&server);
    for (int i = 0; i < 10; ++i) Client().Get(server.Url(), {}, Keep(), 60, {{"X-Table", Table()}});
    EXPECT_EQ(responses.size(), 10u);
    EXPECT_TRUE(responses.back().HasError());
    Client().Get(server.Url(), Keep());
    ASSERT_TRUE(StepUntil([&] { return responses.size() == 11; }));
    EXPECT_FALSE(responses.back().HasError());
}

TEST_F(HTTPClientTest, SendsNothingAfterItsEnd) {
    ScriptedWebServer server(HttpAnswer(""));
    servers.push_back(&server);
    HTTPClient::GetStatic(server.Url("/1"), Keep());
    Client().Object().Destroy();
    app.Step();
    HTTPClient::GetStatic(server.Url("/2"), Keep());
    StepUntil([frames = 0]() mutable { return ++frames > 100; });
    EXPECT_TRUE(responses.empty());
    EXPECT_THAT(server.requests, Not(Contains(HasSubstr("GET /2"))));
}

}  // namespace
}  // namespace KestrowLib
