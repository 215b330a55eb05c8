#include <gmock/gmock.h>

#include "client/base/core/events/global_event_manager.h"
#include "client/base/util/text/open_utils.h"
#include "client/screens/legacy_ui/popups/popup_generic.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/web_pages/null_web_view.h"
#include "client/screens/web_pages/popup_webview.h"
#include "client/screens/web_pages/web_page_settings.h"
#include "client/servers/settings/i_settings_definition.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/travel/traveler.h"
#include "engine/ui/web_view.h"
#include "tests/support/console_capture.h"
#include "tests/support/game_screen.h"
#include "tests/support/graphics.h"
#include "tests/support/pretend_web.h"
#include "tests/support/read_toasts.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using Kestrow::SDK::Services::WebView::IWebViewInteraction;
using Kestrow::SDK::Services::WebView::IWebViewInteractionService;
using Kestrow::SDK::Services::WebView::IWebViewService;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* Url = "https://game.test/page";

/// Those that come with the program.
class BuildSettings : public ISettingsDefinition {
    std::string SectionName() const override { return "project"; }
    void StartSync(SyncSettingsState, OnFinished, const engine::Table&) override {}
    std::shared_ptr<MetaData> CreateMetaData() const override { return nullptr; }
};

class WebPopups : public testing::Test {
protected:
    explicit WebPopups(int width = 360, int height = 640) : screen(width, height) {
        engine::WebEngine::SetCurrent(web);
        IOC::BucketBuilder services;
        Subsystems::WebPages.addServices(services);
        IOC::ActiveContainer::Inject(services.Create());
        screen.app.Get<engine::WebRules>().mayShow = [](const std::string& address) {
            return address.starts_with("https://game.test/");
        };
        screen.Step(2);
    }
    ~WebPopups() override {
        screen.app.Scenes().Clear();
        engine::WebEngine::SetCurrent(nullptr);
    }

    PopupWebview& Open(const PopupWebview::Options& options = {}) {
        Node::OpenPopup<PopupWebview>(
            {screen.app.Scenes().Active(), [&options](PopupWebview& popup) { popup.Init(Url, options); }});
        screen.Step(3);
        return *Node::FindPopup<PopupWebview>();
    }
    PopupWebview& OpenPage(const PopupWebview::Options& options = {}) {
        PopupWebview& popup = Open(options);
        Finish(200);
        return popup;
    }
    void Finish(int status) {
        web->Newest().events.finished(status, "");
        screen.Run(0.5);
    }
    bool IsOpen() const { return Node::FindPopup<PopupWebview>() != nullptr; }

    std::shared_ptr<test_support::PretendWeb> web = std::make_shared<test_support::PretendWeb>();
    test_support::GameScreen screen;
    test_support::PackagedTexts texts{"en_GB"};
};

TEST_F(WebPopups, ComeWithTheirPageAndStepAsideForOthers) {
    PopupWebview::Options options;
    options.initialVisibility = false;
    PopupWebview& popup = Open(options);
    screen.Run(0.5);
    EXPECT_FALSE(popup.IsShown() || popup.EatingInput()) << "there is no page yet";
    Finish(200);
    EXPECT_TRUE(popup.IsShown() && popup.EatingInput() && web->Newest().isSeen);
    EXPECT_EQ(web->Newest().width, 360);

    Node::ShowDialog("Title", "Text", {}, {.locale = false, .popupTag = "a"});
    Node::ShowDialog("Title", "Text", {}, {.locale = false, .popupTag = "b"});
    screen.Run(0.6);
    EXPECT_FALSE(popup.IsShown() || web->Newest().isSeen);
    Node::CloseDialog("a");
    Finish(200);  // another page doesn't lift it over the question, nor does a pause
    screen.app.Pause(true);
    screen.app.Pause(false);
    screen.Run(0.6);
    EXPECT_FALSE(popup.IsShown());
    Node::CloseDialog("b");
    screen.Run(0.8);
    EXPECT_TRUE(popup.IsShown() && web->Newest().isSeen);
    EXPECT_TRUE(screen.errors.empty()) << screen.errors.front();
}

/// Pages of campaigns come in the layer of messages, often while something else opens.
TEST_F(WebPopups, StayInSightWhenAPopupOpensBelowThem) {
    PopupWebview& popup = OpenPage();
    Extensions::MiscExt::SetSortingLayerRecursively(popup, "System popups");
    Open();
    screen.Run(0.6);
    EXPECT_TRUE(popup.IsShown() && popup.EatingInput());
}

TEST_F(WebPopups, AlwaysHaveAWayOut) {
    const auto press = [this](engine::Key key) { screen.app.Get<engine::Input>().PressKey(key); };
    const struct {
        const char* name;
        bool enableEscapeKey;
        std::function<void(PopupWebview&)> leave;
        bool isOpenThen;
    } ways[] = {
        {"its button, in front of the page", false,
         [this](PopupWebview& popup) { screen.Tap(popup.GetChildButton("ButtonClose")->Object()); }, false},
        {"the back key", true, [&](PopupWebview&) { press(engine::Key::Escape); }, false},
        {"the back key, where it isn't wanted", false, [&](PopupWebview&) { press(engine::Key::Escape); }, true},
        {"a page that is missing", false, [this](PopupWebview&) { Finish(404); }, false},
        {"a travel", false,
         [](PopupWebview&) {
             Events::GlobalEventManager::TriggerEvent(Events::AppLifeCycleTravelStartedEvent("a", "b"));
         },
         false},
    };
    for (const auto& [name, enableEscapeKey, leave, isOpenThen] : ways) {
        int closed = 0;
        PopupWebview::Options options;
        options.enableEscapeKey = enableEscapeKey;
        options.onClosed = Popup::Callback::Free([&closed](Popup&) { ++closed; });
        PopupWebview& popup = OpenPage(options);
        leave(popup);
        screen.Run(0.5);
        EXPECT_EQ(IsOpen(), isOpenThen) << name;
        EXPECT_EQ(closed, !isOpenThen) << name;
        EXPECT_EQ(web->pages.size(), isOpenThen ? 1u : 0u) << name;
        Node::ClosePopup<PopupWebview>();
        screen.Run(0.5);
    }
    for (const bool enableEscapeKey : {true, false}) {
        PopupWebview::Options options;
        options.enableEscapeKey = enableEscapeKey;
        Open(options);
        screen.Run(0.5);
        press(engine::Key::Escape);
        screen.Run(0.5);
        EXPECT_FALSE(IsOpen()) << "nobody has to wait for a slow page";
    }
    Open();
    screen.app.Step(engine::WebView::Patience);
    screen.Step();
    EXPECT_FALSE(IsOpen()) << "the page has never come";
}

TEST_F(WebPopups, SayThatTheirPageIsMissing) {
    const test_support::ReadToasts toasts;
    OpenPage();
    EXPECT_EQ(toasts.said, "");
    Open();
    Finish(500);
    EXPECT_EQ(toasts.said, "The servers can't be reached. Check your connection and try again.");
}

TEST_F(WebPopups, KeepTheirButtonOutOfCutOuts) {
    screen.app.Get<engine::Screen>().SetSafeArea({0, 0, 340, 600});
    const PopupWebview& popup = OpenPage();
    const engine::Bounds button = Extensions::MiscExt::GetMaxBounds(popup.GetChildButton("ButtonClose"));
    const engine::Vec2 corner = engine::Camera::Main()->WorldToScreen(button.Max());
    EXPECT_NEAR(corner.x, 334, 1);
    EXPECT_NEAR(corner.y, 594, 1);
}

TEST_F(WebPopups, ShowOnlyPagesThatTheSettingsNameAndLeaveTheOthersToTheBrowser) {
    std::vector<std::string> outside;
    screen.app.Get<engine::WebRules>().openOutside = [&](const std::string& address) { outside.push_back(address); };
    Utils::OpenInWebView("https://elsewhere.test/");
    screen.Run(0.5);
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(web->pages.empty()) << "nobody has asked that host for anything";
    EXPECT_THAT(std::exchange(outside, {}), ElementsAre("https://elsewhere.test/"));

    OpenPage();
    const auto& events = web->Newest().events;
    for (const char* address :
         {"https://game.test.elsewhere.test/", "file:///etc/passwd", "mailto:help@game.test", "http://game.test/"}) {
        EXPECT_FALSE(events.mayOpen(address, false)) << address;
        EXPECT_FALSE(events.mayOpen(address, true)) << address;
        EXPECT_TRUE(outside.empty()) << "nobody has tapped " << address;
        screen.Tap({0, 0});
        for (int i = 0; i < 30; ++i) EXPECT_FALSE(events.mayOpen(address, true));
        EXPECT_THAT(std::exchange(outside, {}), ElementsAre(address)) << "once for each touch";
    }
    EXPECT_TRUE(events.mayOpen("https://game.test/next", true));
    EXPECT_TRUE(outside.empty());
}

TEST_F(WebPopups, GetTheLoginIfTheyAreTheGamesOwnAndNobodyReadsAlong) {
    Prefs::Set("game.admin.KestrowLib.AdminGameMenu.hosturl", "https://game.test");
    for (const char* const own : {"https://game.test/store?a=1", "HTTPS://GAME.TEST:443/"})
        EXPECT_TRUE(Settings::WebPageSettings::MayGetLogin(own)) << own;
    for (const char* const other : {"http://game.test/", "https://content.test/", "https://game.test@content.test/",
                                    "https://game.test.content.test/", "http://127.0.0.1/", "", "store"})
        EXPECT_FALSE(Settings::WebPageSettings::MayGetLogin(other)) << other;

    BuildSettings definition;
    Settings::WebPageSettings settings;
    settings.LoginHosts = {"content.test"};
    settings.Initialize(definition);
    EXPECT_TRUE(Settings::WebPageSettings::MayGetLogin("https://content.test/shop"));
    for (const char* const other : {"http://content.test/shop", "https://content.test@elsewhere.test/"})
        EXPECT_FALSE(Settings::WebPageSettings::MayGetLogin(other)) << other;
}

TEST_F(WebPopups, AskThePlayerForTheirPage) {
    using Question = engine::WebPage::Question;
    PopupWebview& popup = OpenPage();
    const auto& events = web->Newest().events;
    std::vector<std::string> answers;
    const auto note = [&](const engine::WebPage::Answer& answer) {
        answers.push_back((answer.isAccepted ? "yes " : "no ") + answer.text + std::to_string(answer.choice));
    };
    const auto tap = [&](const char* part) {
        screen.Tap(*popup.GetChildSceneObject("Question")->FindDescendant(part));
    };
    const Question alert{.text = "Hello"}, confirm{.kind = Question::Confirm, .text = "Pay?"},
        prompt{.kind = Question::Prompt, .text = "Name?", .answer = "Ada"},
        list{.kind = Question::List,
             .choices = {
                 {.label = "Europe", .isHeading = true}, {.label = "Spain", .isChosen = true}, {.label = "Italy"}}};
    const struct {
        const Question& question;
        std::function<void()> act;
        const char* answer;
    } cases[] = {
        {alert, [&] { tap("Accept"); }, "yes -1"},
        {confirm, [&] { tap("Accept"); }, "yes -1"},
        {confirm, [&] { tap("Refuse"); }, "no -1"},
        {confirm, [&] { screen.app.Get<engine::Input>().PressKey(engine::Key::Escape); }, "no -1"},
        {prompt,
         [&] {
             tap("Field");
             screen.app.Get<engine::Input>().Type("m");
             screen.Step(2);
             tap("Accept");
         },
         "yes Adam-1"},
        {list,
         [&] {
             screen.Tap({0, -88});
         },
         "yes 2"},
        {list,
         [&] {
             screen.Tap({0, 500});
         },
         "no -1"},
    };
    for (const auto& [question, act, answer] : cases) {
        events.asked(question, note);
        screen.Step(2);
        EXPECT_TRUE(answers.empty());
        act();
        screen.Run(0.2);
        EXPECT_THAT(std::exchange(answers, {}), ElementsAre(answer));
    }
    EXPECT_TRUE(IsOpen() && web->Newest().touches.empty() && web->Newest().typed.empty()) << "the page isn't meant";

    // Longer ones would hold up the game for seconds.
    const std::string endless(100'000, 'x');
    events.asked({.kind = Question::Prompt, .text = endless, .answer = endless}, note);
    screen.Step(2);
    tap("Accept");
    screen.Run(0.2);
    EXPECT_LT(std::exchange(answers, {}).at(0).size(), 10'000u);

    // It waits for every answer, so it gets one.
    popup.ChangeVisibility(false);
    screen.Run(0.5);
    events.asked(confirm, note);
    EXPECT_TRUE(answers.empty()) << "the page can't hear it yet";
    screen.Step();
    EXPECT_THAT(std::exchange(answers, {}), ElementsAre("no -1")) << "nobody sees it";
    popup.ChangeVisibility(true);
    screen.Run(0.5);
    events.asked(confirm, note);
    popup.CleanUpAndClose();
    screen.Run(0.5);
    EXPECT_THAT(answers, ElementsAre("no -1"));
}

TEST_F(WebPopups, DontFlashBeforeTheirPageIsThere) {
    Open();
    screen.Run(0.5);
    const auto isBright = [this] { return (test_support::PixelAt(screen.Picture(), 100, 400) & 0xff00) > 0x8000; };
    EXPECT_FALSE(isBright());
    std::vector<std::uint32_t> pixels(360 * 640);
    const engine::WebPage::Picture picture{reinterpret_cast<const std::uint8_t*>(pixels.data()), 360, 640, 360 * 4};
    web->Newest().events.painted(picture);
    screen.Step(2);
    EXPECT_FALSE(isBright()) << "that was nothing";
    pixels[5] = 0xff000000;
    web->Newest().events.painted(picture);
    screen.Step(2);
    EXPECT_TRUE(isBright()) << "pages without a ground of their own are white";
}

TEST_F(WebPopups, HideNothingBehindATransparentPageFromTheirFirstFrameOn) {
    PopupWebview::Options options;
    options.transparent = true;
    Node::OpenPopup<PopupWebview>(
        {screen.app.Scenes().Active(), [&options](PopupWebview& popup) { popup.Init(Url, options); }});
    int seen = 0;
    for (int frame = 0; frame < 60; ++frame) {
        screen.Step(1);
        for (const auto* const page : screen.app.Scenes().FindAll<engine::WebView>()) {
            if (!page->IsShown()) continue;
            ++seen;
            EXPECT_EQ(page->Object().FindChild("Area")->Get<engine::ShapeRenderer>()->Color().a, 0) << frame;
        }
    }
    EXPECT_GT(seen, 0);
}

/// A page may have come and still wait for its own parts, as those of campaigns do.
TEST_F(WebPopups, ShowThatSomethingComesWhileThereIsNothingToSee) {
    PopupWebview::Options options;
    options.transparent = true;
    PopupWebview& popup = Open(options);
    const auto isWaiting = [&] {
        screen.Run(0.5);
        return popup.Object().FindDescendant("Spinner")->IsActiveInHierarchy();
    };
    EXPECT_TRUE(isWaiting());
    Finish(200);
    EXPECT_TRUE(isWaiting()) << "it has shown nothing yet";
    std::vector<std::uint32_t> pixels(360 * 640);
    const engine::WebPage::Picture picture{reinterpret_cast<const std::uint8_t*>(pixels.data()), 360, 640, 360 * 4};
    for (const std::uint32_t pixel : {0xff000000u, 0u, 0xff000000u}) {
        pixels[5] = pixel;
        web->Newest().events.painted(picture);
        EXPECT_EQ(isWaiting(), pixel == 0);
    }
}

TEST_F(WebPopups, SayWhatToDoWhereNoPageCanBeShown) {
    web->isMissing = true;
    Utils::OpenInWebView(Url);
    screen.Run(0.5);
    ASSERT_TRUE(IsOpen() && Node::FindPopup<PopupWebview>()->IsShown());
    std::string opened;
    screen.app.Get<engine::WebRules>().openOutside = [&](const std::string& address) { opened = address; };
    screen.Tap(*Node::FindPopup<PopupWebview>()->GetChildSceneObject("Notice")->FindChild("Open"));
    screen.Run(0.5);
    EXPECT_EQ(opened, Url);
    EXPECT_FALSE(IsOpen());
}

/// Whoever would wait for an answer has to know.
TEST(PlacesWithoutPages, RefuseOnlyWhatNeedsOne) {
    Kestrow::SDK::WebView::NullWebViewComponent ofContainer;
    Kestrow::SDK::WebView::NullWebViewService own;
    for (Kestrow::SDK::WebView::IWebViewClient* const place :
         std::initializer_list<Kestrow::SDK::WebView::IWebViewClient*>{&ofContainer, &own}) {
        const bool isOwn = place == &own;
        EXPECT_TRUE(place->IsInitialized());
        place->Load({.address = Url});
        const auto refuses = [](const std::function<void()>& operation) {
            try {
                operation();
                return false;
            } catch (const engine::EngineException&) {
                return true;
            }
        };
        EXPECT_TRUE(refuses([&] { place->SetReferenceRectTransform(nullptr); }));
        EXPECT_EQ(refuses([&] { place->SetFullScreen(true); }), isOwn);
        EXPECT_EQ(refuses([&] { place->EvaluateJavascriptResult("1", {}); }), !isOwn);
        EXPECT_EQ(refuses([&] { place->RegisterLoadCompleteDelegate({}); }), !isOwn);
    }
}

TEST_F(WebPopups, TalkWithTheirPageInEvents) {
    PopupWebview& popup = OpenPage();
    test_support::PretendWeb::Page& page = web->Newest();
    const auto talk = IOC::ActiveContainer::Resolve<IWebViewInteractionService>()->BuildInteraction(*popup.Webview());
    std::vector<std::string> heard;
    for (const char* who : {"replaced ", ""})
        talk->SubscribeEvent("buy", {popup, [&heard, who](const std::string& event, const engine::Table& data) {
                                         heard.push_back(who + event + std::to_string(data["item"].ToInt64()));
                                     }});
    page.Say("event?event=loadFinished");
    page.Say("event?event=buy&data=%7B%22item%22%3A7%7D");
    page.Say("event?event=buy&data={%22item%22:8}");  // as browsers leave what a page doesn't escape
    page.Say("event?nothing=1");
    screen.Step(5);
    EXPECT_THAT(heard, ElementsAre("buy7", "buy8"));
    EXPECT_EQ(page.scripts.size(), 3u) << "each event asks for the next message, and nothing else does";

    // The answer names the script's zone. Strange names stay texts.
    std::vector<bool> answers;
    const auto note = IWebViewInteraction::Completed::Free([&](bool success) { answers.push_back(success); });
    const auto zoneOf = [](const std::string& script) { return script.substr(script.size() - 38, 36); };
    talk->SendEvent("balance", {{"coins", 5}}, note);
    const std::string zone = zoneOf(page.scripts.back());
    EXPECT_EQ(page.scripts.back(),
              "KwWebview.eval(function () {  var data = {\"coins\":5}; KwWebview.receive('balance', "
              "data) }, '" +
                  zone + "')");
    talk->SendEvent("'); steal('", {}, note);
    EXPECT_THAT(page.scripts.back(), HasSubstr("receive('\\u0027); steal(\\u0027', data)"));
    const std::string second = zoneOf(page.scripts.back());
    page.Say("event?event=eval&data=%7B%22zoneId%22%3A%22" + zone + "%22%7D");
    for (int i = 0; i < 2; ++i)
        page.Say("event?event=eval&data=%7B%22status%22%3A%22ERROR%22%2C%22zoneId%22%3A%22" + second + "%22%7D");
    screen.Step(4);
    EXPECT_THAT(answers, ElementsAre(true, false));

    page.result.reset();  // its scripts are broken
    talk->SendEvent("balance", {}, note);
    EXPECT_THAT(answers, ElementsAre(true, false, false));
    talk->Destroy();
    page.Say("event?event=buy");
    screen.Step(2);
    EXPECT_EQ(heard.size(), 2u);
    talk->SendEvent("balance", {}, note);
    EXPECT_THAT(answers, ElementsAre(true, false, false, false)) << "there is no page any more";
}

TEST_F(WebPopups, EndureAPageThatNeverStopsTalking) {
    PopupWebview& popup = OpenPage();
    int heard = 0;
    popup.Webview()->OnMessageReceived += {popup, [&](const std::string&, const auto&) {
                                               if (++heard == 3) popup.CleanUpAndClose();
                                           }};
    for (int i = 0; i < 1000; ++i) web->Newest().Say("flood?x=" + std::to_string(i));
    screen.Run(1);
    EXPECT_EQ(heard, 3) << "nothing comes after the end";
    EXPECT_FALSE(IsOpen());
}

TEST_F(WebPopups, LogLittleOfAPageThatLeadsElsewhereWithoutEnd) {
    OpenPage();
    const test_support::ConsoleCapture console;
    for (int i = 0; i < 1000; ++i)
        EXPECT_FALSE(web->Newest().events.mayOpen("https://elsewhere.test/" + std::string(10'000, 'x'), false));
    std::size_t letters = 0;
    for (const auto& line : console.Lines()) letters += line.text.size();
    EXPECT_GT(letters, 0u);
    EXPECT_LT(letters, 2000u);
}

TEST_F(WebPopups, ForgetWhoWasLoggedInAlsoWithoutAPage) {
    IOC::ActiveContainer::Resolve<IWebViewService>()->ClearCookies();
    EXPECT_EQ(web->forgottenPlayers, 1);
}

TEST_F(WebPopups, ShowAnAdvertOnceThereIsOne) {
    const struct {
        const char* message;
        bool isAllowed;
        std::vector<bool> available;
        bool isOpen;
    } cases[] = {
        {"ad?started=true&skip_time=-1", true, {true}, true}, {"ad?started=true&skip_time=-1", false, {false}, false},
        {"ad?started=true&skip_time=5", true, {}, true},      {"ad?skiped=true&info=timeout", true, {false}, false},
        {"ad?skiped=true&info=seen", true, {}, false},        {"openingLinkInExternalBrowser?url=x", true, {}, false}};
    for (const auto& [message, isAllowed, available, isOpen] : cases) {
        std::vector<bool> told;
        const auto setUp = [&, isAllowed = isAllowed](PopupAdWebview& popup) {
            popup.Init(Url, {popup, [isAllowed] { return isAllowed; }},
                       PopupAdWebview::AdAvailabilityHandler::Free([&told](bool is) { told.push_back(is); }));
        };
        Node::OpenPopup<PopupAdWebview>({screen.app.Scenes().Active(), setUp});
        screen.Step(3);
        web->Newest().Say(message);
        screen.Step(3);
        screen.app.Pause(true);
        screen.app.Pause(false);
        screen.Run(0.5);
        EXPECT_EQ(told, available) << message;
        EXPECT_EQ(Node::FindPopup<PopupAdWebview>() != nullptr, isOpen) << message;
        EXPECT_EQ(!web->pages.empty() && web->Newest().isSeen, isOpen && !available.empty()) << message;
        Node::ClosePopup<PopupAdWebview>();
        screen.Step(3);
    }
}

class LargeWebPopups : public WebPopups {
protected:
    LargeWebPopups() : WebPopups(1080, 1920) {}
};

TEST_F(LargeWebPopups, LeaveAnEighthOfTheScreenFreeUnlessTheyFillIt) {
    PopupWebview::Options options;
    options.fullscreen = false;
    OpenPage(options);
    EXPECT_EQ(web->Newest().width, 810);
    EXPECT_EQ(web->Newest().height, 1440);
    screen.Press({-540 * 2 / 3.f + 100, 0});
    EXPECT_THAT(web->Newest().touches, ElementsAre(HasSubstr("0 15,720"))) << "from the page's own corner";
}

/// A popup of the older family, also over the newer lobby.
TEST(OpenWebview, ShowsOnePageOverScenesOfBothFamilies) {
    for (const char* const scene : {"LobbyScene", "OlderLobbyScene"}) {
        SCOPED_TRACE(scene);
        const auto web = std::make_shared<test_support::PretendWeb>();
        engine::WebEngine::SetCurrent(web);
        test_support::StartedGame game;
        if (scene != std::string("LobbyScene")) game.ChooseOlderLobby();
        game.Start();
        ASSERT_TRUE(game.Until([&] { return game.IsIn(scene) && game.IsConnected() && !Traveler::IsTraveling(); }));
        const std::string url = game.backend.Url("") + "/content/pages/help.html";
        const auto isShown = [] {
            const auto* popup = Node::FindPopup<PopupWebview>();
            return popup && popup->IsShown();
        };
        const auto setUp = [url](PopupWebview& popup) {
            PopupWebview::Options options;
            options.fullscreen = options.initialVisibility = false;
            popup.Init(url, options);
        };
        for (int times = 0; times < 2; ++times) {  // the second takes the place of the first
            PopupWebview::OpenWebview<PopupWebview>(engine::Delegate<void(PopupWebview&)>::Free(setUp));
            ASSERT_TRUE(game.Until([&] { return web->pages.size() == 1 && !isShown(); }));
            web->Newest().events.finished(200, "");
            EXPECT_TRUE(game.Until(isShown));
        }
        EXPECT_EQ(Node::FindPopups<PopupWebview>().size(), 1u);
        if (const engine::SceneObject* const tab = game.app->Scenes().FindObject("Footer")) {
            const engine::Vec3 middle = tab->Transform().TransformPoint(engine::Vec2());
            const auto* const touched =
                game.app->Get<engine::TouchSystem>().FindUnder(engine::Camera::Main()->WorldToScreen(middle));
            ASSERT_TRUE(touched);
            EXPECT_EQ(touched->Object().Name(), "PopupWebview") << "the lobby behind it can't be touched";
        }
        Node::FindPopup<PopupWebview>()->CleanUpAndClose();
        EXPECT_TRUE(game.Until([&] { return web->pages.empty() && !Node::FindPopup<PopupWebview>(); }));
        engine::WebEngine::SetCurrent(nullptr);
    }
}

}  // namespace
}  // namespace KestrowLib
