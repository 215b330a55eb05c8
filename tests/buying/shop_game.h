#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/features/buying/market/market_iap.h"
#include "client/features/buying/purchases/in_apps_service.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/travel/traveler.h"
#include "engine/data/json.h"
#include "engine/render/text_renderer.h"
#include "sandbox/backend/signature.h"
#include "sandbox/buying/store.h"
#include "tests/support/started_game.h"

namespace test_support {

/// The whole game with the sandbox's shop. The app store asks in `player`: 0 pays, 1 doesn't, 2 pays later.
class ShopGame : public StartedGame {
public:
    using Result = KestrowLib::Services::InApps::PurchaseResult;

    static constexpr const char* SmallCoins = "rudivirod.coins.1";
    static constexpr std::int64_t SmallCoinsAmount = 2'000;

    KestrowLib::Services::InApps::IInAppsService& Shop() { return Get<KestrowLib::Services::InApps::IInAppsService>(); }
    bool ComesToShop() {
        // Nobody buys before the screen is uncovered.
        return ComesToLobby() && Until([this] { return Shop().IsReady() && !KestrowLib::Traveler::IsTraveling(); });
    }
    void Buy(const std::string& sku) {
        using namespace KestrowLib::Services::InApps;
        const ProductPtr product = Shop().TryRequestProduct(sku, "PLAYSTORE");
        ASSERT_TRUE(product);
        Shop().Purchase(
            product, PaymentZone::COINS_STORE,
            OnPurchaseCompleteDelegate(*this, [this](Result result, ReceiptPtr) { results.push_back(result); }));
    }
    bool IsAsked() {
        return Until([this] { return !player->question.empty(); });
    }
    /// Reads the popup, and closes it.
    bool ReadPopup(const std::string& text) {
        return Until([&] { return IsShown(text); }) && Until([this] { return Tap("Confirm"); }) &&
               Until([&] { return !IsShown(text); });
    }
    bool IsShown(const std::string& text) {
        for (auto* label : app->Scenes().FindAll<engine::TextRenderer>())
            if (label->Text().find(text) != std::string::npos) return true;
        return false;
    }
    /// Before the start: the player has paid for coins, and the game ended before they came.
    void LeaveUnfinishedPurchase() {
        using engine::Table;
        const auto json = [](const engine::Value& value) { return engine::WriteJson(value).value(); };
        const std::int64_t payer = Account().id;
        const std::string sale = json(Table{{"sku", SmallCoins}, {"payer", payer}, {"transaction", "cut off"}});
        const std::string key = *(*backend.Players().more["buying"].If<Table>())["key"].If<std::string>();
        const std::string proof = json(Table{{"sale", sale}, {"signature", sandbox::SignatureOf(key, sale)}});
        const Table purchase{{"id", SmallCoins},
                             {"transaction", "cut off"},
                             {"receipt", json(Table{{"Payload", proof}})},
                             {"payload", KestrowLib::MarketIAPPayload::Write(payer)}};
        WriteFile(app.folder / "data/app_store.json", json(engine::ValueList{purchase}));
        const Table begun{{"endpoint", "payment/android"}, {"sku", SmallCoins}};
        KestrowLib::Prefs::Set("user.config.store", Table{{"activepurchases", engine::ValueList{begun}}});
    }
    sandbox::Account& Account() { return backend.Players().AccountOf(backend.Players().Find("guest of the test")); }

    std::vector<Result> results;
};

}  // namespace test_support
