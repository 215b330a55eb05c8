#include "engine/console/console.h"

#include <gtest/gtest.h>

#include <ctime>
#include <latch>
#include <thread>

#include "engine/console/exception_text.h"
#include "engine/console/redaction.h"
#include "tests/support/console_capture.h"

namespace engine {
namespace {

using test_support::ConsoleCapture;
using Lines = std::vector<ConsoleCapture::Line>;

TEST(Console, TellsItsListenersWhileTheyExist) {
    ConsoleCapture capture;
    std::string stack;
    {
        const ConsoleListener listener([&](const ConsoleMessage& message) { stack = message.StackText(); });
        LogWarning("wet paint");
    }
    Log("dry");
    EXPECT_EQ(capture.Lines(), (Lines{{LogKind::Warning, "wet paint"}, {LogKind::Log, "dry"}}));
    EXPECT_FALSE(stack.empty());
}

TEST(Console, LoggingNeverFailsAndNeverGoesRound) {
    ConsoleCapture capture;
    testing::internal::CaptureStderr();
    {
        const ConsoleListener listener([](const ConsoleMessage&) {
            LogError("from inside");
            throw std::runtime_error("disk full");
        });
        Log("once");
    }
    EXPECT_NE(testing::internal::GetCapturedStderr().find("disk full"), std::string::npos);
    EXPECT_EQ(capture.Lines(), (Lines{{LogKind::Log, "once"}}));
}

TEST(Console, KeepsLinesOfSeveralThreadsWhole) {
    ConsoleCapture capture;
    constexpr int threads = 4, lines = 200;
    std::latch start(threads);
    std::vector<std::jthread> writers;
    for (int i = 0; i < threads; ++i)
        writers.emplace_back([&, text = std::string(100, char('a' + i))] {
            start.arrive_and_wait();
            for (int n = 0; n < lines; ++n) Log(text);
        });
    writers.clear();
    const auto written = capture.Lines();
    EXPECT_EQ(written.size(), std::size_t(threads * lines));
    for (const auto& line : written) EXPECT_EQ(line.text, std::string(100, line.text[0]));
}

TEST(Console, WritesAnExceptionWithItsCauses) {
    ConsoleCapture capture;
    const auto cause = std::make_exception_ptr(std::out_of_range("no such pawn"));
    LogException(std::make_exception_ptr(CausedException("The move failed", cause)));
    EXPECT_EQ(capture.Lines(),
              (Lines{{LogKind::Exception, "CausedException: The move failed ---> out_of_range: no such pawn"}}));
}

TEST(Redaction, HidesSecretsInWhateverFormTheyCome) {
    const struct {
        const char *line, *masked;
    } cases[] = {
        {"GET https://host/login?a=1&kestrowToken=abc%3D&b=2", "GET https://host/login?a=1&kestrowToken=<hidden>&b=2"},
        {"open?url=https%3A%2F%2Fhost%3FkestrowToken%3Dabc and go",
         "open?url=https%3A%2F%2Fhost%3FkestrowToken%3D<hidden> and go"},
        {R"({"authToken" : "a\"b c","validUntil":5})", R"({"authToken" : "<hidden>","validUntil":5})"},
        {R"(body "{\"password\":\"x y\",\"name\":\"Ana\"}")", R"(body "{\"password\":\"<hidden>\",\"name\":\"Ana\"}")"},
        {"Authorization: Bearer abc.def, kw-session: 12-34\nAccept: all",
         "Authorization: <hidden>, kw-session: <hidden>\nAccept: all"},
        {R"(answer {"id":7,"credentials":{"user":"u","key":"k"}})", R"(answer {"id":7,"credentials":<hidden>)"},
        {"TANDRELRUDIVIROD_ROOM_TOKEN='r1'", "TANDRELRUDIVIROD_ROOM_TOKEN='<hidden>'"},
        {R"({"token":"never closed)", R"({"token":"<hidden>)"},
        {"[1.5] :StoreReceipt: Receipt: QUJD at Store", "[1.5] :StoreReceipt: Receipt: <hidden> at Store"},
        {":FATAL:AuthSecret: failed", ":FATAL:AuthSecret: failed"},
        {"[2] :UI: Closed at Session::Close < main", "[2] :UI: Closed at Session::Close < main"},
        {"The token expired at 12:30: a=1", "The token expired at 12:30: a=1"},
        {"token=", "token="},
        {"{\n \"credentials\": {\n  \"user\": \"a}b\",\n  \"key\": \"k\"\n },\n \"id\": 7\n}",
         "{\n \"credentials\": <hidden>\n \"id\": 7\n}"},
        {"Set-Cookie: PHPSESSID=ab12; path=/\nCookie: a=1; b=2", "Set-Cookie: <hidden>\nCookie: <hidden>"},
        {"X-Api-Key: k1, X-Auth: k2", "X-Api-Key: <hidden>, X-Auth: <hidden>"},
        {"authorization: Token ab12 and on", "authorization: <hidden> and on"},
        {"at https://ana:p%40ss@host:80/a and http://host:80/x@y",
         "at https://ana:<hidden>@host:80/a and http://host:80/x@y"},
        {"pwd=a&pass=b&sig=c&user_pin=4, pin: 5, passengers: 6, spin=7",
         "pwd=<hidden>&pass=<hidden>&sig=<hidden>&user_pin=<hidden>, pin: <hidden>, passengers: 6, spin=7"},
        {R"([{"key": "password", "value": "a b"}, {"key": "name", "value": "Ana"}])",
         R"([{"key": "password", "value": "<hidden>"}, {"key": "name", "value": "Ana"}])"},
        {"refused eyJhbGciOiJ.eyJzdWIiOiIx.SflKxwRJSMeKKF2QT4fwpMe now, not www.example.com or 1.2.3",
         "refused <hidden> now, not www.example.com or 1.2.3"},
    };
    for (const auto& [line, masked] : cases) {
        std::string text = line;
        MaskSecrets(text);
        EXPECT_EQ(text, masked);
    }
}

TEST(Redaction, HidesTheSecretOfAPairHoweverMuchStandsInIt) {
    const std::string note = R"("note": ")" + std::string(2000, 'x') + "\"";
    std::string text = R"([{"key": "password", )" + note + R"(, "value": "a b"}])";
    MaskSecrets(text);
    EXPECT_EQ(text, R"([{"key": "password", )" + note + R"(, "value": "<hidden>"}])");
}

/// Pages and links from outside write such lines. Looking back from each place to the line's beginning, or on to its
/// end, takes minutes.
TEST(Redaction, IsDoneWithLongLinesAtOnce) {
    for (const std::string unit : {"\"value\":", "://a:b ", "name=value=", "'\\"}) {
        std::string text;
        while (text.size() < 500'000) text += unit;
        text += " token=abc";
        const std::clock_t begin = std::clock();
        MaskSecrets(text);
        EXPECT_LT(std::clock() - begin, 10 * CLOCKS_PER_SEC) << unit;
        EXPECT_TRUE(text.ends_with("<hidden>")) << unit;
    }
}

TEST(Redaction, CoversEveryLineOfTheConsole) {
    ConsoleCapture capture;
    LogException(std::make_exception_ptr(std::runtime_error("refused: token=abc")));
    EXPECT_EQ(capture.Lines()[0].text, "runtime_error: refused: token=<hidden>");
}

}  // namespace
}  // namespace engine
