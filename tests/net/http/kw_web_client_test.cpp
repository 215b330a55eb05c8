#include "client/servers/net/http/kw_web_client.h"

#include <gmock/gmock.h>

#include <thread>

#include "client/servers/net/http/web_request_factory.h"
#include "engine/app/application.h"
#include "engine/web/web_request.h"
#include "tests/support/console_capture.h"
#include "tests/support/files.h"
#include "tests/support/scripted_web_server.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using test_support::HttpAnswer;
using testing::AllOf;
using testing::Contains;
using testing::Field;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

/// A tool waits for its answers, so the server has a thread of its own.
class KWWebClientTest : public testing::Test {
protected:
    ~KWWebClientTest() override {
        isOver = true;
        thread.join();
        engine::Application::SetPlaying(true);
    }
    void SetUp() override { engine::Application::SetPlaying(false); }

    static std::string Answer(const std::string& request) {
        if (request.find(" /missing") != request.npos) return HttpAnswer("nothing here", "404 Not Found");
        if (request.find(" /moved") != request.npos)
            return HttpAnswer("", "302 Found", "Location: /there\r\nSet-Cookie: seat=7\r\n");
        return HttpAnswer(request, "200 OK", "X-Kind: Echo\r\n");
    }
    static std::string Said(const WebResponse& response) { return response.GetResultString(); }

    test_support::ConsoleCapture console;
    test_support::TestApplication app;
    test_support::ScriptedWebServer server{&Answer};
    std::atomic<bool> isOver = false;
    std::thread thread{[this] {
        while (!isOver) server.Update();
    }};
};

TEST_F(KWWebClientTest, AnswersBeforeItReturns) {
    KWWebClient client;
    const engine::Table headers{{"X-Mood", "fine"}, {"Host", "elsewhere.test"}, {"Content-Length", "3"}};
    const WebResponse echo = client.GetSync(server.Url("/moved"), headers);
    EXPECT_THAT(Said(echo), AllOf(StartsWith("GET /there "), HasSubstr("X-Mood: fine"), HasSubstr("Cookie: seat=7"),
                                  Not(HasSubstr("elsewhere")), Not(HasSubstr("Content-Length"))));
    EXPECT_EQ(echo.Headers()["x-kind"], engine::Value("Echo"));
    EXPECT_THAT(console.Take(),
                Contains(Field(&test_support::ConsoleCapture::Line::text, HasSubstr("Using restricted header: Host"))));
    EXPECT_EQ(KWWebClient(nullptr, false).GetSync(server.Url("/moved")).ResponseCode(), 302);
    EXPECT_THAT(Said(client.SendFormSync(server.Url(), {{"name", "a&b"}, {"age", 7}})), HasSubstr("name=a%26b&age="));

    client.PostRequest = [](const WebResponse&) { throw std::runtime_error("the listener's fault"); };
    const WebResponse missing = client.PostSync(server.Url("/missing"), "text");
    EXPECT_TRUE(missing.HasError());
    EXPECT_EQ(missing.ResponseCode(), 404);
    EXPECT_EQ(Said(missing), "nothing here");
}

TEST_F(KWWebClientTest, CarriesTheRequestsOfTools) {
    int answers = 0;
    const auto expect = [&answers](std::int64_t status) {
        return [&answers, status](const WebResponse& response) {
            ++answers;
            EXPECT_EQ(response.ResponseCode(), status) << response.Error();
        };
    };
    const std::string file = app.folder / "page";
    float progress = 0;
    WebRequestFactory::Get(server.Url(), expect(200));
    WebRequestFactory::Get(server.Url("/missing"), expect(404));
    WebRequestFactory::Head(server.Url("/missing"), expect(404));
    WebRequestFactory::Download(server.Url("/page"), file, expect(200), [&](float part) { progress = part; });
    EXPECT_EQ(progress, 1);
    EXPECT_THAT(test_support::ReadFile(file), StartsWith("GET /page "));
    WebRequestFactory::Download("http://127.0.0.1:1/", file, expect(410), {});
    EXPECT_EQ(answers, 5);
    EXPECT_THAT(test_support::ReadFile(file), StartsWith("GET /page ")) << "it stays as it was";
}

}  // namespace
}  // namespace KestrowLib
