#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/buying/shop/shop_view.h"
#include "tests/support/game_screen.h"
#include "tests/support/services.h"

namespace {

using namespace KestrowLib::Services::InApps;
using engine::GameServerArray;
using engine::GameServerObject;
using TandrelRudivirod::Domain::ILobbyMode;
using testing::ElementsAre;
using Pack = IInAppsService::StorePackRecord;

/// Remembers what is asked of it.
class Shop : public IInAppsService {
public:
    bool IsReady() const override { return isReady; }
    void Init(OnStoreInitializedDelegate onInitialized) override {
        log.push_back("start");
        isReady = startsNow;
        onInitialized(isReady);
    }
    engine::Task<bool> RegisterProducts(std::vector<Pack>, bool) override { return engine::Task<bool>::Done(true); }
    engine::Task<bool> RegisterProducts(std::vector<CampaignPack>, bool) override {
        return engine::Task<bool>::Done(true);
    }
    ProductDataPtr GetOrAddProductData(const Pack& pack) override {
        auto data = std::make_shared<ProductData>();
        data->Sku = pack.PaymentUID;
        data->Price = pack.FormatPrice;
        data->AvailableToPurchase = pack.FormatPrice != "?";
        return data;
    }
    ProductDataPtr GetOrAddProductData(const CampaignPack&) override { return nullptr; }
    bool RemoveProductData(const std::string&) override { return false; }
    std::vector<ProductDataPtr> Catalogue() const override { return {}; }
    ProductPtr TryRequestProduct(const std::string&, const std::string&) override { return nullptr; }
    ProductPtr TryRequestProduct(ProductDataPtr, const std::string&) override { return nullptr; }
    void Purchase(ProductPtr, PaymentZone, OnPurchaseCompleteDelegate, bool) override {}
    bool TryPurchase(ProductDataPtr data, PaymentZone zone, const std::string& paymentMethod,
                     OnPurchaseCompleteDelegate, bool) override {
        log.push_back("buy " + data->Sku + " " + std::to_string(int(zone)) + " " + paymentMethod);
        return true;
    }
    void ShowPurchaseError(PurchaseResult) override { log.push_back("error"); }

    bool isReady = true, startsNow = false;
    std::vector<std::string> log;
};

struct Lobby : ILobbyMode {
    void RequestCurrencyPacks(std::int32_t currency, const std::string&, const std::string&,
                              const std::string&) override {
        requests.push_back(currency);
    }
    std::vector<std::int32_t> requests;
};

struct Campaigns : KestrowLib::ICampaigns {
    Campaigns() { SetCurrent(this); }
    void KnockDecisionPoint(const std::string& name, const engine::Table&, engine::Delegate<void(bool)>) override {
        knocks.push_back(name);
    }
    std::vector<std::string> knocks;
};

GameServerObject PackOf(int id, int amount, double multiplier, const char* price, int currency = 0) {
    return {{"idCurrencyPack", std::int16_t(id)}, {"amount", amount},     {"currencyType", std::uint8_t(currency)},
            {"multiplierf", float(multiplier)},   {"formatPrice", price}, {"paymentPlatform", "WEB"}};
}

class ShopViewTest : public testing::Test {
protected:
    ShopViewTest() {
        using KestrowLib::IOC::ActiveContainer;
        test_support::StartServices({&Subsystems::Core, &Subsystems::Settings, &Subsystems::Net, &Subsystems::Fx,
                                     &Subsystems::Content, &Subsystems::Views});
        ActiveContainer::Inject<IInAppsService>(shop);
        ActiveContainer::Inject<ILobbyMode>(lobby);
        auto& canvas = engine::SceneObject::Create("Front");
        canvas.Add<engine::Canvas>();
        tab = &screen.Add("templates/lobby/shop_tab", {}, &canvas);
        screen.Step(2);
    }
    void Send(const GameServerArray& packs, const char* method = "") {
        lobby->CurrencyPacksReceived.Invoke({{"cp", packs}, {"pm", method}});
        screen.Step(2);
    }
    /// What the entries of a shop say, from the upper left on.
    std::vector<std::string> Entries(const char* currency) {
        std::vector<std::string> entries;
        for (auto* entry :
             tab->FindDescendant(currency)->GetAllInTree<TandrelRudivirod::Presentation::Shop::BaseShopItemView>()) {
            std::string texts;
            for (auto* text : entry->Object().GetAllInTree<engine::TextRenderer>())
                if (!text->Text().empty()) texts += (texts.empty() ? "" : " ") + text->Text();
            entries.push_back(texts);
        }
        return entries;
    }

    test_support::GameScreen screen;
    test_support::PackagedTexts texts{"en_GB"};
    std::shared_ptr<Shop> shop = std::make_shared<Shop>();
    std::shared_ptr<Lobby> lobby = std::make_shared<Lobby>();
    Campaigns campaigns;
    engine::SceneObject* tab = nullptr;
};

TEST_F(ShopViewTest, ShowsThePagesThatTheServerSends) {
    EXPECT_THAT(lobby->requests, testing::UnorderedElementsAre(0, 1));
    Send(GameServerArray::Of(PackOf(1, 600, 1.5, "1 EUR"), PackOf(2, 900, 3, "2 EUR"), PackOf(3, 600, 1.2f, "3 EUR"),
                             PackOf(4, 12'000, 1, "?"), PackOf(6, 500, 3, "4 EUR")));
    EXPECT_THAT(Entries("Coins"), ElementsAre("600 400 +50% 1 EUR", "900 300 3X1 2 EUR", "600 500 +20% 3 EUR", "12k ?",
                                              "500 166 3X1 4 EUR"));
    EXPECT_THAT(Entries("Credits"), ElementsAre());

    Send(GameServerArray::Of(PackOf(5, 20, 1, "9 EUR", 1)));
    Send(GameServerArray::Of(PackOf(1, 600, 1, "0.50 EUR"), PackOf(2, 300, 1, "2 EUR")));
    EXPECT_THAT(Entries("Coins"), ElementsAre("600 0.50 EUR", "300 2 EUR")) << "the promotion is over";
    EXPECT_THAT(Entries("Credits"), ElementsAre("20 9 EUR"));
    Send(GameServerArray());
    EXPECT_EQ(Entries("Coins").size(), 2u);
}

TEST_F(ShopViewTest, LeavesOutOnlyThePackThatMakesNoSense) {
    GameServerObject absurd = PackOf(2, 0, 1, "2 EUR");
    absurd.Put("amount", std::int64_t(1) << 40);
    Send(GameServerArray::Of(PackOf(1, 600, 1, "1 EUR"), absurd, PackOf(3, 900, 1, "3 EUR")));
    EXPECT_THAT(Entries("Coins"), ElementsAre("600 1 EUR", "900 3 EUR"));
}

TEST_F(ShopViewTest, BeginsWithTheCurrencyThatIsWanted) {
    TandrelRudivirod::Presentation::Shop::BaseShopRequests::BeginWith(KestrowLib::CurrencyType::Credits);
    const auto* list = tab->FindDescendant("List")->Get<engine::ScrollArea>();
    const auto packs = [](int currency) {
        GameServerArray packs;
        for (int i = 0; i < 12; ++i) packs.Add(PackOf(i, 10, 1, "1 EUR", currency));
        return packs;
    };
    Send(packs(1));
    EXPECT_EQ(list->Position().y, 0);
    Send(packs(0));
    const auto& area = dynamic_cast<const engine::RectTransform&>(list->Transform());
    const float top = area.TransformPoint({0, area.LocalRect().Max().y}).y;
    const float title = tab->FindDescendant("CreditsTitle")->Transform().Position().y;
    EXPECT_GT(title, top - 80);
    EXPECT_LT(title, top - 30) << "all of it is seen";
}

TEST_F(ShopViewTest, SellsThePackThatIsTapped) {
    Send(GameServerArray::Of(PackOf(1, 600, 1, "1 EUR"), PackOf(2, 900, 1, "?")), "STORE");
    Send(GameServerArray::Of(PackOf(5, 20, 1, "9 EUR", 1)));
    for (const char* currency : {"Coins", "Credits"})
        for (auto* button : tab->FindDescendant(currency)->GetAllInTree<Kestrow::SDK::UI::Button>())
            if (button->IsInteractable()) button->Click();
    screen.Step(2);
    EXPECT_THAT(shop->log, ElementsAre("buy WEB.pack1.filter-1 0 STORE", "buy WEB.pack5.filter-1 1 WEB"));
}

TEST_F(ShopViewTest, AsksAgainEachTimeItIsShown) {
    lobby->requests.clear();
    EXPECT_TRUE(campaigns.knocks.empty());
    shop->isReady = false;
    tab->SetActive(false);
    tab->SetActive(true);
    EXPECT_THAT(lobby->requests, testing::UnorderedElementsAre(0, 1));
    EXPECT_THAT(campaigns.knocks, testing::UnorderedElementsAre("OPEN_COINS_STORE", "OPEN_CREDITS_STORE"));
    EXPECT_THAT(shop->log, ElementsAre("start", "error", "start", "error"));

    shop->log.clear();
    shop->startsNow = true;
    tab->SetActive(false);
    tab->SetActive(true);
    EXPECT_THAT(shop->log, ElementsAre("start")) << "what kept it from starting is over";
}

}  // namespace
