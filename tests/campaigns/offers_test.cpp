#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/features/buying/shop/popup_store.h"
#include "client/features/campaigns/offers/lobby_offer_buttons.h"
#include "client/features/campaigns/offers/widget_special_offer.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/scene/scene_reader.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

struct ListeningCampaigns : ICampaigns {
    bool GameFeaturesV2Campaigns() const override { return areOfBackend; }
    void KnockDecisionPoint(const std::string& name, const engine::Table&, engine::Delegate<void(bool)>) override {
        knocks.push_back(name);
    }
    std::vector<std::string> knocks;
    bool areOfBackend = true;
};

/// An older lobby, whose offers come by hand.
class LobbyOffers : public testing::Test, public test_support::StartedGame {
protected:
    LobbyOffers() {
        ChooseOlderLobby();
        Start();
        EXPECT_TRUE(Until([this] { return IsIn("OlderLobbyScene") && CurrentScene::Get(); }));
        Wait(2);
    }
    void Wait(double seconds) { StartedGame::Run(seconds); }
    LobbyScene& Lobby() { return dynamic_cast<LobbyScene&>(*CurrentScene::Get()); }
    std::int64_t Coins() { return IGameClient::Current().PlayerVariables()->Coins; }
    void Offer(engine::Table offer) {
        offer.Set("enabled", true);
        Lobby().ConfigureSpecialOffer({{"specialOffer", offer}});
    }
    engine::SceneObject& Find(const std::string& name) { return *app->Scenes().FindObject(name); }
    static void Tap(Button& button) { button.OnTouched(button); }
    template <class T>
    T& Make(const std::string& parts) {
        test_support::WriteFile(app.folder / "assets/made.json",
                                R"({"objects": [{"name": "Made", "components": [{"class": ")" +
                                    std::string(engine::TypeOf<T>().Name()) + R"("}], "children": [)" + parts + "]}]}");
        const auto original = engine::LoadTemplate("made");
        return *IOC::ActiveContainer::Instantiate(original.get(), &CurrentScene::Get()->Host().Object())
                    .template Get<T>();
    }
};

TEST_F(LobbyOffers, SellOnePackForOneTapHoweverOftenTheyAreSetUp) {
    auto& sticker = *app->Scenes().FindFirst<WidgetSpecialOffer>();
    engine::SceneObject &logo = Find("SpriteLogo"), &play = Find("ButtonPlayNow");
    EXPECT_EQ(sticker.Transform().LocalScale().x, 0);
    Offer({{"buttonToOverlap", "ButtonPlayNow"}, {"packToRequest", "there is none"}});
    Wait(2);
    EXPECT_EQ(sticker.Transform().LocalScale().x, 0);
    EXPECT_TRUE(play.IsActive()) << "nothing has taken its place";

    for (const int scale : {100, 150})
        Offer({{"buttonToOverlap", "SpriteLogo"}, {"packToRequest", "rudivirod.coins.4"}, {"scale", scale}});
    ASSERT_TRUE(Until([&] { return sticker.Transform().LocalScale().x == 1.5f; }));
    EXPECT_FALSE(logo.IsActive());
    EXPECT_EQ(Find("WidgetRewardLabel").Get<engine::TextRenderer>()->Text(), "30,000");

    const std::int64_t before = Coins();
    Button& button = *Find("ButtonOffer").Get<Button>();
    Tap(button);
    Tap(button);
    ASSERT_TRUE(Until([this] { return !player->question.empty(); }));
    player->Answer(0);
    ASSERT_TRUE(Until([&] { return Coins() == before + 30'000; }));
    EXPECT_FALSE(Until([this] { return !player->question.empty(); }, 5)) << "paid for once";

    Lobby().ConfigureSpecialOffer({{"specialOffer", engine::Table{{"enabled", false}}}});
    Wait(0.1);
    EXPECT_FALSE(app->Scenes().FindFirst<WidgetSpecialOffer>());
    EXPECT_TRUE(logo.IsActive()) << "what it had replaced";
}

/// The backend says what the special one sells. The other needs nobody to tell it what it does.
TEST_F(LobbyOffers, StandInTheColumnOfButtons) {
    ASSERT_TRUE(Until([this] { return Find("ButtonSpecialOffer").Transform().LocalScale().x == 1; }));
    Tap(*Find("ButtonSpecialOffer").Get<Button>());
    ASSERT_TRUE(Until([this] { return !player->question.empty(); }));
    player->Answer(1);
    Wait(1);
    ListeningCampaigns campaigns;
    ICampaigns::SetCurrent(&campaigns);
    Tap(*Find("ButtonMoreOffers").Get<Button>());
    EXPECT_THAT(campaigns.knocks, testing::ElementsAre("OPEN_OFFERS_LOBBY"));
    ICampaigns::SetCurrent(nullptr);
}

TEST_F(LobbyOffers, HaveButtonsThatAskTheCampaignsOrSellAtOnce) {
    ListeningCampaigns campaigns;
    ICampaigns::SetCurrent(&campaigns);
    Settings::ButtonComponent component;
    component.Visible = true;
    component.GameUIComponentActionType = Settings::ButtonComponent::ActionType::COMMAND;
    engine::Table looks{{"packtorequest", "rudivirod.credits.2"},
                        {"scale", 2},
                        {"onlyprice", true},
                        {"price", engine::Table{{"color", "#FF0000"}, {"posx", 7}}}};
    component.JsonHash = {{"specialOffer", looks}};
    auto& button = Make<LobbySpecialOfferButton>(
        R"({"name": "Coins", "components": [{"class": "TextRenderer"}]},
           {"name": "Price", "components": [{"class": "TextRenderer"}]})");
    button.Init(component);
    Tap(button);
    EXPECT_THAT(campaigns.knocks, testing::IsEmpty()) << "there is nothing to sell yet";
    ASSERT_TRUE(Until([&] { return button.Transform().LocalScale().x == 2; }));
    EXPECT_FALSE(button.GetChildSceneObject("Coins")->IsActive());
    const auto& price = *button.GetChildLabel("Price");
    EXPECT_EQ(price.Text(), "2.49 EUR");
    EXPECT_EQ(price.Color(), engine::Color::Hex(0xFF0000));
    EXPECT_EQ(price.Object().Transform().LocalPosition().x, 7);
    Tap(button);
    EXPECT_THAT(campaigns.knocks, testing::ElementsAre("LOBBY_BUTTON_0"));

    looks.Set("decisionpoint", "");
    component.JsonHash = {{"specialOffer", looks}};
    button.Init(component);
    ASSERT_TRUE(Until([&] { return button.Transform().LocalScale().x == 2; }));
    Tap(button);
    EXPECT_TRUE(Until([this] { return !player->question.empty(); }));
    player->Answer(0);

    auto& daily = Make<LobbyDailyOfferButton>("");
    daily.Init(component);
    Tap(daily);
    Tap(*Find("ButtonExtraEvent").Get<Button>());
    campaigns.areOfBackend = false;
    Tap(daily);
    EXPECT_TRUE(Until([] { return Node::IsPopupOpen<PopupStore>(); })) << "what is on offer then";
    EXPECT_THAT(campaigns.knocks, testing::ElementsAre("LOBBY_BUTTON_0", "OPEN_OFFERS_LOBBY", "EXTRA_ACTION"));
    ICampaigns::SetCurrent(nullptr);
}

}  // namespace
}  // namespace KestrowLib
