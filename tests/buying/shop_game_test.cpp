#include "tests/buying/shop_game.h"

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/buying/counters/currency_updater.h"
#include "client/features/buying/shop/popup_purchase_feedback.h"
#include "client/features/buying/shop/popup_store.h"
#include "client/features/buying/shop/shop_view.h"
#include "client/features/lobby/footer.h"
#include "client/screens/fx/effects/particle_tweener.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/sounds.h"

namespace {

using test_support::ShopGame;
using testing::ElementsAre;
using Result = ShopGame::Result;
using TandrelRudivirod::Presentation::FooterLobbyController;
using TandrelRudivirod::Presentation::FooterTabButton;
using TandrelRudivirod::Presentation::LobbyTab;
using TandrelRudivirod::Presentation::Ui::Currencies::CurrencyUpdater;

/// In place of the game's campaigns.
struct HeardDecisions : KestrowLib::ICampaigns {
    HeardDecisions() { SetCurrent(this); }
    void KnockDecisionPoint(const std::string& name, const engine::Table&, engine::Delegate<void(bool)>) override {
        names.push_back(name);
    }
    std::vector<std::string> names;
};

/// What older lobbies show after each payment.
struct HeardPayments : virtual engine::Tracked {
    using Received = KestrowLib::Services::InApps::StoreControllerOnPurchaseReceivedEvent;
    HeardPayments() { KestrowLib::Events::GlobalEventManager::AddListener<&HeardPayments::OnPayment>(this); }
    void OnPayment(const Received& event) {
        const auto pack = KestrowLib::Model::Store::Payment::CreateOrEmpty(event.Payment).Pack;
        for (const auto& benefit : KestrowLib::PopupPurchaseFeedback::BenefitsOf(pack)) texts.push_back(benefit.text);
    }
    std::vector<std::string> texts;
};

TEST(ShopGameTest, TellsWhatAPaymentHasBroughtPromotionsIncluded) {
    ShopGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToShop());
    HeardPayments payments;
    const std::int64_t before = game.Account().coins;
    for (const char* const sku : {"rudivirod.coins.6", "rudivirod.season.1"}) {
        const std::size_t heard = payments.texts.size();
        game.backend.Store().Deliver(game.Account().id, game.backend.Store().FindPack(std::string(sku)), sku);
        EXPECT_TRUE(game.Until([&] { return payments.texts.size() > heard; })) << sku;
    }
    EXPECT_EQ(game.Account().coins, before + 250'000);
    EXPECT_THAT(payments.texts, ElementsAre("250,000 coins", "Premium path of the season"));
}

TEST(ShopGameTest, TellsOfOnePurchaseBeforeTheNextBegins) {
    ShopGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToShop());
    const std::int64_t before = game.Account().coins;
    game.Buy(ShopGame::SmallCoins);
    game.Buy(ShopGame::SmallCoins);
    ASSERT_TRUE(game.IsAsked());
    EXPECT_TRUE(game.Until([&] { return game.IsShown("Buying"); }));
    game.player->Answer(0);
    ASSERT_TRUE(game.Until([&] { return game.IsShown("2,000 coins. Have fun!"); }));
    EXPECT_FALSE(game.Until([&] { return !game.player->question.empty(); }, 2)) << "the player reads";
    EXPECT_TRUE(game.results.empty());

    ASSERT_TRUE(game.ReadPopup("Have fun!"));
    EXPECT_TRUE(test_support::IsHeard("btn-click"));
    ASSERT_TRUE(game.IsAsked());
    EXPECT_THAT(game.results, ElementsAre(Result::Success));
    game.player->Answer(1);
    EXPECT_TRUE(game.Until([&] { return game.results.size() == 2; }));
    EXPECT_THAT(game.results, ElementsAre(Result::Success, Result::UserCancelled));
    EXPECT_TRUE(game.Until([&] { return !game.IsShown("Buying"); }));
    EXPECT_EQ(game.Account().coins, before + ShopGame::SmallCoinsAmount);
    const auto* wallet = KestrowLib::IGameClient::Current().PlayerVariables();
    EXPECT_TRUE(game.Until([&] { return wallet->Coins == game.Account().coins; }));
}

/// Older lobbies celebrate what a payment has brought. A second popup would thank for it once more.
TEST(ShopGameTest, ThanksOnceAlsoInTheOlderLobby) {
    ShopGame game;
    game.ChooseOlderLobby();
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLobbyScene") && game.Shop().IsReady(); }, 20));
    ASSERT_TRUE(game.Until([] { return !KestrowLib::Traveler::IsTraveling(); }));
    game.Buy(ShopGame::SmallCoins);
    ASSERT_TRUE(game.IsAsked());
    game.player->Answer(0);
    ASSERT_TRUE(game.Until([&] { return game.IsShown("2,000 coins"); }));
    EXPECT_TRUE(test_support::IsHeard("increaseBet"));
    EXPECT_FALSE(game.Until([&] { return game.IsShown("Have fun!"); }, 2));
    EXPECT_TRUE(game.Until([&] { return game.Tap("Collect"), !game.results.empty(); }));
    EXPECT_FALSE(game.Until([&] { return game.IsShown("Have fun!"); }, 2));
    EXPECT_THAT(game.results, ElementsAre(Result::Success));

    game.Buy(ShopGame::SmallCoins);
    ASSERT_TRUE(game.IsAsked());
    game.player->Answer(2);
    ASSERT_TRUE(game.ReadPopup("still pending"));
    game.Buy("rudivirod.credits.1");
    ASSERT_TRUE(game.IsAsked());
    game.player->Answer(0);  // for the former one
    ASSERT_TRUE(game.IsAsked());
    game.player->Answer(1);
    ASSERT_TRUE(game.Until([&] { return game.IsShown("2,000 coins"); }));
    EXPECT_TRUE(game.Until([&] { return game.Tap("Collect"), !game.IsShown("2,000 coins"); }));
    EXPECT_FALSE(game.Until([&] { return game.IsShown("Have fun!"); }, 2)) << "it was paid late";
}

TEST(ShopGameTest, SellsWhileTheBackendKeepsNoSettings) {
    ShopGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToShop());
    game.Run(2);  // other settings are on their way
    game.backend.Faults().Set("/web/user/config*", {.delay = std::chrono::hours(1)});
    game.Buy(ShopGame::SmallCoins);
    ASSERT_TRUE(game.IsAsked()) << "the player would pay a minute later, or never";
    game.player->Answer(0);
    EXPECT_TRUE(game.ReadPopup("Have fun!"));
    EXPECT_TRUE(game.Until([&] { return game.results.size() == 1; }));
}

/// The last run ended between the payment and the goods.
TEST(ShopGameTest, CreditsAtTheNextStartWhatWasCutOff) {
    ShopGame game;
    game.LeaveUnfinishedPurchase();
    const std::int64_t before = game.Account().coins;
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.Account().coins != before; }));
    const auto isTold = [&] { return game.IsShown("Have fun!"); };
    ASSERT_TRUE(game.Until([&] { return isTold() || !game.player->question.empty(); }));
    EXPECT_EQ(game.player->question, "") << "nothing is wrong with the line";
    EXPECT_TRUE(game.IsIn("LobbyScene"));
    EXPECT_FALSE(game.Until([&] { return !isTold() || !game.player->question.empty(); }, 5)) << "the player reads";
    game.Buy(ShopGame::SmallCoins);
    EXPECT_FALSE(game.Until([&] { return game.IsShown("Buying"); }, 1)) << "it would cover the popup";
    EXPECT_TRUE(game.ReadPopup("Have fun!"));
    EXPECT_TRUE(game.IsAsked());
    EXPECT_TRUE(game.Until([&] { return game.IsShown("Buying"); }));
    EXPECT_EQ(game.Account().coins, before + ShopGame::SmallCoinsAmount);
}

TEST(ShopGameTest, OpensForWhoIsStillOnTheWayToTheLobby) {
    ShopGame game;
    game.Start();
    const auto tab = [&]() -> const FooterTabButton* {
        const auto* footer = game.app->Scenes().FindFirst<FooterLobbyController>(true);
        return footer ? footer->CurrentTab() : nullptr;
    };
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LobbyScene"); }));
    ASSERT_FALSE(tab());
    KestrowLib::IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Credits);
    EXPECT_TRUE(game.Until([&] { return tab() && tab()->GetTabType() == LobbyTab::Shop; }));
}

TEST(ShopGameTest, BeginsWithTheCurrencyWhoseCounterIsTapped) {
    ShopGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToShop());
    ASSERT_TRUE(game.Until([] { return !KestrowLib::Traveler::IsTraveling(); }));
    ASSERT_TRUE(game.Tap("Credits"));
    const auto isAtCredits = [&] {
        const auto* const shop = game.app->Scenes().FindFirst<TandrelRudivirod::Presentation::Shop::BaseShopRequests>();
        const auto* const list = shop ? shop->Object().FindDescendant("List") : nullptr;
        return list && list->Get<engine::ScrollArea>()->Position().y > 0;
    };
    EXPECT_TRUE(game.Until(isAtCredits));
}

/// The page was asked for on a line that was dead already: its answer never comes.
TEST(ShopGameTest, HasItsPacksOnceTheLineIsThereAgain) {
    for (const bool isOlder : {false, true}) {
        SCOPED_TRACE(isOlder ? "the popup of the older lobby" : "the tab");
        ShopGame game;
        if (isOlder) game.ChooseOlderLobby();
        game.Start();
        const char* const lobby = isOlder ? "OlderLobbyScene" : "LobbyScene";
        ASSERT_TRUE(game.Until([&] { return game.IsIn(lobby) && game.Shop().IsReady(); }, 20));
        ASSERT_TRUE(game.Until([] { return !KestrowLib::Traveler::IsTraveling(); }));
        const auto hasPacks = [&] {
            return game.app->Scenes().FindFirst<TandrelRudivirod::Presentation::Shop::BaseShopItemView>() != nullptr;
        };
        game.server.Network().faults.isStalled = true;
        game.backend.Faults().Set("*", {.kind = sandbox::CallMishap::Kind::Dropped});
        game.Run(0.5);
        KestrowLib::IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Coins);
        EXPECT_FALSE(game.Until(hasPacks, 12));
        game.server.Network().faults.isStalled = false;
        game.backend.Faults().Clear();
        ASSERT_TRUE(game.ComesBack());
        EXPECT_TRUE(game.Until(hasPacks));
        EXPECT_TRUE(game.Until([&] { return game.IsShown("Free"); })) << "the present of the hour";
    }
}

/// The lobby's tabs are far: it lies over the board, and goes again.
TEST(ShopGameTest, SellsOneCurrencyAtATimeOverAMatch) {
    ShopGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.SitDown();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); }, 30));
    HeardDecisions decisions;
    const auto isMenuOpen = [] { return KestrowLib::IPopups::Current().IsOpen("PopupMenuOptions"); };
    KestrowLib::IPopups::Current().Open({.popup = "PopupMenuOptions"});
    ASSERT_TRUE(game.Until(isMenuOpen));
    KestrowLib::IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Credits);
    const auto isOpen = [] { return KestrowLib::IPopups::Current().IsOpen("PopupStore"); };
    ASSERT_TRUE(game.Until(isOpen));
    EXPECT_TRUE(game.Until([&] { return !isMenuOpen(); })) << "the menu that led here has done its work";
    // The best offer is the last of the page.
    const auto isFirst = [&](const char* amount) {
        const auto* const first = game.app->Scenes().FindObject("Slot1");
        const auto* const band = first ? first->FindDescendant("Band") : nullptr;
        const auto* const flag = band ? band->FindChild("Flag") : nullptr;
        if (!flag || !flag->IsActive()) return false;
        const auto* const promoted = band->FindChild("PromotedAmount");
        const auto* const shown = promoted->IsActive() ? promoted : band->FindChild("Amount");
        return shown->Get<engine::TextRenderer>()->Text() == amount;
    };
    EXPECT_TRUE(game.Until([&] { return isFirst("2,500"); }));
    EXPECT_TRUE(game.Press("ButtonCoinStore"));
    EXPECT_TRUE(game.Until([&] { return isFirst("250,000"); }));
    using engine::GameServerArray, engine::GameServerObject;
    const GameServerObject unnamed{{"amount", 800}, {"multiplierf", 2.f}};
    KestrowLib::Node::FindPopup<KestrowLib::PopupStore>()->Refresh({{"cp", GameServerArray::Of(unnamed)}});
    EXPECT_TRUE(isFirst("800")) << "packs need not say their currency";
    KestrowLib::IPopups::Current().Close("PopupStore");
    EXPECT_TRUE(game.Until([&] { return !isOpen(); }));
    EXPECT_THAT(decisions.names, ElementsAre("OPEN_CREDITS_STORE", "CLOSE_COINS_STORE"));
    EXPECT_TRUE(game.IsIn("GameScene"));
    EXPECT_THAT(game.app.errors, testing::IsEmpty());
}

TEST(ShopGameTest, CountsThePetsExperienceInPlaceOfCreditsWhereThePetsAre) {
    ShopGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    const auto isShown = [&](const char* counter) {
        return game.app->Scenes().FindAll<CurrencyUpdater>().at(0)->Object().FindChild(counter)->IsActiveInHierarchy();
    };
    EXPECT_TRUE(game.Until([&] { return isShown("Credits") && !isShown("PetExperience"); }));
    ASSERT_TRUE(game.Press("Pets"));
    EXPECT_TRUE(game.Until([&] { return !isShown("Credits") && isShown("PetExperience"); }));
    EXPECT_TRUE(isShown("Level"));

    struct Flights : engine::Tracked {
        int count = 0;
    } flights;
    auto& counters = *game.app->Scenes().FindAll<CurrencyUpdater>().at(0);
    for (const char* const name : {"Flights/Credits", "Flights/PetExperience"})
        counters.Object()
            .FindChild(name)
            ->Get<Kestrow::SDK::VFX::Particles::ParticleTweener>()
            ->OnBeforeEmit.AddListener({flights, [&flights] { ++flights.count; }});
    counters.EmitParticles(KestrowLib::CurrencyType::Credits);
    EXPECT_EQ(flights.count, 0) << "they would land in the other counter";
    counters.EmitParticles(KestrowLib::CurrencyType::Generic2);
    EXPECT_EQ(flights.count, 1);
}

}  // namespace
