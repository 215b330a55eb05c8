#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/features/buying/purchases/in_apps_service.h"
#include "engine/render/text_renderer.h"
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
        return ComesToLobby() && Until([this] { return Shop().IsReady(); });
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
    sandbox::Account& Account() { return backend.Players().AccountOf(backend.Players().Find("guest of the test")); }

    std::vector<Result> results;
};

}  // namespace test_support
