#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/features/buying/market/market_iap.h"
#include "client/features/buying/purchases/purchase_request.h"
#include "tests/buying/store_run.h"

namespace {

using namespace KestrowLib;
using namespace KestrowLib::Services::InApps;
using sandbox::CallMishap;
using test_support::Payer;
using test_support::StoreRun;
using test_support::StoreWorld;
using testing::ElementsAre;
using testing::IsEmpty;
using Result = PurchaseResult;

constexpr char Arrived[] = "PopupPurchaseFeedback.Title";

class PurchaseTest : public testing::Test {
protected:
    std::int64_t Gained() { return player.coins - sandbox::Account().coins; }

    StoreWorld world;
    sandbox::Account& player = world.Player("one");
};

/// The texts come as their keys: no locale is loaded.
TEST_F(PurchaseTest, EndsWithOneAnswerAndOnePopup) {
    const struct {
        const char* what;
        Payer::Answer answer;
        std::optional<CallMishap> mishap;
        Result result;
        std::vector<std::string> popups;
        bool arrives, arrivesLater;
    } cases[] = {
        {"paid", Payer::Pay, {}, Result::Success, {Arrived}, true, false},
        {"cancelled", Payer::Cancel, {}, Result::UserCancelled, {}, false, false},
        {"the backend is down",
         Payer::Pay,
         CallMishap{CallMishap::Kind::RefusedWithoutBody, 500},
         Result::PendingVerify,
         {"PopupError.Purchase.PendingVerify"},
         false,
         true},
        {"a network wants a login",
         Payer::Pay,
         CallMishap{CallMishap::Kind::WebPage},
         Result::PendingVerify,
         {"PopupError.Purchase.PendingVerify"},
         false,
         true},
        {"credited, but the answer is lost",
         Payer::Pay,
         CallMishap{CallMishap::Kind::Dropped},
         Result::PendingVerify,
         {"PopupError.Purchase.PendingVerify"},
         true,
         false},
        {"to be paid later",
         Payer::Later,
         {},
         Result::ExistingPurchasePending,
         {"PopupError.Purchase.ExistingPurchasePending"},
         false,
         false},
    };
    for (const auto& [what, answer, mishap, result, texts, arrives, arrivesLater] : cases) {
        SCOPED_TRACE(what);
        const std::int64_t before = player.coins;
        {
            StoreRun run(world, player.id);
            ASSERT_TRUE(run.StartsStore());
            run.payer->answers = {answer};
            if (mishap) world.backend.Faults().Set("/api/payment/android/*", *mishap, 1);
            run.Buy();
            EXPECT_TRUE(run.Ends());
            EXPECT_THAT(run.results, ElementsAre(result));
            EXPECT_EQ(run.popups->messages, texts);
            EXPECT_EQ(run.popups->errors, int(!texts.empty() && result != Result::Success));
            EXPECT_EQ(player.coins, before + (arrives ? StoreRun::CoinsAmount : 0));
            run.Kill();
        }
        StoreRun next(world, player.id);
        ASSERT_TRUE(next.StartsStore());
        next.Step(30);
        EXPECT_EQ(player.coins, before + (arrives || arrivesLater ? StoreRun::CoinsAmount : 0));
        EXPECT_EQ(next.popups->messages.size(), result == Result::PendingVerify ? 1u : 0u) << "the news of the goods";
        next.Kill();
    }
}

/// The answer was lost, and the goods have come without it.
TEST_F(PurchaseTest, IsDoneForCampaignsWhenTheGoodsHaveComeBefore) {
    struct Listener : engine::Tracked {
        void OnSuccess(const StoreControllerOnPurchaseSuccessEvent&) { ++successes; }
        void OnFailed(const StoreControllerOnPurchaseFailedEvent&) { ++failures; }
        int successes = 0, failures = 0;
    } listener;
    {
        StoreRun run(world, player.id);
        ASSERT_TRUE(run.StartsStore());
        world.backend.Faults().Set("/api/payment/android/*", {CallMishap::Kind::Dropped}, 1);
        run.Buy();
        ASSERT_TRUE(run.Ends());
        run.Kill();
    }
    StoreRun next(world, player.id);
    Events::GlobalEventManager::AddListener<&Listener::OnSuccess>(&listener);
    Events::GlobalEventManager::AddListener<&Listener::OnFailed>(&listener);
    ASSERT_TRUE(next.Until([&] { return !next.popups->messages.empty(); }));
    EXPECT_THAT(next.popups->messages, ElementsAre("PopupError.Purchase.DuplicateTransaction"));
    EXPECT_EQ(next.popups->errors, 0) << "the player has what was paid for";
    EXPECT_EQ(listener.successes, 1);
    EXPECT_EQ(listener.failures, 0);
}

TEST_F(PurchaseTest, BringsWhatIsPaidLateWhileSomethingElseIsBought) {
    StoreRun run(world, player.id);
    ASSERT_TRUE(run.StartsStore());
    run.payer->answers = {Payer::Later};
    run.Buy(StoreRun::Coins);
    ASSERT_TRUE(run.Ends());
    run.popups->messages.clear();

    run.Register(StoreRun::Credits);
    run.payer->answers = {Payer::Pay, Payer::Cancel};  // the coins after all, and no credits
    run.Buy(StoreRun::Credits);
    ASSERT_TRUE(run.Ends(2));
    EXPECT_EQ(run.results.back(), Result::UserCancelled);
    EXPECT_TRUE(run.Until([&] { return !run.popups->messages.empty(); }));
    EXPECT_THAT(run.popups->messages, ElementsAre(Arrived));
    EXPECT_EQ(Gained(), StoreRun::CoinsAmount);
    EXPECT_EQ(player.credits, sandbox::Account().credits);

    run.Buy(StoreRun::Credits);
    run.Buy(StoreRun::Credits);
    ASSERT_TRUE(run.Ends(4));
    EXPECT_EQ(player.credits, sandbox::Account().credits + 2 * StoreRun::CreditsAmount);
}

TEST_F(PurchaseTest, KeepsWhatAnotherPlayerHasPaidForThem) {
    {
        StoreRun run(world, player.id);
        ASSERT_TRUE(run.StartsStore());
        world.backend.Faults().Set("/api/payment/android/*", {CallMishap::Kind::RefusedWithoutBody}, 1);
        run.Buy();
        ASSERT_TRUE(run.Ends());
        run.Kill();
    }
    const sandbox::Account& other = world.Player("another");
    StoreRun run(world, other.id);
    ASSERT_TRUE(run.StartsStore());
    run.Step(30);
    EXPECT_EQ(Gained(), 0);
    EXPECT_EQ(other.coins, sandbox::Account().coins);
    EXPECT_THAT(run.popups->messages, IsEmpty());

    run.account = player.id;
    Events::GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    run.Step(30);
    EXPECT_EQ(Gained(), StoreRun::CoinsAmount);
    EXPECT_THAT(run.popups->messages, ElementsAre(Arrived));
}

TEST_F(PurchaseTest, TellsNobodyElseOfGoodsThatComeWhenTheirPayerHasLeft) {
    StoreRun run(world, player.id);
    ASSERT_TRUE(run.StartsStore());
    const std::int64_t other = world.Player("another").id;
    world.backend.Options().mishap = [&](const sandbox::BackendCall& call) {
        if (call.path.starts_with("/api/payment/android/")) run.account = other;
        return CallMishap();
    };
    run.Buy();
    EXPECT_TRUE(run.Ends());
    EXPECT_EQ(Gained(), StoreRun::CoinsAmount);
    EXPECT_THAT(run.popups->messages, IsEmpty());
}

/// Who logs out before it could begin has no use for it any more, and the next player never had one.
TEST_F(PurchaseTest, EndsWithTheVisitOfThePlayerWhoWantedIt) {
    StoreRun run(world, player.id);
    ASSERT_TRUE(run.StartsStore());
    run.isConnected = false;
    run.Buy();
    run.Step(1, 1);
    ConnectionEvents::OnPlayerGone.InvokeSafe();
    run.account = world.Player("another").id;
    run.isConnected = true;
    run.Step(30);
    EXPECT_THAT(run.results, ElementsAre(Result::UserCancelled));
    EXPECT_EQ(world.Player("another").coins, sandbox::Account().coins);
    EXPECT_THAT(run.popups->messages, IsEmpty());
}

TEST_F(PurchaseTest, GivesUpWhatCantBegin) {
    StoreRun run(world, player.id);
    ASSERT_TRUE(run.StartsStore());
    run.isConnected = false;
    run.Buy();
    run.Step(9, 1);
    EXPECT_THAT(run.results, IsEmpty());
    run.Step(3, 1);
    EXPECT_THAT(run.results, ElementsAre(Result::StoreNotReady));
    EXPECT_THAT(run.popups->messages, ElementsAre("PopupError.PurchaseStoreNotReady.ANDROID"));
    EXPECT_FALSE(PurchaseTracker::IsInProgress(StoreRun::Coins));

    run.isConnected = true;
    run.account = 0;
    run.Buy();
    run.Step(12, 1);
    EXPECT_EQ(run.results.back(), Result::StoreNotReady) << "the server hasn't said yet who plays";

    EXPECT_FALSE(run.Shop().TryPurchase(run.Shop().Catalogue().front(), PaymentZone::NONE, "NOBODY"));
    run.Step(3);
    EXPECT_EQ(run.popups->messages.back(), "PopupError.Purchase.ProductUnavailable");
}

/// The backend may take a minute to judge what was paid long ago.
TEST_F(PurchaseTest, IsGivenUpTenSecondsAfterTheTapBehindAnOldReceipt) {
    constexpr char Verification[] = "/api/payment/android/*";
    {
        StoreRun run(world, player.id);
        ASSERT_TRUE(run.StartsStore());
        world.backend.Faults().Set(Verification, {CallMishap::Kind::RefusedWithoutBody}, 1);
        run.Buy();
        ASSERT_TRUE(run.Ends());
        run.Kill();
    }
    world.backend.Faults().Set(Verification, {CallMishap::Kind::Stalled}, 1);
    StoreRun run(world, player.id);
    ASSERT_TRUE(run.StartsStore());
    ASSERT_TRUE(run.Until([&] { return world.backend.Faults().Requests(Verification) == 2; }));
    run.Buy();
    run.Step(9, 1);
    EXPECT_THAT(run.results, IsEmpty());
    run.Step(3, 1);
    EXPECT_THAT(run.results, ElementsAre(Result::StoreNotReady));
    EXPECT_FALSE(PurchaseTracker::IsInProgress(StoreRun::Coins));
}

TEST_F(PurchaseTest, SellsWhatGotAnotherIdWhileTheGameRuns) {
    StoreRun run(world, player.id);
    ASSERT_TRUE(run.StartsStore());
    world.ChangeSku(StoreRun::Coins, "rudivirod.coins.new");
    run.Register("rudivirod.coins.new");
    run.Buy("rudivirod.coins.new");
    ASSERT_TRUE(run.Ends());
    EXPECT_THAT(run.results, ElementsAre(Result::Success));
    EXPECT_EQ(Gained(), StoreRun::CoinsAmount);
}

/// As on the page of a campaign that opens in the first match.
TEST_F(PurchaseTest, SellsWhatAnOfferNamesBeforeAnyShopHasListedIt) {
    StoreRun run(world, player.id);
    ASSERT_TRUE(run.StartsStore());
    world.ChangeSku(StoreRun::Coins, "rudivirod.coins.offer");
    run.Shop().GetOrAddProductData(StoreRun::Pack("rudivirod.coins.offer", "1"));
    run.Buy("rudivirod.coins.offer");
    ASSERT_TRUE(run.Ends());
    EXPECT_THAT(run.results, ElementsAre(Result::Success));
    EXPECT_EQ(Gained(), StoreRun::CoinsAmount);
}

TEST_F(PurchaseTest, StartsTheStoreAgainAfterTheNextLogin) {
    world.backend.Faults().Set("/api/payment/ANDROID/*", {CallMishap::Kind::Refused}, 1);
    StoreRun run(world, player.id);
    run.Step(20);
    EXPECT_FALSE(run.Shop().IsReady());
    Events::GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    EXPECT_TRUE(run.StartsStore());
}

/// Says what the test wants.
class ScriptedAppStore : public AppStore::IAppStore {
public:
    engine::Task<bool> Start(std::vector<AppStore::Definition> products) override {
        Add(std::move(products));
        additions = 0;
        return start ? start->Task() : engine::Task<bool>::Done(true);
    }
    engine::Task<bool> Add(std::vector<AppStore::Definition> products) override {
        ++additions;
        for (const auto& product : products)
            known.push_back({.Definition = product, .Price = "9", .IsAvailable = true});
        return addition ? addition->Task() : engine::Task<bool>::Done(true);
    }
    std::vector<AppStore::Product> Products() const override { return known; }
    bool Buy(const std::string&, const std::string& developerPayload) override {
        payload = developerPayload;
        return true;
    }
    void Confirm(const std::string& transactionId) override { confirmed.push_back(transactionId); }

    AppStore::Product Sale(const std::string& transaction, const std::string& receipt) const {
        AppStore::Product sale = known.front();
        sale.TransactionId = transaction;
        sale.Receipt = receipt;
        sale.DeveloperPayload = payload;
        return sale;
    }

    std::optional<engine::CompletionSource<bool>> start, addition;  ///< of a store that takes its time
    std::vector<AppStore::Product> known;
    std::string payload;
    std::vector<std::string> confirmed;
    int additions = 0;
};

class ScriptedPurchaseTest : public PurchaseTest {
protected:
    static constexpr const char* Receipt = R"({"Payload": "paid"})";
    static constexpr const char* Verification = "/api/payment/android/*";

    void Inject() { IOC::ActiveContainer::Inject<AppStore::IAppStore>(store); }
    std::size_t Verifications() {
        return std::size_t(std::count_if(
            world.backend.Calls().begin(), world.backend.Calls().end(),
            [](const auto& call) { return call.method == "POST" && call.path.starts_with("/api/payment/"); }));
    }

    std::shared_ptr<ScriptedAppStore> store = std::make_shared<ScriptedAppStore>();
};

TEST_F(ScriptedPurchaseTest, TakesEachTransactionOnceHoweverOftenItComes) {
    StoreRun run(world, player.id, [this] { Inject(); });
    ASSERT_TRUE(run.StartsStore());
    run.Buy();
    ASSERT_TRUE(run.Until([&] { return !store->payload.empty(); }));
    for (int i = 0; i < 3; ++i) store->Bought.Invoke(store->Sale("t1", Receipt));
    store->Failed.Invoke(store->Sale("t1", Receipt), AppStore::FailureReason::DuplicateTransaction);
    ASSERT_TRUE(run.Ends());
    EXPECT_EQ(Verifications(), 1u);
    EXPECT_THAT(run.results, ElementsAre(Result::PendingVerify)) << "the backend doesn't know this store";
    EXPECT_THAT(store->confirmed, IsEmpty());

    store->Bought.Invoke(store->Sale("t1", Receipt));
    run.Step(20);
    EXPECT_EQ(Verifications(), 2u) << "it may be delivered again once it has been dealt with";
}

TEST_F(ScriptedPurchaseTest, JudgesWhatTheStoreSays) {
    using AppStore::FailureReason;
    const struct {
        std::optional<FailureReason> reason;  ///< none: bought
        const char* receipt;
        Result result;
        bool isVerified;
    } cases[] = {{{}, "", Result::Unknown, false},
                 {{}, "{}", Result::Unknown, false},
                 {{}, Receipt, Result::PendingVerify, true},
                 {FailureReason::Unknown, Receipt, Result::PendingVerify, true},
                 {FailureReason::Unknown, "", Result::Unknown, false},
                 {FailureReason::DuplicateTransaction, Receipt, Result::PendingVerify, true},
                 {FailureReason::PaymentDeclined, "", Result::PaymentDeclined, false},
                 {FailureReason::UserCancelled, "", Result::UserCancelled, false}};
    StoreRun run(world, player.id, [this] { Inject(); });
    ASSERT_TRUE(run.StartsStore());
    for (const auto& [reason, receipt, result, isVerified] : cases) {
        SCOPED_TRACE(std::string(receipt) + " " + std::to_string(reason ? int(*reason) : -1));
        const std::size_t before = Verifications();
        store->payload.clear();
        run.results.clear();
        run.Buy();
        ASSERT_TRUE(run.Until([&] { return !store->payload.empty(); }));
        const AppStore::Product sale = store->Sale("t" + std::to_string(before), receipt);
        if (reason)
            store->Failed.Invoke(sale, *reason);
        else
            store->Bought.Invoke(sale);
        ASSERT_TRUE(run.Ends());
        EXPECT_THAT(run.results, ElementsAre(result));
        EXPECT_EQ(Verifications(), before + isVerified);
    }
}

TEST_F(ScriptedPurchaseTest, EndsAtOnceWhereAnotherPlayersPurchaseIsInTheWay) {
    StoreRun run(world, player.id, [this] { Inject(); });
    ASSERT_TRUE(run.StartsStore());
    run.Buy();
    ASSERT_TRUE(run.Until([&] { return !store->payload.empty(); }));
    AppStore::Product old = store->Sale("old", Receipt);
    old.DeveloperPayload = MarketIAPPayload::Write(world.Player("another").id);
    store->Failed.Invoke(old, AppStore::FailureReason::DuplicateTransaction);
    ASSERT_TRUE(run.Ends());
    EXPECT_THAT(run.results, ElementsAre(Result::ProductUnavailable));
    EXPECT_EQ(Verifications(), 0u) << "it waits for whoever has paid";
    run.account = world.Player("another").id;
    Events::GlobalEventManager::TriggerEvent(Events::AppLoginEvent());
    run.Step(10);
    EXPECT_EQ(Verifications(), 1u);
}

TEST_F(ScriptedPurchaseTest, RegistersTogetherWhatComesTogether) {
    StoreRun run(world, player.id, [this] { Inject(); });
    ASSERT_TRUE(run.StartsStore());
    IInAppsService& shop = run.Shop();
    std::vector<engine::Task<bool>> registrations;
    for (const char* sku : {"a", "b", "a"}) {
        registrations.push_back(shop.RegisterProducts(std::vector{StoreRun::Pack(sku, "1")}, true));
        run.Step(10);
    }
    EXPECT_FALSE(registrations.front().IsDone());
    run.Step(30);
    EXPECT_EQ(store->additions, 1);
    for (const auto& registration : registrations) EXPECT_TRUE(registration.IsDone() && registration.Result());
    EXPECT_TRUE(shop.RegisterProducts(std::vector{StoreRun::Pack("a", "1")}, true).IsDone()) << "it is known";

    EXPECT_EQ(shop.GetOrAddProductData(StoreRun::Pack("a", "1"))->Price, "9")
        << "the store's price is the one to be paid";
    EXPECT_EQ(shop.GetOrAddProductData(StoreRun::Pack("web", "2"))->Price, "2");
    EXPECT_EQ(shop.GetOrAddProductData(StoreRun::Pack("web", "1.50"))->Price, "1.50") << "a promotion";
}

TEST_F(ScriptedPurchaseTest, SellsWhatWasRegisteredLongBeforeTheStoreAnswered) {
    for (const auto late : {&ScriptedAppStore::start, &ScriptedAppStore::addition}) {
        SCOPED_TRACE(late == &ScriptedAppStore::start ? "it starts late" : "it falls silent");
        store = std::make_shared<ScriptedAppStore>();
        auto& answer = (*store.*late).emplace();
        StoreRun run(world, player.id, [this] { Inject(); });
        const auto registration = run.Shop().RegisterProducts(std::vector{StoreRun::Pack("a", "1")}, true);
        run.Step(15, 1);
        EXPECT_TRUE(registration.IsDone() && !registration.Result()) << "the shop shows its packs all the same";
        EXPECT_EQ(run.Shop().GetOrAddProductData(StoreRun::Pack("a", "1"))->Price, "1");
        std::vector<std::string> news;
        run.Shop().OnPriced.AddListener(
            {run, [&](const ProductData& product) { news.push_back(product.Sku + product.Price); }});
        answer.Complete(true);
        EXPECT_TRUE(run.Until([&] { return store->additions == 1; }));
        EXPECT_EQ(store->known.back().Definition.Id, "a");
        EXPECT_TRUE(run.Until([&] { return std::ranges::count(news, "a9") == 1; })) << "the shop shows what is charged";
    }
}

}  // namespace
