#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/buying/web_payments/boa_compra_product.h"
#include "client/features/buying/web_payments/popup_store_webview.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/prefs.h"
#include "engine/ui/web_view.h"
#include "tests/buying/shop_game.h"
#include "tests/support/pretend_web.h"

namespace {

using namespace KestrowLib;
using test_support::ShopGame;
using testing::ElementsAre;
using testing::HasSubstr;
using Result = ShopGame::Result;

struct WebPaymentsTest : testing::Test {
    WebPaymentsTest() {
        engine::WebEngine::SetCurrent(web);
        game.server.Options().country = "es";
        game.Start();
        EXPECT_TRUE(game.ComesToShop());
    }
    ~WebPaymentsTest() override {
        game.app->Scenes().Clear();
        engine::WebEngine::SetCurrent(nullptr);
    }

    void TapPack() {
        Model::Store::CurrencyPack pack;
        pack.IdCurrencyPack = 1;
        pack.IdCurrencyPackFilter = 1;
        pack.Currency = "EUR";
        pack.PaymentUID = "web.rudivirod.coins.1";
        using namespace Services::InApps;
        const OnPurchaseCompleteDelegate onEnd(game, [this](Result result, ReceiptPtr receipt) {
            game.results.push_back(result);
            bought = receipt ? receipt->Sku() : "";
        });
        ASSERT_TRUE(game.Shop().TryPurchase(game.Shop().GetOrAddProductData(pack), PaymentZone::COINS_STORE,
                                            "BOACOMPRA", onEnd));
    }
    /// Comes to the checkout, and knows what it was sent.
    void BeginToBuy() {
        TapPack();
        ASSERT_TRUE(game.Until([this] { return !web->pages.empty() && !web->Newest().requests.empty(); }));
        form = web->Newest().requests.back().form;
        EXPECT_THAT(web->Newest().requests.back().address, HasSubstr("/checkout"));
        web->Newest().events.finished(200, "");
    }
    void OpenPhoneBill() {
        IStore::Current().OpenWithCurrency(CurrencyType::Coins);
        ASSERT_TRUE(game.Until([this] { return game.Tap("PhoneBill"); }));
        ASSERT_TRUE(game.Until([this] { return !web->pages.empty() && !web->Newest().requests.empty(); }));
        web->Newest().events.finished(200, "");
    }
    std::string InForm(const std::string& name) const {
        const std::size_t at = form.find(name + "=") + name.size() + 1;
        return form.substr(at, form.find('&', at) - at);
    }
    /// The page that the form leads to; empty when it is refused.
    std::string Send(const std::string& path, const engine::Table& fields) {
        std::optional<std::string> page;
        HTTPClient::SendFormStatic(game.backend.Url(path), fields,
                                   HTTPClient::Completion(game, [&page](const WebResponse& response) {
                                       page = response.HasError() ? "" : response.GetResultString();
                                   }));
        EXPECT_TRUE(game.Until([&] { return page.has_value(); }));
        return page.value_or("");
    }
    /// What stands behind that in a page or an address.
    static std::string FieldOf(const std::string& page, const std::string& name) {
        const std::size_t at = page.find(name) + name.size();
        return page.find(name) == page.npos ? "" : page.substr(at, page.find_first_of("'\"&", at) - at);
    }
    /// What the page's button does.
    void PressPay() {
        EXPECT_NE(
            Send("/checkout/pay", {{"order", InForm("order_id")}, {"proof", InForm("hash_key")}, {"answer", "pay"}}),
            "");
    }
    std::string Pay(const std::string& orderPage) {
        return Send("/checkout/pay", {{"order", FieldOf(orderPage, "name=\"order\" value=\"")},
                                      {"proof", FieldOf(orderPage, "name=\"proof\" value=\"")},
                                      {"answer", "pay"}});
    }

    std::shared_ptr<test_support::PretendWeb> web = std::make_shared<test_support::PretendWeb>();
    ShopGame game;
    std::string form;
    std::string bought;  ///< what the receipt names
};

TEST_F(WebPaymentsTest, EndAsThePageSaysAndAreCreditedOnce) {
    const struct {
        const char* what;
        bool isPaid;
        std::vector<const char*> says;
        Result result;
        const char* text;
    } cases[] = {
        {"paid", true, {"1"}, Result::Success, "Have fun!"},
        {"cancelled", false, {"2"}, Result::UserCancelled, nullptr},
        {"declined", false, {"7"}, Result::PaymentDeclined, "Nothing was charged"},
        {"declined, then paid", true, {"7", "1"}, Result::Success, "Have fun!"},
        {"nothing said", false, {}, Result::UserCancelled, nullptr},
        {"paid, and the page is gone", true, {}, Result::UserCancelled, nullptr},
    };
    for (const auto& [what, isPaid, says, result, text] : cases) {
        SCOPED_TRACE(what);
        const std::int64_t before = game.Account().coins;
        game.results.clear();
        BeginToBuy();
        if (isPaid) PressPay();
        if (isPaid) PressPay();  // an impatient player
        for (const char* const number : says)
            web->Newest().Say("payment?command=webview.onLoad&resultPayment=" + std::string(number));
        web->Newest().Say("elsewhere?command=webview.close");
        web->Newest().Say("payment?command=webview.close");
        if (text) {
            EXPECT_TRUE(game.ReadPopup(text));
        }
        ASSERT_TRUE(game.Until([this] { return !game.results.empty(); }));
        EXPECT_THAT(game.results, ElementsAre(result));
        EXPECT_EQ(bought, result == Result::PaymentDeclined ? "" : "web.rudivirod.coins.1")
            << "campaigns ask what it was";
        EXPECT_EQ(game.Account().coins, before + (isPaid ? ShopGame::SmallCoinsAmount : 0));
        EXPECT_TRUE(web->pages.empty());
    }
}

/// Whoever was typing in their card, or the number of their phone, would have to begin anew.
TEST_F(WebPaymentsTest, GoOnOverTheResultsOfAMatch) {
    const std::function<void()> begins[] = {[this] { BeginToBuy(); }, [this] { OpenPhoneBill(); }};
    for (const auto& begin : begins) {
        game.SitDown("TWO");
        const auto match = [this] { return game.server.FindMatch(game.Account()); };
        ASSERT_TRUE(game.Until([&] { return match() && match()->IsRunning() && !Traveler::IsTraveling(); }, 30));
        begin();
        match()->LetBotLeave();
        ASSERT_TRUE(game.Until([this] { return game.app->Scenes().Find("EndGamePopup"); }, 30));
        game.Run(1);
        ASSERT_EQ(web->pages.size(), 1u);
        EXPECT_TRUE(web->Newest().isSeen);
        game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        ASSERT_TRUE(game.Until([this] { return web->pages.empty() && game.Tap("Lobby"); }));
        ASSERT_TRUE(game.Until([this] { return game.IsIn("LobbyScene") && !Traveler::IsTraveling(); }, 30));
    }
}

/// The next player hasn't bought anything, and can.
TEST_F(WebPaymentsTest, AreNoNewsForWhoeverPlaysNext) {
    BeginToBuy();
    PressPay();
    web->Newest().Say("payment?command=webview.onLoad&resultPayment=1");
    game.Run(0.2);
    ConnectionHelpers::ForceDisconnect(false);
    const auto isIn = [this](const char* scene) { return game.IsIn(scene) && !Traveler::IsTraveling(); };
    ASSERT_TRUE(game.Until([&] { return isIn("LoginScene"); }));
    ASSERT_TRUE(game.Until([&] { return game.Tap("Guest"), isIn("LobbyScene"); }));
    EXPECT_TRUE(game.Until([this] { return !game.results.empty(); }));
    EXPECT_FALSE(game.IsShown("Have fun!"));
    BeginToBuy();
}

/// As when the tutorial leads, or a travel takes the page away before it is there.
TEST_F(WebPaymentsTest, EndWhereNoPageMayOpen) {
    auto& views = game.Get<Kestrow::SDK::Views::IUIViewService>();
    views.BlockViews(std::vector<std::string>());
    TapPack();
    EXPECT_TRUE(game.Until([this] { return !game.results.empty(); })) << "no other purchase could ever begin";
    EXPECT_THAT(game.results, ElementsAre(Result::UserCancelled));
    views.UnblockViews();
    BeginToBuy();
}

/// What stands in its address goes into the page's script.
TEST_F(WebPaymentsTest, LastPageTakesOnlyResultsOfItsOwn) {
    for (const std::string result : {"1", "2", "7", "", "8", "1;alert(1)"}) {
        const auto answer =
            HTTPClient::GetAsync(game.backend.Url("/checkout/result"), {{"result", result}, {"lang", "en"}}, 30);
        ASSERT_TRUE(game.Until([&] { return answer.IsDone(); }));
        EXPECT_EQ(answer.Result().HasError(), result != "1" && result != "2" && result != "7") << result;
    }
}

/// The backend refuses to sell it: no page opens, and the player hears of it.
TEST_F(WebPaymentsTest, OpenNoPageForAPackThatIsGone) {
    Model::Store::CurrencyPack pack;
    pack.IdCurrencyPack = 99;
    pack.IdCurrencyPackFilter = 1;
    pack.Currency = "EUR";
    pack.PaymentUID = "web.gone";
    game.Shop().TryPurchase(game.Shop().GetOrAddProductData(pack), Services::InApps::PaymentZone::COINS_STORE,
                            "BOACOMPRA");
    EXPECT_TRUE(game.Until([this] { return game.Tap("Confirm"); }));
    EXPECT_TRUE(web->pages.empty());
}

/// Where the player's country knows the web checkout there is a choice, and no answer is one too.
TEST_F(WebPaymentsTest, AreOfferedInTheShop) {
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
    const auto isAsked = [this] { return game.app->Scenes().Find("PopupPaymentMethod") != nullptr; };
    const auto buy = [&] { return game.Until([this] { return game.Tap("Buy"); }) && game.Until(isAsked); };
    ASSERT_TRUE(buy());
    IPopups::Current().Close("PopupPaymentMethod");
    EXPECT_FALSE(game.Until([this] { return !game.player->question.empty() || !web->pages.empty(); }, 2));
    ASSERT_TRUE(buy());
    ASSERT_TRUE(game.Until([this] { return game.Tap("Button1"); }));
    ASSERT_TRUE(game.IsAsked());
    game.player->Answer(1);
    ASSERT_TRUE(buy());
    ASSERT_TRUE(game.Until([this] { return game.Tap("Button2"); }));
    EXPECT_TRUE(game.Until([this] { return !web->pages.empty(); }));
    EXPECT_EQ(game.player->question, "");
}

/// Nobody taps twice for the page of the phone bill.
TEST_F(WebPaymentsTest, CoverTheShopWhileTheBackendSignsThem) {
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
    ASSERT_TRUE(game.Until([this] { return game.app->Scenes().FindObject("PhoneBill") != nullptr; }));
    game.backend.Faults().Set("*/fortumo/*", {.delay = std::chrono::seconds(1)});
    ASSERT_TRUE(game.Tap("PhoneBill"));
    EXPECT_TRUE(Node::IsLoadingShown());
    ASSERT_TRUE(game.Until([this] { return !web->pages.empty(); }));
    EXPECT_FALSE(Node::IsLoadingShown());
}

TEST_F(WebPaymentsTest, DontOpenOverAMatchThatHasBegunMeanwhile) {
    IStore::Current().OpenWithCurrency(CurrencyType::Coins);
    game.backend.Faults().Set("*/fortumo/*", {.delay = std::chrono::seconds(14)});
    ASSERT_TRUE(game.Until([this] { return game.Tap("PhoneBill"); }));
    game.Run(10.5);
    game.SitDown();
    ASSERT_TRUE(game.Until([this] { return game.IsIn("GameScene"); }));
    game.Run(6);
    EXPECT_TRUE(web->pages.empty());
}

/// The page of the phone bill sells what is chosen there, each choice once, and says itself how that ended.
TEST_F(WebPaymentsTest, PutOnThePhoneBillWhatIsChosen) {
    OpenPhoneBill();
    const std::string address = web->Newest().requests.back().address;
    const std::int64_t before = game.Account().coins;
    const engine::Table chooser{{"order", FieldOf(address, "cuid=")}, {"proof", FieldOf(address, "sig=")}};
    engine::Table unchosen = chooser;
    unchosen.Set("answer", "pay");
    EXPECT_EQ(Send("/checkout/pay", unchosen), "") << "nobody has chosen a pack";
    for (int i = 0; i < 2; ++i) {
        engine::Table choice = chooser;
        choice.Set("pack", "1");
        const std::string order = Send("/phonebill/order", choice);
        EXPECT_THAT(order, HasSubstr("your phone number would be asked for"));
        EXPECT_THAT(Pay(order), HasSubstr("<h2>2,000 coins</h2>"));
    }
    EXPECT_EQ(game.Account().coins, before + 2 * ShopGame::SmallCoinsAmount);
}

/// The maker's own store begins with what it alone has, and leaves out what the player has already.
TEST_F(WebPaymentsTest, SellNoColourTwice) {
    const std::string token = ConnectionHelpers::GetAuthTokenString();
    const auto firstPack = [&] {
        const auto answer = HTTPClient::GetAsync(game.backend.Url("/sandbox/webstore/packs"), {{"lang", "en"}}, 30,
                                                 {{"Authorization", "Bearer " + token}});
        EXPECT_TRUE(game.Until([&] { return answer.IsDone(); }));
        return ServerObject::FromJson(answer.Result().Data()).GetCollection("packs").GetObject(0);
    };
    const auto order = [&](const std::string& pack) {
        return Send("/webstore/order", {{"token", token}, {"language", "en"}, {"pack", pack}});
    };
    const std::string cherry = std::to_string(firstPack().GetLong("id", 0));
    EXPECT_EQ(firstPack().GetString("title"), "Cherry words in the chat");
    EXPECT_THAT(Pay(order(cherry)), HasSubstr("result = '1'"));
    EXPECT_EQ(firstPack().GetString("title"), "Mint words in the chat");
    EXPECT_THAT(order(cherry), HasSubstr("result = 'owned'")) << "from a page that was open before";

    const std::string mint = std::to_string(firstPack().GetLong("id", 0));
    const std::string pages[] = {order(mint), order(mint)};
    for (int i = 0; i < 2; ++i) EXPECT_THAT(Pay(pages[0]), HasSubstr("result = '1'")) << "an impatient player";
    EXPECT_THAT(Pay(pages[1]), HasSubstr("result = 'owned'")) << "it was opened before the other was paid";
}

TEST_F(WebPaymentsTest, LetThePlayerOutOfAStoreThatNeverComes) {
    for (const bool usesBackKey : {true, false}) {
        IPopups::Current().Open({.popup = "PopupStoreWebview", .unique = true});
        ASSERT_TRUE(game.Until([this] { return !web->pages.empty(); }));
        game.Run(0.5);
        const auto* const view = game.app->Scenes().FindFirst<engine::WebView>();
        EXPECT_TRUE(view && view->IsShown()) << "with its spinner";
        if (usesBackKey) game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        EXPECT_TRUE(game.Until([this] { return web->pages.empty(); }, usesBackKey ? 1 : 32));
    }
    IPopups::Current().Open({.popup = "PopupStoreWebview", .data = {{"openInventory", true}}, .unique = true});
    ASSERT_TRUE(game.Until([this] { return !web->pages.empty() && !web->Newest().requests.empty(); }));
    EXPECT_THAT(web->Newest().requests.back().address, HasSubstr("openInventory=true"));
    web->Newest().events.finished(200, "");
    web->Newest().Say("store?type=close");
    EXPECT_TRUE(game.Until([this] { return web->pages.empty(); }));
}

/// The server credits what was paid; the device only remembers that something had begun.
TEST(WebPaymentsOfAnEndedGame, AreOverForTheDevice) {
    ShopGame game;
    const engine::Table begun{{"endpoint", "payment/android"}, {"sku", "web.rudivirod.coins.1"}};
    Prefs::Set("user.config.store", engine::Table{{"activepurchases", engine::ValueList{begun}}});
    const std::int64_t before = game.Account().coins;
    game.Start();
    ASSERT_TRUE(game.ComesToShop());
    EXPECT_FALSE(game.Until([&] { return !game.player->question.empty() || game.Account().coins != before; }, 5));
    game.Buy(ShopGame::SmallCoins);
    ASSERT_TRUE(game.IsAsked());
    game.player->Answer(0);
    EXPECT_TRUE(game.ReadPopup("Have fun!"));
    EXPECT_EQ(game.Account().coins, before + ShopGame::SmallCoinsAmount);
}

}  // namespace
