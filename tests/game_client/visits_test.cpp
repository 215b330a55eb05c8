#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/facade/room_info.h"
#include "client/shell/travel/traveler.h"
#include "engine/ports/opened_links.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using TandrelRudivirod::Domain::GameFramework::GameMode;
using TandrelRudivirod::Domain::Requests::IExitGameRequest;

/// Comes and goes, as players do all day.
class Visits : public testing::Test {
protected:
    void SetUp() override {
        game.Start();
        ASSERT_TRUE(IsThere("LobbyScene"));
    }
    bool IsThere(const std::string& scene, double seconds = 40) {
        return game.Until(
            [&] {
                if (!game.player->question.empty()) game.player->Answer(0);
                return game.IsIn(scene) && game.IsConnected() && Client().MySelf() && !Traveler::IsTraveling();
            },
            seconds);
    }
    static GameClient& Client() { return *GameClient::Get(); }
    sandbox::Account& Me() { return *game.server.People().Find(Client().GetPlayerKestrowId()); }

    test_support::StartedGame game;
};

TEST_F(Visits, LeaveNothingOfOneMatchInTheNext) {
    const struct {
        const char* token;
        int seats;
        bool pairs;
    } tables[] = {{"TWO", 2, false}, {"FOUR", 4, false}, {"PAIRS", 4, true}, {"THREE", 3, false}};
    const sandbox::Mishap mishaps[] = {sandbox::Mishap::None, sandbox::Mishap::AnswerIsLost,
                                       sandbox::Mishap::AnswerIsLate, sandbox::Mishap::AnswerLacksParams,
                                       sandbox::Mishap::ConnectionBreaks};
    for (int visit = 0; visit < 20; ++visit) {
        SCOPED_TRACE(visit);
        const auto& table = tables[visit % 4];
        const GameMode rules = visit / 2 % 2 ? GameMode::Ludo : GameMode::Rudivirod;
        const std::int64_t coins = Me().coins = 10'000;
        game.server.Options().mishap = [mishap = mishaps[visit % 5]](const std::string& command) {
            return command == "room.play" ? mishap : sandbox::Mishap::None;
        };
        Client().Rooms().PlayAtTable({table.token, rules});
        ASSERT_TRUE(IsThere("GameScene"));
        EXPECT_TRUE(game.Until([this] { return game.server.FindMatch(Me())->IsRunning(); }));
        EXPECT_EQ(RoomInfo::Current().Pairs, table.pairs);
        EXPECT_EQ(Client().MySelf() && game.server.FindMatch(Me()), true);
        EXPECT_EQ(game.server.FindMatch(Me())->Room()->maxUsers, table.seats);

        if (visit % 3 == 1) {
            game.server.Network().Cut(*game.server.Network().FindUser(Client().MySelf()->name));
            ASSERT_TRUE(game.Until([this] { return !game.IsConnected(); }));
            ASSERT_TRUE(IsThere("GameScene", 90));
        }
        game.Get<IExitGameRequest>().SendAsync(false);
        ASSERT_TRUE(IsThere("LobbyScene"));
        EXPECT_FALSE(game.server.FindMatch(Me()));
        EXPECT_EQ(Me().coins, coins - 100) << "the stake is paid once";
        EXPECT_TRUE(game.Until([this] { return Client().PlayerVariables()->Coins == Me().coins; }));
    }
}

/// The game server gets to know it at a login, which needn't disturb anybody.
TEST_F(Visits, GoOnWhenTheGameIsOpenedByALink) {
    const auto openLink = [this] {
        game.app->Get<engine::OpenedLinks>().Open("https://game.example/?kwAffiliate=ada");
        ASSERT_TRUE(game.Until([] { return !Client().MySelf(); })) << "the login is on its way";
    };
    openLink();
    ASSERT_TRUE(IsThere("LobbyScene"));
    EXPECT_TRUE(IDeepLinkingService::Current().SentToGameServer()) << "the next login doesn't tell it again";
    Client().Rooms().PlayAtTable({"TWO", GameMode::Ludo});
    ASSERT_TRUE(IsThere("GameScene"));
    const auto* const match = game.server.FindMatch(Me());
    openLink();
    ASSERT_TRUE(IsThere("GameScene"));
    EXPECT_EQ(game.server.FindMatch(Me()), match);
    EXPECT_TRUE(game.Until([&] { return RoomInfo::Current().BetCoins == 100; }));
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

TEST_F(Visits, ShowTheNameThatOthersSee) {
    EXPECT_EQ(Client().GetPlayerNickName(), Me().nickname);
    ASSERT_TRUE(game.server.People().Rename(Me(), "Lovelace"));
    Client().Reconnect();
    ASSERT_TRUE(game.Until([] { return !Client().MySelf(); }));
    ASSERT_TRUE(IsThere("LobbyScene"));
    EXPECT_EQ(Client().GetPlayerNickName(), "Lovelace");
}

TEST_F(Visits, KnowWhosePhoneItIsWhileTheLineIsDown) {
    const std::int64_t account = Client().GetPlayerKestrowId();
    game.server.Network().faults.refusesConnections = true;
    game.server.Network().Cut(*game.server.Network().FindUser(Client().MySelf()->name));
    ASSERT_TRUE(game.Until([] { return !Client().MySelf(); }));
    EXPECT_EQ(Client().GetPlayerKestrowId(), account);
    EXPECT_TRUE(Client().PlayerVariables()->IsLocalPlayer());
}

TEST_F(Visits, ShowNothingOfAnotherAccount) {
    const std::int64_t first = Client().GetPlayerKestrowId();
    Me().coins = 77'777;
    ASSERT_TRUE(game.Until([] { return Client().PlayerVariables()->Coins == 77'777; }));
    ASSERT_TRUE(game.Until([] { return !Client().Player().LoyaltyRanges.empty(); }));
    Client().PlayerVariables()->CustomCurrencies[CurrencyType::Generic2] = {5'555, 1};
    // What only some logins say.
    Client().FreePrivateGame = Client().FreePairsGame = Client().FreeFastGame = true;
    Client().Player().PlatformId = Client().Player().RegistrationDate = 1'234;
    Client().Reconnect();
    ASSERT_TRUE(game.Until([] { return !Client().MySelf(); }));
    ASSERT_TRUE(IsThere("LobbyScene"));
    EXPECT_TRUE(Client().FreePrivateGame) << "it is the same player";

    IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([this] { return game.IsIn("LoginScene") && !Traveler::IsTraveling(); }, 30));
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(IsThere("LobbyScene"));
    EXPECT_NE(Client().GetPlayerKestrowId(), first);
    EXPECT_TRUE(game.Until([this] { return Client().PlayerVariables()->Coins == Me().coins; }));
    EXPECT_NE(Client().PlayerVariables()->GetCurrencyAmount(CurrencyType::Generic2), 5'555);
    EXPECT_TRUE(game.Until([] { return !Client().Player().LoyaltyRanges.empty(); })) << "those of this account";
    EXPECT_TRUE(Client().IsGuest());
    EXPECT_FALSE(Client().FreePrivateGame || Client().FreePairsGame || Client().FreeFastGame);
    EXPECT_EQ(Client().Player().PlatformId + Client().Player().RegistrationDate, 0);
}

}  // namespace
}  // namespace KestrowLib
