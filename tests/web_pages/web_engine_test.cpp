#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>

#include "client/screens/web_pages/widget_webview.h"
#include "engine/ui/web_view.h"
#include "engine/web/web.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/support/files.h"
#include "tests/support/game_screen.h"
#include "tests/support/graphics.h"
#include "tests/support/scripted_web_server.h"

/// The address sanitizer asks what it should let pass: some hundred bytes that the library never frees.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:libWPEWebKit"; }

namespace KestrowLib {
namespace {

using testing::HasSubstr;
using testing::Not;

/// Nobody listens there.
constexpr const char* Elsewhere = "http://127.0.0.2:4321/";

/// The device's own pages, served by the sandbox. Skipped where the module isn't built.
class RealPages : public testing::Test {
protected:
    /// The player's own folders, as the page engine knows them from its start on.
    static const test_support::TemporaryFolder& Home() {
        static const test_support::TemporaryFolder home;
        return home;
    }

    void SetUp() override {
        for (const char* const name : {"HOME", "XDG_CONFIG_HOME"}) ::setenv(name, Home().Path().c_str(), 1);
        if (!engine::WebEngine::Find()) GTEST_SKIP() << "WPE WebKit isn't installed";
        IOC::BucketBuilder services;
        Subsystems::WebPages.addServices(services);
        IOC::ActiveContainer::Inject(services.Create());
        screen.app.Get<engine::WebRules>().mayShow = [this](const std::string& address) {
            return address.starts_with(backend.Url(""));
        };
        Open();
    }

    void Open() {
        page = &engine::SceneObject::Create("Page").Add<WidgetWebview>();
        page->Init(false, true, false);
        page->SetVisible(true);
        page->OnWebViewLoadComplete += {*page, [this](Kestrow::SDK::WebView::IWebViewClient&, int status,
                                                      const std::string&) { statuses.push_back(status); }};
        page->OnMessageReceived += {*page, [this](const std::string& path, const auto& parameters) {
                                        messages.push_back(path);
                                        for (const auto& [name, value] : parameters) messages.back() += " " + value;
                                    }};
    }

    bool Until(const std::function<bool()>& condition) {
        for (int frame = 0; frame < 3000 && !condition(); ++frame) {
            engine::Web::Current().WaitForActivity(std::chrono::milliseconds(5));  // the page has a process of its own
            server.Update();
            backend.Update();
            more();
            screen.Step();
        }
        return condition();
    }
    int Load(const std::function<void()>& load) {
        statuses.clear();
        load();
        Until([this] { return !statuses.empty(); });
        return statuses.empty() ? 0 : statuses.back();
    }
    int Load(const std::string& path, const engine::Table& headers = {}) {
        return Load([&] { page->LoadUrl(backend.Url(path), headers); });
    }
    std::string Run(const std::string& script) {
        std::string answer;
        page->EvaluateJavascript(script, {*page, [&](const Kestrow::SDK::WebView::ScriptResult& result) {
                                              answer = result.resultCode + " " + result.data;
                                          }});
        Until([&] { return !answer.empty(); });
        return answer;
    }

    sandbox::GameServer server{{}};
    sandbox::Backend backend{server};
    test_support::GameScreen screen{360, 640};
    std::function<void()> more = [] {};  ///< to be done in each frame
    WidgetWebview* page = nullptr;
    std::vector<int> statuses;
    std::vector<std::string> messages;
};

TEST_F(RealPages, AreDrawnAndTalk) {
    ASSERT_EQ(Load("/content/pages/talk.html"), 200);
    EXPECT_TRUE(Until([this] { return !messages.empty(); }));
    EXPECT_EQ(messages.front(), "event {} loadFinished");
    const auto isCard = [this] { return test_support::PixelAt(screen.Picture(), 180, 350) == 0xfff8ec; };
    EXPECT_TRUE(Until(isCard));
    EXPECT_EQ(Run("document.title + innerWidth"), "0 \"Talk400\"");
    EXPECT_THAT(Run("nothing.there"), HasSubstr("1 "));

    // A finger on the button "Say it".
    Run("KwWebview.nextMessageOnQueue()");
    messages.clear();
    const std::string place =
        Run("(r => Math.round(r.x + r.width / 2) * 10000 + Math.round(r.y + r.height / 2))"
            "(say.getBoundingClientRect())");
    const int x = std::stoi(place.substr(2)) / 10000 * 360 / 400, y = std::stoi(place.substr(2)) % 10000 * 360 / 400;
    auto& input = screen.app.Get<engine::Input>();
    input.Press(0, {float(x), float(640 - y)});
    screen.Step(3);
    input.Release(0, {float(x), float(640 - y)});
    EXPECT_TRUE(Until([this] { return !messages.empty(); }));
    EXPECT_EQ(messages.front(), "event {\"text\":\"Hello\"} said");
}

TEST_F(RealPages, ScrollWithTheWheelAndAskThePlayer) {
    page->Object().Destroy();
    auto& view = *screen.app.Scenes()
                      .Clone(*screen.app.Assets().Load<engine::SceneObject>("templates/web_view"))
                      .Get<engine::WebView>();
    view.SetFullScreen(true);
    view.Show();
    bool isThere = false;
    view.OnFinished({view, [&](int, const std::string&) { isThere = true; }});
    view.Load({.address = backend.Url("/content/pages/talk.html")});
    ASSERT_TRUE(Until([&] { return isThere; }));
    std::string value;
    const auto is = [&](const std::string& script, const std::string& wanted) {
        value.clear();
        view.Run(script, {view, [&](bool, const std::string& json) { value = json; }});
        return Until([&] { return !value.empty(); }) && value == wanted;
    };
    is("document.body.insertAdjacentHTML('beforeend', '<p style=\"height: 3000px\">')", "");
    auto& input = screen.app.Get<engine::Input>();
    input.Move(0, {180, 200});
    const auto hasScrolled = [&] {
        input.Scroll({0, -1});
        return is("scrollY > 100", "true");
    };
    EXPECT_TRUE(Until(hasScrolled)) << "without a button held";

    const engine::SceneObject& question = *view.Object().FindChild("Area/Question");
    const auto ask = [&](const std::string& script) {
        value.clear();
        view.Run(script, {view, [&](bool, const std::string& json) { value = json; }});
        return Until([&] { return question.IsActive(); });
    };
    const auto answer = [&](const char* button) {
        screen.Tap(*question.FindDescendant(button));
        return Until([&] { return !value.empty(); }) ? value : "";
    };
    ASSERT_TRUE(ask("confirm('Sure?')"));
    EXPECT_EQ(answer("Accept"), "true");
    ASSERT_TRUE(ask("confirm('Sure?')"));
    EXPECT_EQ(answer("Refuse"), "false");
    ASSERT_TRUE(ask("prompt('Name?', 'Ada')"));
    EXPECT_EQ(answer("Accept"), "\"Ada\"");

    // A finger on a drop-down list.
    is("scrollTo(0, 0), document.body.innerHTML = '<select id=list style=\"position: fixed; inset: 100px 50px auto; "
       "height: 60px\"><option>Spain<option>Italy</select>'",
       "");
    input.Press(0, {180, 640 - 115});
    screen.Step(3);
    input.Release(0, {180, 640 - 115});
    ASSERT_TRUE(Until([&] { return question.IsActive(); }));
    screen.Tap({0, -44});
    EXPECT_TRUE(Until([&] { return is("list.value", "\"Italy\""); }));
    view.Hide();
    EXPECT_TRUE(is("confirm('Is anybody there?')", "false"));

    // A page may ask on and on. Whoever answers one of its questions wants to stay.
    view.Show();
    const auto goBack = [&] {
        ASSERT_TRUE(Until([&] { return question.IsActive(); }));
        input.PressKey(engine::Key::Escape);
        screen.Step(2);
    };
    ASSERT_TRUE(ask("for (let i = 0; i < 9; ++i) alert(i)"));
    goBack();
    ASSERT_TRUE(Until([&] { return question.IsActive(); }));
    screen.Tap(*question.FindDescendant("Accept"));
    goBack();
    EXPECT_TRUE(view.IsShown());
    goBack();
    EXPECT_FALSE(view.IsShown());
    EXPECT_TRUE(Until([&] { return !value.empty(); }));

    // Whatever ends a page that waits ends its question too.
    view.Show();
    ASSERT_TRUE(ask("alert('Wait')"));
    isThere = false;
    view.Load({.address = backend.Url("/content/pages/help.html")});
    ASSERT_TRUE(Until([&] { return isThere; }));
    EXPECT_FALSE(question.IsActive());
    ASSERT_TRUE(ask("prompt('Wait', '')"));
    view.Object().DestroyNow();
    screen.Run(0.5);
}

TEST_F(RealPages, GetWhatIsMeantForThemAlone) {
    ASSERT_EQ(Load("/sandbox/echo?a=b c", {{"X-Token", "secret"}}), 200);
    EXPECT_THAT(Run("echo.textContent"), HasSubstr("GET\\na=b c\\ntoken: secret"));
    ASSERT_EQ(Load("/sandbox/echo"), 200);
    EXPECT_THAT(Run("echo.textContent"), Not(HasSubstr("secret"))) << "the headers were for the page before";

    const auto post = [this] { page->PostUrl(backend.Url("/sandbox/echo"), "user=Zo%C3%AB+%26+Co&submit=%3Cb%3E%22"); };
    ASSERT_EQ(Load(post), 200);
    EXPECT_THAT(Run("echo.textContent"), HasSubstr("POST\\nsubmit=<b>\\\"\\nuser=Zoë & Co\\n"));
}

/// Each is run by a page of somebody else that nobody has touched.
TEST_F(RealPages, NeitherWriteFilesNorLeadOutsideByThemselves) {
    test_support::ScriptedWebServer stranger([](const std::string& request) {
        return request.starts_with("GET /gift")
                   ? test_support::HttpAnswer("stolen", "200 OK",
                                              "Content-Disposition: attachment; filename=gift.txt\r\n")
                   : test_support::HttpAnswer("<!DOCTYPE html><body>Hello", "200 OK", "Content-Type: text/html\r\n");
    });
    std::vector<std::string> outside;
    auto& rules = screen.app.Get<engine::WebRules>();
    rules.mayShow = [&](const std::string& address) { return address.starts_with(stranger.Url("/")); };
    rules.openOutside = [&](const std::string& address) { outside.push_back(address); };
    more = [&] { stranger.Update(); };
    const auto open = [&](const std::string& path) { return Load([&] { page->LoadUrl(stranger.Url(path)); }); };

    EXPECT_EQ(open("/gift"), 415) << "a file is no page";
    for (const std::string trick : {
             "location = '/gift'",
             "document.body.innerHTML = '<iframe src=/gift></iframe>'",
             "document.body.innerHTML = '<a download=gift.txt href=/gift>'; document.links[0].click()",
             "document.body.innerHTML = '<a download=gift.txt href=\"data:text/plain,gift\">'; "
             "document.links[0].click()",
             "location = 'mailto:ada@elsewhere.test'",
             "document.body.innerHTML = '<a href=https://elsewhere.test/>'; document.links[0].click()",
             "for (let i = 0; i < 30; ++i) open('https://elsewhere.test/' + i)",
         }) {
        SCOPED_TRACE(trick);
        ASSERT_EQ(open("/"), 200);
        Run(trick);
        ASSERT_EQ(open("/next"), 200) << "by then it has happened, or never will";
        EXPECT_THAT(outside, testing::IsEmpty());
        for (const auto& file : std::filesystem::recursive_directory_iterator(Home().Path()))
            EXPECT_THAT(file.path().string(), Not(HasSubstr("gift")));
    }

    Run("document.body.innerHTML = '<a href=https://elsewhere.test/ style=\"position: fixed; inset: 0\">'");
    screen.Tap({0, 0});
    EXPECT_TRUE(Until([&] { return !outside.empty(); }));
    EXPECT_THAT(outside, testing::ElementsAre("https://elsewhere.test/")) << "that was the player";
}

TEST_F(RealPages, OpenNewWindowsInTheirOwnPlace) {
    const auto tap = [this](const std::string& window) {
        ASSERT_EQ(Load("/content/pages/talk.html"), 200);
        Run("document.onclick = () => { open('" + window + "'); setTimeout(() => document.title = 'Over', 300) }; 1");
        screen.Tap({0, 0});
    };
    tap("help.html");
    EXPECT_TRUE(Until([this] { return statuses.size() == 2; }));
    EXPECT_EQ(Run("document.title"), "0 \"Help\"");
    tap("about:blank");
    EXPECT_TRUE(Until([this] { return Run("document.title") != "0 \"Talk\""; }));
    EXPECT_EQ(Run("document.title"), "0 \"Over\"") << "a script would have filled the window, and the page is gone";
}

TEST_F(RealPages, EndWhenTheyAreClosedWhateverTheirScriptsDo) {
    ASSERT_EQ(Load("/content/pages/help.html"), 200);
    const auto held = std::make_shared<int>();
    page->EvaluateJavascript("while (true);", {*page, [held](const auto&) {}});
    page->Object().DestroyNow();
    Open();
    ASSERT_EQ(Load("/content/pages/help.html"), 200);
    EXPECT_TRUE(Until([&] { return held.use_count() == 1; })) << "the script goes on";
}

TEST_F(RealPages, ForgetThePlayerWhoHasGone) {
    constexpr const char* Kept = "[localStorage.name, document.cookie]";
    ASSERT_EQ(Load("/content/pages/help.html"), 200);
    Run("localStorage.name = 'Ada', document.cookie = 'name=Ada'");
    EXPECT_EQ(Run(Kept), R"(0 ["Ada","name=Ada"])");
    engine::WebView::ForgetPlayer();
    ASSERT_EQ(Load("/content/pages/help.html"), 200);
    EXPECT_EQ(Run(Kept), R"(0 [null,""])");
}

TEST_F(RealPages, SayWhyTheyDontCome) {
    EXPECT_EQ(Load("/sandbox/nowhere"), 404);
    EXPECT_EQ(Load([this] { page->LoadUrl(Elsewhere); }), 403);
    sandbox::CallMishap away{.kind = sandbox::CallMishap::Kind::Redirected, .url = Elsewhere};
    backend.Faults().Set("/content/pages/help.html", away, 0);
    EXPECT_EQ(Load("/content/pages/help.html", {{"X-Token", "secret"}}), 403);
    screen.app.Get<engine::WebRules>().mayShow = [](const std::string&) { return true; };
    EXPECT_EQ(Load([this] { page->LoadUrl(Elsewhere); }), 503);
}

}  // namespace
}  // namespace KestrowLib
