/*
 * Drives the HTTP client against scripted servers and checks answers, redirects, repeats, size and
 * time limits, files, cancelling and cookies. A test gives a server either fixed bytes or a
 * function of the request, sends through the fixture, and then looks at both ends: the answer that
 * came back and the raw text in the server's `requests`. Nothing arrives by itself: the fixture
 * has to step the application and update the listed servers until the answer is done. The list
 * holds plain pointers, so a server must leave it before it goes out of scope if more steps
 * follow. The address test at the end needs no server and compares parsed addresses.
 */
#include "engine/web/web.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/web/web_address.h"
#include "engine/web/web_cookies.h"
#include "tests/support/scripted_web_server.h"
#include "tests/support/web_steps.h"

namespace {

using namespace engine;
using test_support::HttpAnswer;
using test_support::ScriptedWebServer;
using testing::AnyOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::Pair;

class WebTest : public testing::Test {
protected:
    // Hands the servers' updates to the shared stepping loop, so client and servers advance
    // together while it waits. False means that the loop gave up before the condition held.
    bool StepUntil(const std::function<bool()>& condition) {
        const auto update = [this] {
            for (ScriptedWebServer* server : servers) server->Update();
        };
        return test_support::StepUntil(app, update, condition);
    }
    // A request that never finishes becomes an answer with an error of its own, so a test fails at
    // its expectations instead of reading the result of a task that isn't done.
    WebAnswer Fetch(WebRequest request) {
        const auto answer = Web::Current().Send(std::move(request));
        if (!StepUntil([&] { return answer.IsDone(); })) return {.error = "no answer at all"};
        return answer.Result();
    }
    // Overwrites whatever address the request had. The server stays listed after the call, so
    // later requests to it can go through Fetch alone; asking it twice here lists it twice, and it
    // is then updated twice in a round.
    WebAnswer FetchFrom(ScriptedWebServer& server, WebRequest request = {}) {
        servers.push_back(&server);
        request.url = server.Url("/now");
        return Fetch(std::move(request));
    }

    test_support::TestApplication app;
    // Not owned. Tests that build a server inside a loop clear this at the end of each round,
    // because the next wait would otherwise update a server that is gone.
    std::vector<ScriptedWebServer*> servers;
};

TEST_F(WebTest, BringsTheAnswerAsItCame) {
    // The interim 103 answer comes before the real one. Its Link header must not end up among the
    // headers of the final answer, nor may its status be taken for the result.
    ScriptedWebServer server("HTTP/1.1 103 Early Hints\r\nLink: </a>\r\n\r\n" +
                             HttpAnswer("{\"a\":1}", "200 OK", "X-One: 1\r\nx-Two:  2 \r\n"));
    // The value of "Bad" holds a line break, which on the wire would begin a header of its own.
    // The request still has to succeed, but without a trace of "Injected".
    const WebAnswer answer = FetchFrom(server, {.headers = {{"kw-agent", "test"}, {"Bad", "a\r\nInjected: b"}}});
    EXPECT_TRUE(answer.IsSuccess()) << answer.error;
    EXPECT_EQ(answer.status, 200);
    EXPECT_EQ(answer.body, "{\"a\":1}");
    EXPECT_EQ(answer.url, server.Url("/now"));
    // Fixes number and order as well as content: names keep their case, the blanks around "2" are
    // cut, and 7 is the length of the body {"a":1}.
    EXPECT_THAT(answer.headers, ElementsAre(Pair("Content-Length", "7"), Pair("X-One", "1"), Pair("x-Two", "2")));
    EXPECT_THAT(server.requests.at(0), HasSubstr("GET /now HTTP/1.1\r\n"));
    EXPECT_THAT(server.requests.at(0), HasSubstr("\r\nkw-agent: test\r\n"));
    EXPECT_THAT(server.requests.at(0), Not(HasSubstr("Injected")));
}

TEST_F(WebTest, TakesAddressesWithSpaces) {
    ScriptedWebServer server(HttpAnswer(""));
    servers.push_back(&server);
    // Blanks in a path are escaped on the way out, so callers may pass addresses as people write
    // them. A blank in the host can't be mended like that, and the request fails.
    EXPECT_TRUE(Fetch({.url = server.Url("/new year/tile 1.png")}).IsSuccess());
    EXPECT_THAT(server.requests, ElementsAre(HasSubstr("GET /new%20year/tile%201.png HTTP/1.1\r\n")));
    EXPECT_FALSE(Fetch({.url = "http://no host/"}).IsSuccess());
}

TEST_F(WebTest, TellsErrorsOfTheServerFromNotModified) {
    ScriptedWebServer missing(HttpAnswer("{\"errorCode\":7}", "404 Not Found"));
    const WebAnswer failed = FetchFrom(missing);
    EXPECT_FALSE(failed.IsSuccess());
    EXPECT_EQ(failed.status, 404);
    EXPECT_EQ(failed.body, "{\"errorCode\":7}");

    // A 304 counts as success although it brings no body. Its Location must not be followed: the
    // status would then be that of another answer and not 304.
    ScriptedWebServer unchanged("HTTP/1.1 304 Not Modified\r\nLocation: /elsewhere\r\n\r\n");
    const WebAnswer known = FetchFrom(unchanged);
    EXPECT_TRUE(known.IsSuccess()) << known.error;
    EXPECT_EQ(known.status, 304);
    EXPECT_EQ(known.body, "");
}

TEST_F(WebTest, PostsAnyBytesAndForms) {
    ScriptedWebServer server(HttpAnswer(""));
    // Built by count, because a string made from the literal "\0" would be empty. A body treated
    // as C text would lose this byte on its way.
    const std::string zero(1, '\0');
    FetchFrom(server, {.method = WebMethod::Post, .headers = {{"Content-Type", "application/json"}}, .body = zero});
    EXPECT_THAT(server.requests.at(0), HasSubstr("Content-Type: application/json\r\n"));
    EXPECT_TRUE(server.requests.at(0).ends_with("\r\n\r\n" + zero));

    // The value holds the characters that separate fields in a URL-encoded form. In a multipart
    // form they arrive as they are, which is what the check on "secret" looks for.
    FetchFrom(server, {.method = WebMethod::Post, .form = {{"secret", "a&b=c"}, {"name", "Ana"}}});
    EXPECT_THAT(server.requests.at(1), HasSubstr("Content-Type: multipart/form-data; boundary="));
    EXPECT_THAT(server.requests.at(1), HasSubstr("name=\"secret\"\r\n\r\na&b=c\r\n"));
    EXPECT_THAT(server.requests.at(1), HasSubstr("name=\"name\"\r\n\r\nAna\r\n"));
}

TEST_F(WebTest, KeepsPrivateHeadersFromOtherHosts) {
    ScriptedWebServer stranger(HttpAnswer("there"));
    // Makes a chain of two redirects: /now leads to /later on the same host, and /later leads to
    // the stranger. The stranger is declared first so that it outlives the function that refers to
    // it.
    ScriptedWebServer host([&](const std::string& request) {
        const bool isFirst = request.starts_with("GET /now ");
        return HttpAnswer("", "302 Found", "Location: " + (isFirst ? "/later" : stranger.Url("/away")) + "\r\n");
    });
    // FetchFrom lists only the server it is given, so the one at the end of the chain has to be
    // listed by hand or it would never answer.
    servers.push_back(&stranger);
    const WebAnswer answer =
        FetchFrom(host, {.headers = {{"Authorization", "Bearer x"}, {"kw-session", "s", true}, {"kw-open", "o"}}});
    EXPECT_EQ(answer.body, "there");
    EXPECT_EQ(answer.url, stranger.Url("/away"));
    // The second request goes to the same host and still carries both private headers. On the hop
    // to the stranger they are dropped: "kw-session" because of its `true` mark, "Authorization"
    // without any mark, while the unmarked "kw-open" travels on.
    EXPECT_THAT(host.requests.at(1), HasSubstr("Authorization: Bearer x\r\nkw-session: s\r\n"));
    EXPECT_THAT(stranger.requests.at(0), HasSubstr("kw-open: o\r\n"));
    EXPECT_THAT(stranger.requests.at(0), Not(HasSubstr("Authorization")));
    EXPECT_THAT(stranger.requests.at(0), Not(HasSubstr("kw-session")));
}

TEST_F(WebTest, SendsABodyAgainOnlyWhenTheRedirectSaysSo) {
    // After a 302 the client asks for the new place with GET, after a 307 it repeats the POST. The
    // first word of the second request tells the two apart.
    for (const auto& [status, again] : {std::pair("302 Found", "GET /b "), {"307 Temporary Redirect", "POST /b "}}) {
        // The status gets a capture of its own because a lambda couldn't capture a structured
        // binding before C++20.
        ScriptedWebServer server([&, status = status](const std::string& request) {
            return request.find(" /now ") != request.npos ? HttpAnswer("", status, "Location: /b\r\n")
                                                          : HttpAnswer("done");
        });
        EXPECT_EQ(FetchFrom(server, {.method = WebMethod::Post, .body = "x=1"}).body, "done");
        EXPECT_TRUE(server.requests.at(1).starts_with(again)) << server.requests.at(1);
        servers.clear();
    }
}

/// A server may carry a request out, and its line break before the answer.
TEST_F(WebTest, SendsWhatChangesSomethingOnceThoughItsLineBreaks) {
    const struct {
        const char* what;
        WebRequest request;
        // How often the request reaches the server when its line breaks at the first arrival: 1 if
        // the client must not repeat it, 2 if it may.
        std::size_t arrives;
    } cases[] = {
        {"a post", {.method = WebMethod::Post, .body = "x=1"}, 1},
        {"a form", {.method = WebMethod::Post, .form = {{"x", "1"}}}, 1},
        {"a question", {}, 2},
        {"a get that changes something", {.headers = {{engine::ArrivesOnceHeader, ""}}}, 1},
        {"a post that may be repeated", {.method = WebMethod::Post, .headers = {{"Idempotency-Key", ""}}}, 2},
        {"one that the server knows again", {.method = WebMethod::Post, .headers = {{"Idempotency-Key", "7"}}}, 2},
    };
    for (const auto& [what, request, arrives] : cases) {
        ScriptedWebServer server([&](const std::string&) {
            // Counts with the current request included. The first is the warm-up that leaves an
            // open line, the second is the case itself and loses its line without an answer, and a
            // third, if the client sends one, gets "done".
            server.keepsLine = server.requests.size() != 2;
            return server.keepsLine ? HttpAnswer("done") : "";
        });
        EXPECT_TRUE(FetchFrom(server).IsSuccess()) << what;
        // Only a repeated request can succeed here, since the first arrival is never answered. So
        // success and the number of arrivals have to agree.
        EXPECT_EQ(FetchFrom(server, request).IsSuccess(), arrives > 1) << what;
        // Leaves out the warm-up request.
        EXPECT_EQ(server.requests.size() - 1, arrives) << what;
        // Empty marks are meant for the client alone and must not be sent. A key with a value does
        // reach the server, and the pattern with the semicolon doesn't match it.
        EXPECT_THAT(server.requests.back(), Not(AnyOf(HasSubstr("Idempotency-Key;"), HasSubstr("Arrives-Once"))))
            << what;
        // The broken line must not spoil the next request, whichever way the case ended.
        EXPECT_TRUE(FetchFrom(server).IsSuccess()) << what;
        servers.clear();
    }
}

TEST_F(WebTest, FailsClearlyWhateverTheServerDoes) {
    const struct {
        const char* what;
        std::string answer;
    } cases[] = {
        {"hangs up", ""},
        {"cuts the answer", "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n{\"a\":"},
        {"cuts a chunk", "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n100\r\n{\"a\":"},
        {"speaks no HTTP", "220 mail.example ESMTP\r\n"},
        {"never stops with headers", "HTTP/1.1 200 OK\r\n" +
                                         [] {
                                             std::string headers;
                                             // 6,000 lines of 62 bytes make 372,000 bytes, and no
                                             // blank line ever ends them. The client has to stop
                                             // reading at some limit of its own.
                                             for (int i = 0; i < 6'000; ++i)
                                                 headers += "X-Header: " + std::string(50, 'x') + "\r\n";
                                             return headers;
                                         }()},
        {"redirects in a circle", HttpAnswer("", "302 Found", "Location: /now\r\n")},
        {"redirects to a file", HttpAnswer("", "302 Found", "Location: file:///etc/hostname\r\n")},
        {"redirects to nobody", HttpAnswer("", "302 Found", "Location: http://127.0.0.1:1/\r\n")},
    };
    for (const auto& [what, bytes] : cases) {
        ScriptedWebServer server(bytes);
        const WebAnswer answer = FetchFrom(server);
        // Several of these servers had already sent a good status line or part of a body. The
        // caller still sees status 0 and no body, so half an answer can't be mistaken for a whole
        // one.
        EXPECT_FALSE(answer.error.empty()) << what;
        EXPECT_EQ(answer.status, 0) << what;
        EXPECT_EQ(answer.body, "") << what;
        servers.clear();
    }
    // These fail without any server: the first four have no address that the client accepts, and
    // the last counts on nobody listening at port 1.
    for (const char* url : {"", "nonsense", "ftp://127.0.0.1/", "file:///etc/hostname", "http://127.0.0.1:1/"})
        EXPECT_FALSE(Fetch({.url = url}).IsSuccess()) << url;
}

TEST_F(WebTest, TakesNoMoreThanTheCallerExpects) {
    ScriptedWebServer server(HttpAnswer(std::string(100'000, 'x')));
    // The limit is inclusive: a body of 100,000 bytes fails at 99,999 and passes at 100,000.
    EXPECT_THAT(FetchFrom(server, {.longestBody = 99'999}).error, HasSubstr("too long"));
    EXPECT_EQ(FetchFrom(server, {.longestBody = 100'000}).body.size(), 100'000u);
    const std::string file = app.folder / "picture";
    // A file has a limit of its own, given next to its path. Breaking it yields the TooLong status
    // and leaves no partial file behind.
    EXPECT_EQ(FetchFrom(server, {.file = {file, 99'999}}).status, WebAnswer::TooLong);
    EXPECT_FALSE(std::filesystem::exists(file));
    EXPECT_TRUE(FetchFrom(server, {.file = {file, 100'000}}).IsSuccess());
}

TEST_F(WebTest, GivesUpAfterItsTimeOutOrAMinuteOfSilence) {
    ScriptedWebServer server("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n{");
    // Holds the line open after one byte of the promised hundred, so that neither request can end
    // by a hang-up and time alone decides.
    server.keepsLine = true;
    servers.push_back(&server);
    const auto timed = Web::Current().Send({.url = server.Url(), .timeout = 10});
    const auto patient = Web::Current().Send({.url = server.Url()});
    ASSERT_TRUE(StepUntil([&] { return server.requests.size() == 2; }));
    int frames = 0;  // for what it sent to arrive
    StepUntil([&] { return ++frames > 100; });

    // Each step stands for one second. After 9 the first request still waits and the tenth ends
    // it; the second, without a time-out of its own, waits at 9 + 1 + 49 = 59 and gives up at 60.
    app.Step(9, 1);
    EXPECT_FALSE(timed.IsDone());
    app.Step(1, 1);
    ASSERT_TRUE(timed.IsDone());
    EXPECT_THAT(timed.Result().error, HasSubstr("too long"));
    app.Step(49, 1);
    EXPECT_FALSE(patient.IsDone());
    app.Step(1, 1);
    ASSERT_TRUE(patient.IsDone());
    EXPECT_FALSE(patient.Result().IsSuccess());
}

TEST_F(WebTest, ReplacesAFileOnlyByAWholeOne) {
    const std::string file = app.folder / "picture";
    test_support::WriteFile(file, "old");
    // None of the three brings a whole file: an error, an answer without content, and a body cut
    // off after 3 of 100 bytes. A 304 passes as success when no file is asked for, but not here.
    for (const std::string& bytes : {HttpAnswer("no", "404 Not Found"), HttpAnswer("", "304 Not Modified"),
                                     std::string("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nnew")}) {
        ScriptedWebServer server(bytes);
        EXPECT_FALSE(FetchFrom(server, {.file = file}).IsSuccess()) << bytes;
        EXPECT_EQ(test_support::ReadFile(file), "old") << bytes;
        servers.clear();
    }
    std::vector<float> progress;
    const auto onProgress = Delegate<void(float)>::Free([&](float part) { progress.push_back(part); });
    ScriptedWebServer server(HttpAnswer(std::string(100'000, 'x')));
    const WebAnswer answer = FetchFrom(server, {.file = file, .onProgress = onProgress});
    EXPECT_TRUE(answer.IsSuccess()) << answer.error;
    // The bytes went to the file, so the answer carries none of them.
    EXPECT_EQ(answer.body, "");
    EXPECT_EQ(test_support::ReadFile(file), std::string(100'000, 'x'));
    // Progress may never go back, and it reports 1 exactly once, at the end, so a caller can take
    // that as the sign of completion.
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_EQ(progress.back(), 1);
    EXPECT_EQ(std::count(progress.begin(), progress.end(), 1), 1);
    // A folder that doesn't exist isn't created; the request fails.
    EXPECT_FALSE(FetchFrom(server, {.file = app.folder / "missing/picture"}).IsSuccess());
}

TEST_F(WebTest, AnswersNobodyOnceItIsCancelled) {
    ScriptedWebServer server(HttpAnswer("late"));
    servers.push_back(&server);
    CancellationSource source;
    const auto cancelled = Web::Current().Send({.url = server.Url()}, source.Token());
    const auto other = Web::Current().Send({.url = server.Url()});
    // Cancelled before the first step, and the status changes at once, without waiting for the
    // application to step. The other request to the same server must not suffer from it.
    source.Cancel();
    EXPECT_EQ(cancelled.Status(), TaskStatus::Cancelled);
    // A token that is cancelled already gives a task that is cancelled from the start.
    EXPECT_EQ(Web::Current().Send({.url = server.Url()}, source.Token()).Status(), TaskStatus::Cancelled);
    EXPECT_TRUE(StepUntil([&] { return other.IsDone(); }));
    EXPECT_EQ(other.Result().body, "late");
}

TEST_F(WebTest, SharesCookiesWithWhomItIsTold) {
    ScriptedWebServer server(HttpAnswer("", "200 OK", "Set-Cookie: id=7\r\n"));
    // The jar is shared by pointer between requests. The first answer fills it, the second request
    // sends the cookie back, and the third has no jar and so sends none, although the server is
    // the same.
    const auto cookies = std::make_shared<WebCookies>();
    FetchFrom(server, {.cookies = cookies});
    Fetch({.url = server.Url(), .cookies = cookies});
    Fetch({.url = server.Url()});
    EXPECT_THAT(server.requests.at(1), HasSubstr("Cookie: id=7\r\n"));
    EXPECT_THAT(server.requests.at(2), Not(HasSubstr("Cookie")));
}

// An address holds another if scheme, host and port agree and its path covers whole segments: /v1
// holds /v1/now but not /v10. Case doesn't matter, a missing port means the usual one, ".." is
// resolved first, and what stands before an "@" isn't the host.
TEST(WebAddress, KnowsWhatBelongsToAnAddress) {
    const struct {
        const char* base;
        const char* url;
        bool holds;
    } cases[] = {
        {"https://api.x/v1", "https://api.x/v1", true},
        {"https://api.x/v1", "HTTPS://API.X/V1/NOW?a=b", true},
        {"https://api.x/v1/", "https://api.x:443/v1/now", true},
        {"https://api.x", "https://api.x/now", true},
        {"https://api.x/v1", "https://api.x/v10", false},
        {"https://api.x/v1", "https://api.x/v1/../admin", false},
        {"https://api.x", "https://api.x.evil/", false},
        {"https://api.x", "https://api.x@evil/", false},
        {"https://api.x", "http://api.x/", false},
        {"http://127.0.0.1:80", "http://127.0.0.1:8080/", false},
    };
    // Both results are dereferenced unchecked, so each address in the table has to parse; those
    // that don't are tested below.
    for (const auto& [base, url, holds] : cases)
        EXPECT_EQ(WebAddress::Parse(base)->Holds(*WebAddress::Parse(url)), holds) << base << " " << url;
    EXPECT_FALSE(WebAddress::Parse(""));
    EXPECT_FALSE(WebAddress::Parse("/now"));
}

}  // namespace
