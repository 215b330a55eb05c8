#include "client/features/rewards/chests/popup_promo.h"
#include "tests/rewards/rewards_game.h"

namespace {

using namespace KestrowLib;
using engine::Table;

class OlderGiftsGame : public RewardsGame {
public:
    template <class Display>
    bool ComesToLobbyWith() {
        Start();
        if (!ComesToLobby()) return false;
        IOC::ActiveContainer::Inject<IShowGiftService>(std::make_shared<Display>());
        Wait(2);
        return true;
    }
    std::string LabelOf(const Table& benefit) {
        return WidgetPromo::LookOf(BenefitWrapper::CreateOrEmpty(benefit)).label;
    }
};

TEST(OlderGiftsTest, ComeOutOfABoxAndAreThePlayersOnceItCloses) {
    OlderGiftsGame game;
    ASSERT_TRUE(game.ComesToLobbyWith<LegacySpriteShowGiftService>());
    const std::int64_t coins = game.Account().coins;
    const auto& display = game.Get<IShowGiftService>();
    const std::pair<Table, std::pair<const char*, const char*>> gifts[] = {
        {{{"message", R"({"text": "Well played!"})"}}, {"Well played!", "500 coins"}},
        {{{"description", "lobby.item"},
          {"type", "ITEM"},
          {"value", 1003},
          {"sender", Table{{"nickname", "Ana"}}},
          {"reason", "give.friend.buy"},
          {"aggregation", 2}},
         {"Ana has a present for you: 2 × Wizard", "2 × Wizard"}},
        {{{"description", "lobby.credits"}, {"value", 3}}, {"A present from all of us!", "3 credits"}},
    };
    for (const auto& [gift, texts] : gifts) {
        game.backend.Gifts().Give(game.Record(), gift);
        ASSERT_TRUE(game.Until([&] { return display.IsPopUpOpen(); }));
        game.Wait(1);
        EXPECT_EQ(game.TextOf("SubtitleLabel"), texts.first);
        ASSERT_TRUE(game.Tap("ButtonOpen"));
        game.Wait(1);
        EXPECT_EQ(game.TextOf("Card/Label"), texts.second);
        ASSERT_TRUE(game.Tap("ButtonCollect"));
        EXPECT_TRUE(game.Until([&] { return !display.IsPopUpOpen(); }));
    }
    EXPECT_TRUE(game.Until([&] { return game.Account().coins == coins + 500; }));
}

TEST(OlderGiftsTest, AreCalledByTheirNames) {
    OlderGiftsGame game;
    ASSERT_TRUE(game.ComesToLobbyWith<NoFeedbackShowGiftService>());
    const std::pair<Table, const char*> benefits[] = {
        {{{"description", "lobby.points"}, {"value", 20}}, "20 stars"},
        {{{"description", "lobby.lives"}, {"value", 50}}, "Half a life"},
        {{{"description", "lobby.lives"}, {"value", 100}}, "One life"},
        {{{"description", "lobby.lives"}, {"value", 250}}, "2 lives"},
        {{{"description", "lobby.maxLives"}, {"value", 100}}, "Room for one more life"},
    };
    for (const auto& [benefit, label] : benefits) EXPECT_EQ(game.LabelOf(benefit), label);

    const std::int64_t coins = game.Account().coins;
    game.backend.Gifts().Give(game.Record());
    EXPECT_TRUE(game.Until([&] { return game.Account().coins == coins + 500; })) << "at once, without a popup";
}

}  // namespace
