#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/legacy_ui/menus/widget_toast.h"
#include "client/shell/neighbours/i_toasts.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/touch.h"
#include "engine/render/camera.h"
#include "tests/support/drawn_game.h"

namespace KestrowLib {
namespace {

using TandrelRudivirod::Presentation::LobbyTab;
using TandrelRudivirod::Presentation::OpenTabSignal;

/// Whichever of them is opened from whichever other one. Short messages can be tapped away in front of each, and a tab
/// that the player is led to comes in front of them all.
TEST(Screens, LieInFrontOfThoseBeforeThem) {
    test_support::DrawnGame game(360, 640, "en-GB");
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
    const auto sceneInTheMiddle = [&] {
        const auto* const area = game.app->Get<engine::TouchSystem>().FindUnder({180, 320});
        return area ? area->Object().Scene()->Name() : std::string();
    };
    const auto findToast = [&] { return game.app->Scenes().FindFirst<WidgetToast>(); };
    const auto canTapToast = [&] {
        IToasts::Current().FireInfoToast("Your present", "is on its way");
        game.Run(1);
        game.Picture();  // older widgets take touches where they are seen
        if (!findToast()) return false;
        const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(findToast()->Transform().Position());
        game.app->Get<engine::Input>().Press(0, place);
        game.Run(0.1);
        game.app->Get<engine::Input>().Release(0, place);
        game.Run(0.7);
        return !findToast();
    };
    std::vector<std::string> screens{"WidgetFriendList", "PopupRankingCrowns",    "ZendeskMenu", "PopupTournamentInfo",
                                     "BattlePassPopup",  "WidgetAchievementList", "PopupInbox",  "DailyMissionsPopup"};
    for (const LobbyTab tab : {LobbyTab::Shop, LobbyTab::Inventory}) {
        for (const std::string& screen : screens) {
            ASSERT_TRUE(IPopups::Current().Open({.popup = screen})) << screen;
            game.Run(1.5);
            EXPECT_EQ(sceneInTheMiddle(), screen);
            EXPECT_TRUE(canTapToast()) << screen;
        }
        OpenTabSignal signal;
        signal.TabType = tab;
        game.Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
        game.Run(5);
        EXPECT_EQ(sceneInTheMiddle(), "LobbyScene");
        std::ranges::reverse(screens);
    }
}

}  // namespace
}  // namespace KestrowLib
