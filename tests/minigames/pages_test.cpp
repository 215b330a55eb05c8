#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/util/text/open_utils.h"
#include "client/features/campaigns/engine/host.h"
#include "client/features/minigames/pages/minigame_carousel.h"
#include "client/features/minigames/pages/popup_minigame_webview.h"
#include "client/features/minigames/slots/minigame_slots.h"
#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "tests/minigames/minigame_run.h"
#include "tests/support/pretend_web.h"

namespace KestrowLib {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

class MinigamePages : public test_support::MinigameRun {
protected:
    void SetUp() override {
        web = std::make_shared<test_support::PretendWeb>();
        engine::WebEngine::SetCurrent(web);
        MinigameRun::SetUp();
    }
    ~MinigamePages() override { engine::WebEngine::SetCurrent(nullptr); }

    bool IsPageOpen() { return !app->Scenes().FindAll<PopupMiniGameWebview>().empty(); }
    void OpenPage() {
        WidgetMiniGameCarousel::OpenMinigame("lucky_die");
        ASSERT_TRUE(Until([this] { return IsPageOpen() && !web->pages.empty() && !web->Newest().requests.empty(); }));
    }
    bool HasLogin() {
        const auto& scripts = web->Newest().scripts;
        return std::ranges::any_of(scripts,
                                   [](const std::string& script) { return script.find("token") != script.npos; });
    }

    std::shared_ptr<test_support::PretendWeb> web;
};

TEST_F(MinigamePages, ShowsOneMinigameAfterTheOther) {
    ASSERT_TRUE(Doors::Current().Open("games"));
    ASSERT_TRUE(Until([this] { return Find("RightButton"); }));
    EXPECT_FALSE(Find("LeftButton"));
    ASSERT_TRUE(Touch("RightButton"));
    ASSERT_TRUE(Touch("MinigameButton"));
    ASSERT_TRUE(Until([this] { return !app->Scenes().FindAll<Minigames::MinigameSlots>().empty(); }));
    EXPECT_EQ(app->Scenes().FindFirst<Minigames::MinigameSlots>()->MinigameUid(), "minislots_v2");
}

TEST_F(MinigamePages, AsksAgainForMinigamesThatCouldntBeReached) {
    backend.Faults().Set("*/game/minigame/*/list", {.kind = sandbox::CallMishap::Kind::Refused, .status = 503});
    ASSERT_TRUE(Doors::Current().Open("games"));
    ASSERT_TRUE(Until([this] { return Find("ButtonRetry"); }));
    EXPECT_FALSE(app->Scenes().FindObject("LabelNothing"));
    backend.Faults().Clear();
    ASSERT_TRUE(Touch("ButtonRetry"));
    EXPECT_TRUE(Until([this] { return Find("MinigameButton"); }));
    EXPECT_FALSE(Find("ButtonRetry"));
}

TEST_F(MinigamePages, OnlyOurOwnPagesGetTheLogin) {
    OpenPage();
    EXPECT_THAT(web->Newest().requests.back().address,
                AllOf(HasSubstr("/content/html5/minigames/index.html?idVideoGame="), HasSubstr("&loadGames=lucky_die"),
                      Not(HasSubstr("token"))));
    web->Newest().address = "https://elsewhere.test/";
    web->Newest().events.finished(200, "");
    EXPECT_FALSE(Until([this] { return HasLogin(); }, 1));
    web->Newest().address = web->Newest().requests.back().address;
    web->Newest().events.finished(200, "");
    EXPECT_TRUE(Until([this] { return HasLogin(); }));
}

TEST_F(MinigamePages, CampaignsChooseTheMinigameOfTheOlderMenu) {
    Get<Kestrow::SDK::Campaign::ICampaignManagerCommandProcessor>().ProcessCommand("open.minigames",
                                                                                   {{"uid", "lucky_die"}}, {});
    EXPECT_FALSE(Until([this] { return IsPageOpen(); }, 1));
    IMenuDestinations::Current().OpenMinigame("");
    ASSERT_TRUE(Until([this] { return IsPageOpen() && !web->pages.empty() && !web->Newest().requests.empty(); }));
    EXPECT_THAT(web->Newest().requests.back().address, HasSubstr("&loadGames=lucky_die"));
}

TEST_F(MinigamePages, OpenForWhoeverDoesntKnowTheirClass) {
    int opened = 0, closed = 0;
    Utils::OpenMiniGameView(MinigameType::MiniTandrelSlot, "", nullptr,
                            PopupCallback::Free([&closed](Popup&) { ++closed; }),
                            PopupCallback::Free([&opened](Popup&) { ++opened; }));
    ASSERT_TRUE(Until([this] { return IsPageOpen() && !web->pages.empty() && !web->Newest().requests.empty(); }));
    EXPECT_THAT(web->Newest().requests.back().address,
                AllOf(HasSubstr("/content/html5/minitandrelslots/index.html?"), Not(HasSubstr("loadGames"))));
    EXPECT_EQ(opened, 1);
    web->Newest().Say("minigame?type=close");
    EXPECT_TRUE(Until([&] { return closed == 1; }));
}

TEST_F(MinigamePages, AreClosedByWhatTheySay) {
    OpenPage();
    web->Newest().Say("minigame?type=fullscreen&value=true");
    web->Newest().Say("elsewhere?type=close");
    EXPECT_FALSE(Until([this] { return !IsPageOpen(); }, 1));
    web->Newest().Say("minigame?type=close");
    EXPECT_TRUE(Until([this] { return !IsPageOpen(); }));
    OpenPage();
    web->Newest().Say("minigame?type=noCurrency&value=coins");
    EXPECT_TRUE(Until([this] { return !IsPageOpen() && IPopups::Current().IsOpen("PopupSystem"); }));
}

TEST_F(MinigamePages, StepAsideForThePageOfACampaign) {
    OpenPage();
    auto& page = web->Newest();
    page.events.finished(200, "");
    ASSERT_TRUE(Until([&] { return page.isSeen; }));
    backend.Options().campaigns = "campaigns.json";
    ICampaigns::Current().KnockDecisionPoint("SOCIAL_NETWORK_FOLLOW_US");
    ASSERT_TRUE(Until([&] { return web->pages.size() == 2 && !page.isSeen; }));
    web->Newest().events.finished(404, "");
    EXPECT_TRUE(Until([&] { return web->pages.size() == 1 && page.isSeen; }));
}

}  // namespace
}  // namespace KestrowLib
