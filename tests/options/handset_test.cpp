#include <gtest/gtest.h>

#include "client/features/online/deep_linking_service.h"
#include "client/features/options/more_games.h"
#include "client/features/options/screenshot_sharing.h"
#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "client/servers/settings/records/vibration.h"
#include "client/shell/app/share_controller.h"
#include "engine/gfx/screen_capture.h"
#include "engine/ports/opened_links.h"
#include "engine/ports/system_port.h"
#include "engine/render/text_renderer.h"
#include "tests/support/game_screen.h"
#include "tests/support/older_table.h"
#include "tests/support/read_toasts.h"

namespace {

using Kestrow::SDK::Services::DeepLinking::DeepLinkingService;
using KestrowLib::IDeepLinkingService;
using KestrowLib::Node;
using test_support::StartedGame;

TEST(DeepLinks, CountTheLinkThatIsWrapped) {
    const auto promo = [](const char* link) { return DeepLinkingService::Read(link).Promo.value_or("none"); };
    EXPECT_EQ(promo("game://open?kwPromo=winter&kwMatch=a%2Bb"), "winter");
    EXPECT_EQ(promo("game://open?kwPromo=winter&af_dp=game%3A%2F%2Fopen%3Fbrand%3Dx%26amp%3BkwPromo%3Dspring"),
              "spring");
    EXPECT_EQ(promo("game://open?kwPromo=winter&af_dp=game%3A%2F%2Fopen%3Fbrand%3Dx"), "none");
    EXPECT_EQ(promo("https://a.example/?target_url=game%3A%2F%2Fopen%3FkwPromo%3Dsummer"), "summer");
    EXPECT_EQ(
        promo("game://"
              "open?kwPromo=winter&al_applink_data=%7B%22target_url%22%3A%22game%3A%2F%2Fo%3FkwPromo%3Dfall%22%7D"),
        "fall");
    EXPECT_EQ(promo("game://open?kwPromo=winter&al_applink_data=nonsense"), "none");
    // What others fill in, or forget to, isn't always escaped.
    EXPECT_EQ(promo("https://a.example/?click={click_id}&kwPromo=winter"), "winter");
    EXPECT_EQ(promo("game://open?af_dp=game%3A%2F%2Fopen%3FkwPromo%3Dlast%20winter"), "last winter");
    EXPECT_EQ(promo("no address"), "none");
    EXPECT_EQ(promo(""), "none");
}

/// What the game hands to the device.
struct Device : engine::SystemPort {
    bool OpenUrl(const std::string& url) override {
        opened.push_back(url);
        return true;
    }
    void Share(const Shared& content) override { shared = content; }
    bool ShowsWhatIsShared() const override { return hasSheet; }
    void Vibrate() override { ++vibrations; }

    bool hasSheet = true;
    std::vector<std::string> opened;
    Shared shared;
    int vibrations = 0;
};

struct HandsetTest : testing::Test {
    ~HandsetTest() override { engine::SystemPort::SetCurrent(nullptr); }
    std::shared_ptr<Device> device = std::make_shared<Device>();
    std::shared_ptr<engine::SystemPort> real = engine::SystemPort::SetCurrent(device);
};

TEST_F(HandsetTest, SharesTextsWithTheirLinks) {
    using namespace KestrowPlugin;
    ShareController::ShareGameLink("https://games.example", "rudivirod");
    EXPECT_EQ(device->shared.text, "https://games.example/home/game/rudivirod/redirect");
    ShareController::ShareScreenShot("/a.png", "My match", "Look!");
    EXPECT_EQ(device->shared.text, "Look! ");
    EXPECT_EQ(device->shared.picture, "/a.png");
}

/// Where nothing opens players would wonder whether anything has happened.
TEST_F(HandsetTest, SaysThatALinkWasCopiedWhereNoSheetShowsIt) {
    test_support::ReadToasts toasts;
    for (const bool hasSheet : {true, false}) {
        device->hasSheet = hasSheet;
        KestrowPlugin::ShareController::ShareUrl("https://games.example/join", "Start a game");
        EXPECT_EQ(toasts.said, hasSheet ? "" : "Share.LinkCopied");
    }
}

TEST_F(HandsetTest, SharesThePictureThatIsOnTheScreen) {
    test_support::GameScreen screen;
    screen.app.Get<engine::ScreenCapture>().take = [&] { return screen.Picture(); };
    KestrowPlugin::ShareController::CaptureScreenshotAndShare("Look!", "My match");
    EXPECT_EQ(device->shared.picture, "") << "not before all of the frame is there";
    screen.Step(2);
    EXPECT_TRUE(device->shared.picture.ends_with("/screenshot.png"));
    EXPECT_EQ(device->shared.title, "My match");
}

/// Of a link that started the program, and of one that comes while somebody plays.
TEST_F(HandsetTest, TellsOfEachLinkOnce) {
    StartedGame game;
    game.app->Get<engine::OpenedLinks>().Open("game://open?kwAffiliate=friend");
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_EQ(IDeepLinkingService::Current().CurrentDeepLink()->Affiliate, "friend");
    EXPECT_TRUE(IDeepLinkingService::Current().SentToGameServer());

    game.app->Get<engine::OpenedLinks>().Open("game://open?brand=new");
    EXPECT_FALSE(IDeepLinkingService::Current().CurrentDeepLink()->Affiliate);
    EXPECT_EQ(IDeepLinkingService::Current().CurrentDeepLink()->Brand, "new");
}

TEST_F(HandsetTest, ShakesOnlyForThoseWhoLikeIt) {
    using namespace Kestrow::SDK::Vibration;
    StartedGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    VibrationManager::Vibrate();
    VibrationManager::Toggle(false);
    VibrationManager::Vibrate();
    EXPECT_EQ(device->vibrations, 1);
    auto* settings = Kestrow::SDK::Settings::Vibration::VibrationSettings::Instance();
    settings->LoadFromPrefs();  // as at the next start
    EXPECT_FALSE(settings->VibrationMode());
}

TEST_F(HandsetTest, SharesAPictureOfTheTable) {
    StartedGame game;
    test_support::OlderTableScript table(game);
    game.app->Get<engine::ScreenCapture>().take = [] { return engine::Image(72, 128); };
    ASSERT_TRUE(table.SitDown("FOUR"));
    const auto tap = [&table](const char* name) {
        auto* const button = Node::GetWidget<KestrowLib::Button>(name);
        ASSERT_TRUE(button) << name;
        button->OnTouched(*button);
        table.Run(1.5);
    };
    tap("ButtonScreenshot");
    ASSERT_TRUE(Node::FindPopup<KestrowLib::PopupShareScreenshot>());
    tap("ButtonShare");
    EXPECT_TRUE(std::filesystem::exists(device->shared.picture));
    EXPECT_NE(device->shared.text.find("/redirect"), std::string::npos) << device->shared.text;
    tap("ButtonClose");
    EXPECT_FALSE(Node::FindPopup<KestrowLib::PopupShareScreenshot>());
}

TEST_F(HandsetTest, LeadsToTheMakersOtherGames) {
    StartedGame game;
    game.ChooseOlderLobby();
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLobbyScene") && game.IsConnected(); }));
    using KestrowLib::PopupMoreGames, KestrowLib::MoreGamesWidget;
    const engine::ValueList games{engine::Table{{"gameName", "Rudivirod"}, {"android", "own"}},
                                  engine::Table{{"gameName", "chess"}},
                                  engine::Table{{"gameName", "checkers"}, {"android", "com.games.checkers"}}};
    KestrowLib::IMenuDestinations::Current().OpenMoreGames(games);
    const auto rows = [] {
        const auto* popup = Node::FindPopup<PopupMoreGames>();
        return popup ? popup->Object().GetAllInTree<MoreGamesWidget>() : std::vector<MoreGamesWidget*>();
    };
    ASSERT_TRUE(game.Until([&] { return !rows().empty() && rows()[0]->GetChildLabel("LabelName")->Text() != ""; }));
    ASSERT_EQ(rows().size(), 1u);
    EXPECT_EQ(rows()[0]->GetChildLabel("LabelName")->Text(), "Checkers");
    rows()[0]->OnTouched(*rows()[0]);
    ASSERT_EQ(device->opened.size(), 1u);
    EXPECT_NE(device->opened[0].find("com.games.checkers"), std::string::npos);
}

TEST_F(HandsetTest, AcceptsTheTermsOnlyWhenThePlayerDoes) {
    const auto hasBackendHeard = [](StartedGame& game) {
        const auto& calls = game.backend.Calls();
        return std::any_of(calls.begin(), calls.end(), [](const auto& call) { return call.path.ends_with("/accept"); });
    };
    StartedGame game(false);
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene") && !game.player->question.empty(); }));
    ASSERT_EQ(game.player->answers.size(), 3u);
    game.player->Answer(1);
    EXPECT_EQ(device->opened.size(), 1u);
    ASSERT_FALSE(game.player->question.empty());  // the pages are no answer
    EXPECT_FALSE(hasBackendHeard(game));
    game.player->Answer(0);
    EXPECT_TRUE(game.player->question.empty());
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_TRUE(game.Until([&] { return hasBackendHeard(game); }));
}

}  // namespace
