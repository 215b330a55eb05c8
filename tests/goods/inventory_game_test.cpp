#include <gmock/gmock.h>

#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/goods/views/inventory_tabs.h"
#include "client/match/board/pawns/pawn_view.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/net/users/user_variables.h"
#include "engine/render/text_renderer.h"
#include "sandbox/goods/goods.h"
#include "tests/support/read_toasts.h"
#include "tests/support/started_game.h"

namespace {

using namespace TandrelRudivirod::Presentation::Inventory;
using testing::Contains;
using testing::ElementsAre;

/// The whole game with the sandbox's goods.
class InventoryGame : public test_support::StartedGame {
public:
    bool ComesToInventory() {
        if (!ComesToLobby()) return false;
        Wait();  // the lobby begins with another tab
        return Tap("Inventory") && Until([this] { return !Items().empty(); });
    }
    void Wait() { Run(0.5); }
    /// What is seen of the items, in their order.
    std::vector<std::string> Items() {
        std::vector<std::string> items;
        for (auto* view : app->Scenes().FindAll<InventoryItemView>()) {
            if (!view->IsActive()) continue;
            std::string texts;
            for (auto* text : view->Object().GetAllInTree<engine::TextRenderer>())
                if (text->Object().Name() != "Condition") texts += (texts.empty() ? "" : " ") + text->Text();
            items.push_back(texts);
        }
        return items;
    }
    void TapItem(const std::string& name) {
        for (auto* view : app->Scenes().FindAll<InventoryItemView>())
            if (view->Object().FindDescendant("Name")->Get<engine::TextRenderer>()->Text() == name)
                view->Get<Kestrow::SDK::UI::Button>()->Click();
    }
    sandbox::PlayerRecord& Record() { return backend.Players().Find("guest of the test"); }
    void WinMatch() {
        for (const auto& hear : server.Options().matchEnded) hear(Account(), true);
    }
    /// At a table that the other player leaves.
    bool PlaysAndWins() {
        SitDown();
        const auto match = [this] { return server.FindMatch(Account()); };
        if (!Until([&] { return match() && match()->TheMatch().Current().step > 0; })) return false;
        match()->LetBotLeave();
        return Until([&] {
            const auto accepted = Get<TandrelRudivirod::Domain::Requests::IAcceptWinRequest>().SendAsync(true);
            return Until([&] { return accepted.IsDone(); }) && match()->TheMatch().HasEnded();
        });
    }
    sandbox::Account& Account() { return backend.Players().AccountOf(Record()); }
    /// What everybody at a table sees of the player.
    std::vector<std::string> Dress() {
        std::vector<std::string> pictures;
        for (const auto& benefit : KestrowLib::IGameClient::Current().PlayerVariables()->Benefits)
            pictures.push_back(benefit.GetString("g"));
        return pictures;
    }
};

TEST(InventoryGameTest, OpensAPawnWithThePartsOfAWonMatchAndPutsItIntoUse) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToInventory());
    EXPECT_THAT(game.Items(), ElementsAre("Classic In use", "Sailor Use", "Wizard 3/5", "Spring 0/5", "Viking 0/10",
                                          "Astronaut 0/20"));
    EXPECT_THAT(game.Dress(), testing::IsEmpty()) << "as everybody looks";

    game.WinMatch();
    EXPECT_TRUE(game.Until([&] { return game.Items().at(2) == "Wizard Use"; }));
    EXPECT_EQ(game.backend.Goods().Count(game.Record(), 1'003), 0) << "the parts are used up";

    game.TapItem("Viking");
    game.TapItem("Wizard");
    EXPECT_TRUE(game.Until([&] { return game.Items().at(2) == "Wizard In use"; }));
    EXPECT_EQ(game.Items().at(0), "Classic Use");
    EXPECT_TRUE(game.Until([&] { return testing::Value(game.Dress(), Contains("items/pawn_wizard")); }));

    test_support::ReadToasts toasts;
    game.backend.Faults().Set("/web/*/equip", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    game.TapItem("Sailor");
    game.Wait();
    const std::string notDone = KestrowLib::ILocales::Current().Get("LostAnswer.NotDone");
    EXPECT_TRUE(game.Until([&] { return std::exchange(toasts.said, "") == notDone; }));
    EXPECT_EQ(game.Items().at(1), "Sailor Use");
    EXPECT_EQ(game.Items().at(2), "Wizard In use");
    game.backend.Faults().Set("/web/*/equip", {.kind = sandbox::CallMishap::Kind::Dropped}, 1);
    game.TapItem("Sailor");
    EXPECT_TRUE(game.Until([&] { return game.Items().size() > 2 && game.Items().at(1) == "Sailor In use"; }))
        << "it is in use, and only the answer got lost";
    game.Wait();
    EXPECT_EQ(toasts.said, "");

    ASSERT_TRUE(game.Tap("Dice"));
    EXPECT_THAT(game.Items(), Contains("Ivory In use"));
    EXPECT_THAT(game.Items(), Contains("Lavender 0/20"));
}

TEST(InventoryGameTest, DressesThePawnsOfTheNextMatch) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToInventory());
    game.TapItem("Sailor");
    ASSERT_TRUE(game.Until([&] { return game.Items().at(1) == "Sailor In use"; }));
    game.SitDown();
    const auto isDressed = [&game](const auto* pawn) {
        const auto* figure = pawn->Object().template GetAllInTree<engine::SkeletonPlayer>(true).front();
        return figure->Skin() == "sailor";
    };
    using TandrelRudivirod::Presentation::PawnView;
    const auto pawns = [&game] { return game.app->Scenes().FindAll<PawnView>(); };
    ASSERT_TRUE(game.Until([&] { return pawns().size() == 8; }));
    EXPECT_EQ(std::ranges::count_if(pawns(), isDressed), 4);
}

TEST(InventoryGameTest, ShowsWhatWasPutIntoUseOnTheWayToAMatch) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToInventory());
    game.backend.Faults().Set("/web/*/equip", {.delay = std::chrono::seconds(3)}, 1);
    game.TapItem("Sailor");
    game.SitDown();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("GameScene"); }));
    game.Run(4);
    game.Get<TandrelRudivirod::Domain::Requests::IExitGameRequest>().SendAsync(false);
    ASSERT_TRUE(game.ComesToInventory());
    EXPECT_EQ(game.Items().at(0), "Classic Use");
    EXPECT_EQ(game.Items().at(1), "Sailor In use");
}

TEST(InventoryGameTest, GivesPartsToWhoeverWinsAMatch) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.PlaysAndWins());
    game.Get<TandrelRudivirod::Domain::Requests::IExitGameRequest>().SendAsync(false);
    ASSERT_TRUE(game.ComesToLobby());
    EXPECT_TRUE(game.Until([&game] {
        const auto* const name = game.app->Scenes().FindObject("Card/Name");
        return name && name->Get<engine::TextRenderer>()->Text() == "Wizard";
    })) << "whatever a player gets is shown";
    ASSERT_TRUE(game.Press("Collect"));
    ASSERT_TRUE(game.ComesToInventory());
    EXPECT_EQ(game.Items().at(2), "Wizard Use");
}

/// As by somebody who wants no other match.
TEST(InventoryGameTest, ShowsANewPawnOnceAlsoWhenTheGameIsClosedAtTheResults) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    ASSERT_TRUE(game.PlaysAndWins());
    ASSERT_TRUE(game.Until([&] { return game.backend.Goods().Count(game.Record(), 3) == 1; }));
    game.Wait();
    for (const bool isNew : {true, false}) {
        game.Kill();
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        EXPECT_EQ(game.Press("Collect", 5), isNew);
        game.Wait();
    }
}

TEST(InventoryGameTest, ShowsTheItemsOnceTheBackendIsThereAgain) {
    InventoryGame game;
    game.backend.Faults().Set("/web/collections", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500}, 2);
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait();
    ASSERT_TRUE(game.Tap("Inventory"));
    const auto isShown = [&](const char* name) {
        const auto* object = game.app->Scenes().FindObject(name);
        return object && object->IsActiveInHierarchy();
    };
    ASSERT_TRUE(game.Until([&] { return isShown("Failed"); }));
    ASSERT_TRUE(game.Tap("Retry"));
    EXPECT_TRUE(game.Until([&] { return game.Items().size() == 6; }));
}

TEST(InventoryGameTest, ShowsTheAvatarInUseAsThePlayersPicture) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToInventory());
    const auto countPictures = [&game] {
        return std::ranges::count(game.backend.Calls(), "/mc-avatar/user/1", &sandbox::BackendCall::path);
    };
    const auto before = countPictures();
    ASSERT_TRUE(game.Tap("Avatars"));
    game.TapItem("Frog");
    ASSERT_TRUE(game.Until([&] { return testing::Value(game.Items(), Contains("Frog In use")); }));
    ASSERT_TRUE(game.Tap("Home"));
    EXPECT_TRUE(game.Until([&] { return countPictures() > before; }));
}

TEST(InventoryGameTest, BeginsWithTheAvatarsForThoseWhoWantAnotherOne) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait();
    for (const char* inventory : {"hasn't been seen yet", "shows the pawns"}) {
        ASSERT_TRUE(game.Tap("OwnCard"));
        ASSERT_TRUE(game.Until([&] { return game.Tap("ChangeAvatar"); })) << inventory;
        EXPECT_TRUE(game.Until([&] { return testing::Value(game.Items(), Contains("Frog Use")); })) << inventory;
        ASSERT_TRUE(game.Until([&] { return game.Tap("Pawns"); }));
        ASSERT_TRUE(game.Tap("Home"));
        game.Wait();
    }
    ASSERT_TRUE(game.Tap("Inventory"));
    game.Wait();
    EXPECT_THAT(game.Items(), testing::Not(Contains("Frog Use"))) << "nobody asked for them this time";
}

TEST(InventoryGameTest, ShowsNothingOfTheAccountBefore) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToInventory());
    game.WinMatch();
    ASSERT_TRUE(game.Until([&] { return game.Items().at(2) == "Wizard Use"; }));
    const std::int64_t before = KestrowLib::IGameClient::Current().GetPlayerKestrowId();

    KestrowLib::IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene"); }));
    game.Wait();
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(game.ComesToInventory());
    EXPECT_NE(KestrowLib::IGameClient::Current().GetPlayerKestrowId(), before);
    EXPECT_EQ(game.Items().at(2), "Wizard 3/5");
}

TEST(InventoryGameTest, KnowsTheCurrenciesOfTheGameFromTheLogin) {
    InventoryGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const auto& balances = KestrowLib::IGameClient::Current().PlayerVariables()->CustomCurrencies;
    EXPECT_TRUE(game.Until([&] { return balances.contains(KestrowLib::CurrencyType::Generic1); }));

    auto& wallet = *KestrowLib::IGameClient::Current().PlayerVariables();
    auto& experience = wallet.CustomCurrencies[KestrowLib::CurrencyType::Generic2];
    experience = {500, std::numeric_limits<std::int64_t>::max()};
    std::vector<bool> news;
    wallet.OnValuesChanged.AddListener({game, [&](const auto&, bool animate, bool) { news.push_back(animate); }});
    game.Get<KestrowLib::IConnectionData>().OnPostMerge(KestrowLib::UserMergeResponse::EXIST_USER);
    const std::int64_t owned = game.Account().petExperience;
    EXPECT_TRUE(game.Until([&] { return experience.amount == owned; }))
        << "that of the other account, though it is older";
    EXPECT_THAT(news, ElementsAre(false));
}

TEST(SandboxGoods, AreKeptOverRestarts) {
    test_support::TemporaryFolder folder;
    for (int start = 0; start < 2; ++start) {
        sandbox::GameServer server({.listens = false});
        sandbox::Backend backend(server, {.playersFile = folder / "players.json"});
        auto& player = backend.Players().Find("secret");
        EXPECT_EQ(backend.Goods().Count(player, 1'003), 3 + 2 * start);
        backend.Goods().GrantParts(player, 2);
    }
}

}  // namespace
