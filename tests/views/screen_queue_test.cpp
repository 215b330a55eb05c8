#include "client/screens/views/screen_queue.h"

#include <gmock/gmock.h>

#include "client/match/turn/signals/turn_signals.h"
#include "client/screens/legacy_ui/popups/node_popups.h"
#include "client/screens/legacy_ui/popups/popup.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/started_game.h"

namespace Kestrow::SDK::Views {
namespace {

using KestrowLib::IPopups;
using KestrowLib::ScreenMoment;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// The whole game; what comes unasked is written down, and stays until the test closes it.
class ScreenQueueTest : public testing::Test {
protected:
    void Enter() {
        game.Start();
        ASSERT_TRUE(game.Until([this] { return IsAt("LobbyScene"); }, 30));
    }
    bool IsAt(const char* scene) {
        return game.IsIn(scene) && game.IsConnected() && !KestrowLib::Traveler::IsTraveling();
    }
    void Add(const std::string& name, ScreenMoment moment = ScreenMoment::InLobby) {
        ScreenQueue::Current().Add(
            owner, [this, name] { return Show(name); }, moment);
    }
    engine::Task<> Show(std::string name) {
        shown.push_back(name);
        isOpen = true;
        const std::function<bool()> isClosed = [this] { return !isOpen; };
        co_await engine::Until(isClosed);
    }
    /// What has come after some seconds.
    std::vector<std::string> Wait(double seconds = 2) {
        game.Run(seconds);
        return std::exchange(shown, {});
    }

    struct Owner : virtual engine::Tracked {};

    test_support::StartedGame game;
    Owner owner;
    std::vector<std::string> shown;
    bool isOpen = false;
};

TEST_F(ScreenQueueTest, ShowsOneAfterTheOtherWhenNothingElseIsOpen) {
    Add("before the start");
    Enter();
    EXPECT_THAT(Wait(), ElementsAre("before the start"));
    Add("gift");
    ScreenQueue::Current().Add(
        owner, []() -> engine::Task<> { throw std::runtime_error("broken"); }, ScreenMoment::InLobby);
    Add("level");
    EXPECT_THAT(Wait(), IsEmpty());
    isOpen = false;
    EXPECT_THAT(Wait(), ElementsAre("gift"));

    // The player opens something before the next one comes: a popup, then the options.
    IPopups::Current().Open({.popup = "PopupMatchListing"});
    isOpen = false;
    EXPECT_THAT(Wait(), IsEmpty());
    game.app->Scenes().LoadAdditive("options");
    IPopups::Current().Close("PopupMatchListing");
    EXPECT_THAT(Wait(), IsEmpty());
    game.app->Scenes().Unload(*game.app->Scenes().Find("options"));
    EXPECT_THAT(Wait(), ElementsAre("level"));
    EXPECT_THAT(game.app.errors, Contains(HasSubstr("broken")));
}

TEST_F(ScreenQueueTest, OpensScreensByTheirNames) {
    Enter();
    const auto ask = [](const char* popup) {
        return IPopups::Current().Open({.popup = popup, .unique = true, .moment = ScreenMoment::InLobby});
    };
    EXPECT_TRUE(ask("PopupMatchListing"));
    EXPECT_TRUE(ask("PopupPlayNow"));
    EXPECT_FALSE(ask("PopupPlayNow")) << "it waits already";
    EXPECT_FALSE(ask("PopupThatNobodyHasBuilt"));
    Wait();
    EXPECT_TRUE(IPopups::Current().IsOpen("PopupMatchListing"));
    EXPECT_FALSE(IPopups::Current().IsOpen("PopupPlayNow"));
    IPopups::Current().Close("PopupMatchListing");
    Wait();
    EXPECT_TRUE(IPopups::Current().IsOpen("PopupPlayNow"));
}

TEST_F(ScreenQueueTest, KeepsMatchesFreeOfWhatCanWait) {
    using TandrelRudivirod::Domain::Signals::Game::StartedTurnSignal;
    Enter();
    game.SitDown();
    ASSERT_TRUE(game.Until([this] { return IsAt("GameScene"); }, 30));
    auto& signals = game.Get<React::ISignalBus>();
    const auto startTurn = [&](bool isLocal) {
        StartedTurnSignal turn;
        turn.IsLocalTurn = isLocal;
        signals.Publish(turn);
    };
    Wait(5);  // until the others have sat down
    startTurn(true);
    Add("gift");
    Add("offer", ScreenMoment::InLobbyOrMatch);
    EXPECT_THAT(Wait(1), IsEmpty());
    startTurn(false);
    EXPECT_THAT(Wait(1), ElementsAre("offer"));
    isOpen = false;
    EXPECT_THAT(Wait(1), IsEmpty());
    game.Get<TandrelRudivirod::Domain::Requests::IExitGameRequest>().SendAsync(false);
    ASSERT_TRUE(game.Until([this] { return IsAt("LobbyScene"); }, 60));
    EXPECT_THAT(Wait(), ElementsAre("gift"));
}

/// A step of the guide keeps them closed: what asked for its place would be lost, or come to whoever plays next.
TEST_F(ScreenQueueTest, WaitsWhileScreensAreKeptClosed) {
    Enter();
    auto& views = game.Get<IUIViewService>();
    views.BlockViews(std::vector<std::string>());
    Add("gift");
    EXPECT_THAT(Wait(), IsEmpty());
    KestrowLib::NodePopups::StartQueuingPopups();
    views.UnblockViews();
    EXPECT_THAT(Wait(), IsEmpty());
    KestrowLib::NodePopups::StopQueuingPopups();
    EXPECT_THAT(Wait(), ElementsAre("gift"));
}

TEST_F(ScreenQueueTest, ForgetsWhatBelongedToAnotherAccount) {
    Enter();
    struct Other : KestrowLib::IGameClient {
        std::int64_t GetPlayerKestrowId() const override { return 999; }
        bool IsTheoreticallyConnected() const override { return true; }
    } other;
    KestrowLib::IGameClient* const own = &KestrowLib::IGameClient::Current();
    KestrowLib::IGameClient::SetCurrent(&other);
    Add("theirs");
    KestrowLib::IGameClient::SetCurrent(own);
    Add("ours");
    EXPECT_THAT(Wait(), ElementsAre("ours"));
    EXPECT_EQ(ScreenQueue::Current().Count(), 0u);
}

}  // namespace
}  // namespace Kestrow::SDK::Views
