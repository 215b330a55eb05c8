#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_locales.h"
#include "client/features/buying/shop/popup_purchase_feedback.h"
#include "tests/support/game_screen.h"
#include "tests/support/texts.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using testing::ElementsAre;

GameServerObject Number(const char* what, int amount) { return {{"t", 2}, {"de", what}, {"int", amount}}; }

/// A promotion multiplies money in packs of money, and nothing else.
TEST(PurchaseFeedback, TellsHowMuchThereIsOfEachThing) {
    test_support::GameScreen screen(360, 640);
    const test_support::PackagedTexts texts("en_GB");
    const GameServerObject hat{
        {"t", 4}, {"de", "lobby.item"}, {"tr", "Two straw hats"}, {"item", GameServerObject{{"description", "A hat"}}}};
    const struct {
        int currency;
        float multiplier;
        GameServerObject benefit;
        std::vector<std::string> texts;
    } cases[] = {{0, 2, Number("lobby.coins", 300), {"600 coins"}},
                 {0, 0, Number("lobby.coins", 300), {"300 coins"}},
                 {-1, 2, Number("lobby.coins", 300), {"300 coins"}},
                 {1, 1.5f, Number("lobby.credits", 1000), {"1,500 credits"}},
                 {-1, 1, Number("lobby.lives", 1000), {"All your lives"}},
                 {-1, 1, Number("lobby.lives", 999), {"999 lives"}},
                 {1, 2, hat, {"Two straw hats"}},
                 {0, 1, {{"t", 3}, {"de", "lobby.coins"}, {"str", "a text"}}, {}}};
    for (const auto& [currency, multiplier, benefit, expected] : cases) {
        GameServerObject pack{{"be", GameServerArray::Of(benefit)}, {"multiplierf", multiplier}};
        if (currency >= 0) pack.Put("currencyType", std::uint8_t(currency));
        std::vector<std::string> shown;
        for (const auto& each : PopupPurchaseFeedback::BenefitsOf(Model::Store::CurrencyPack::CreateOrEmpty(pack)))
            shown.push_back(each.text);
        EXPECT_EQ(shown, expected);
    }
}

}  // namespace
}  // namespace KestrowLib
