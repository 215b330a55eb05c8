#include "client/features/minigames/pages/mini_game_view.h"

#include <gmock/gmock.h>

#include "client/screens/legacy_ui/menus/i_menu_destinations.h"
#include "client/shell/neighbours/i_friends.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/pretend_web.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

class MinigameOfTheOlderLobby : public testing::Test, protected test_support::StartedGame {
protected:
    void SetUp() override {
        engine::WebEngine::SetCurrent(web);
        ChooseOlderLobby();
        server.Options().admins = {"Guest1"};
        Start();
        ASSERT_TRUE(Until([this] { return IsIn("OlderLobbyScene") && IsConnected() && !Traveler::IsTraveling(); }));
    }
    ~MinigameOfTheOlderLobby() override { engine::WebEngine::SetCurrent(nullptr); }

    PopupMiniGameWebview* Page() { return app->Scenes().FindFirst<PopupMiniGameWebview>(); }
    bool IsSeen() { return Page() && Page()->Webview() && Page()->Webview()->Visible() && Page()->IsShown(); }
    bool OpensFromMenu() {
        IPopups::Current().Open({.popup = "PopupMenuOptions"});
        if (!Until([] { return IPopups::Current().IsOpen("PopupMenuOptions"); })) return false;
        IMenuDestinations::Current().OpenMinigame("lucky_die");
        return Until([this] { return Page() && !web->pages.empty() && !web->Newest().requests.empty(); });
    }

    std::shared_ptr<test_support::PretendWeb> web = std::make_shared<test_support::PretendWeb>();
};

TEST_F(MinigameOfTheOlderLobby, GivesWayToWhateverComesInFrontAndIsBackAfterwards) {
    ASSERT_TRUE(OpensFromMenu());
    ASSERT_TRUE(Until([this] { return IsSeen(); })) << "the menu has made room";
    EXPECT_FALSE(Page()->Dim());
    IPopups::Current().Open({.popup = "PopupQuizz"});
    ASSERT_TRUE(Until([this] { return Page() && !IsSeen(); }));
    SceneMutexes::Current().MiniGame.Acquire();  // as campaigns do
    IPopups::Current().Close("PopupQuizz");
    EXPECT_FALSE(Until([this] { return IsSeen(); }, 2));
    SceneMutexes::Current().MiniGame.Release();
    EXPECT_TRUE(Until([this] { return IsSeen(); }));
    IFriends::Current().ShowList();
    EXPECT_TRUE(Until([this] { return !IsSeen(); }));
    IPopups::Current().Close("WidgetFriendList");
    EXPECT_TRUE(Until([this] { return IsSeen(); }));
}

TEST_F(MinigameOfTheOlderLobby, GoesWhereAnAdministratorSendsIt) {
    const auto isToolSeen = [this] {
        const engine::SceneObject* const tool = app->Scenes().FindObject("ButtonEditUrl");
        return tool && tool->IsActiveInHierarchy();
    };
    EXPECT_FALSE(isToolSeen());
    ASSERT_TRUE(OpensFromMenu());
    ASSERT_TRUE(Until(isToolSeen));
    const std::string before = Page()->CurrentUrl();
    ASSERT_TRUE(Tap("ButtonEditUrl"));
    StartedGame::Run(0.5);
    app->Get<engine::Input>().Type("&more=1");
    app->Get<engine::Input>().PressKey(engine::Key::Enter);
    EXPECT_TRUE(Until([&] { return Page()->CurrentUrl() == before + "&more=1"; }));
    EXPECT_TRUE(Until([&] { return !isToolSeen(); })) << "it is no longer the lobby's own";
}

}  // namespace
}  // namespace KestrowLib
