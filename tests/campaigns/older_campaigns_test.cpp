#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/features/campaigns/older/campaign_generic_widget.h"
#include "client/screens/legacy_ui/texts/number_selector_widget.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/users/user_variables.h"
#include "client/shell/travel/traveler.h"
#include "engine/render/text_renderer.h"
#include "sandbox/game_server/account_records.h"
#include "tests/support/read_toasts.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using testing::ElementsAre;

/// An older lobby whose game server lists what the test says.
class OlderCampaignsGame : public testing::Test, public test_support::StartedGame {
protected:
    OlderCampaignsGame() {
        ChooseOlderLobby();
        ChangeServerProperties(R"("use_v2": )", "false", 4);
        using Answer = std::optional<GameServerObject>;
        server.Add("campaign.list", [this](auto&, const auto&) -> Answer {
            return GameServerObject{{"c", campaigns}};
        });
        server.Add("campaign.showed", [this](auto&, const GameServerObject& params) -> Answer {
            const bool isAccepted = *params.Find<bool>("a");
            told.push_back((isAccepted ? "accepted " : "shown ") + std::to_string(*params.Find<std::int32_t>("ad")));
            return std::nullopt;
        });
        server.Add("lobby.action", [this](auto&, const GameServerObject& params) -> Answer {
            told.push_back(*params.Find<std::string>("d") + " " + std::to_string(*params.Find<std::int32_t>("u")));
            return std::nullopt;
        });
    }

    void Wait(double seconds) { StartedGame::Run(seconds); }
    /// That has opened.
    PopupCampaign* Shown() {
        auto* const popup = Node::FindPopup<PopupCampaign>();
        return popup && !popup->IsOpening() ? popup : nullptr;
    }
    bool Comes(int id) {
        return Until([&] { return Shown() && Shown()->Id() == id; }, 20);
    }
    void Tap(const std::string& name) {
        Button* const button = Shown() ? Shown()->GetChildButton(name) : nullptr;
        ASSERT_TRUE(button) << name;
        button->OnTouched(*button);
        Wait(1);
    }
    /// Of the lottery.
    static bool IsNumber(const std::string& told) { return told.starts_with("campaign.christmasLottery "); }
    static GameServerObject Message(int id, const std::string& extraInfo = "", std::uint8_t destination = 255) {
        const GameServerObject action{{"id", std::int32_t(id)}, {"gr", true},
                                      {"tit", "NULL"},          {"m", "Look at this"},
                                      {"g", "campaigns/pawn"},  {"d", destination}};
        return {{"a", action}, {"onlyShow", true}, {"extraInfo", extraInfo}};
    }

    GameServerArray campaigns;
    std::vector<std::string> told;  ///< to the game server
};

TEST_F(OlderCampaignsGame, ComeOneAfterTheOtherAndOnlyWhenTheyCanBeShown) {
    GameServerObject withoutPicture = Message(2);
    withoutPicture.Put("a", GameServerObject{{"id", std::int32_t(2)}, {"gr", true}});
    const GameServerObject present{{"storeGraphic", "campaigns/present"}};
    const auto pack = [&](const char* sku) {
        return GameServerObject{
            {"paymentUid", sku},
            {"paymentPlatform", "PLAYSTORE"},
            {"title", "A pack"},
            {"imagePack", "campaigns/pawn"},
            {"formatPrice", "1 EUR"},
            {"be", GameServerArray::Of(GameServerObject{{"de", "lobby.coins"}, {"int", std::int32_t(6000)}},
                                       GameServerObject{{"de", "lobby.item"}, {"item", present}})}};
    };
    const GameServerObject packs{{"a", GameServerObject{{"id", std::int32_t(4)}, {"gr", false}}},
                                 {"pk", GameServerArray::Of(pack(""), pack("rudivirod.coins.2"), pack("third"))}};
    const GameServerObject unsold{{"a", GameServerObject{{"id", std::int32_t(7)}, {"gr", false}}},
                                  {"pk", GameServerArray::Of(pack("no store has this"))}};
    const GameServerObject noPack{{"a", GameServerObject{{"id", std::int32_t(5)}, {"gr", false}}}};
    campaigns = GameServerArray::Of(Message(1), withoutPicture, Message(3, "nobody knows this"), packs, noPack, unsold,
                                    Message(6, "webview"));
    Start();
    ASSERT_TRUE(Comes(1));
    EXPECT_FALSE(Shown()->GetChildSceneObject("LabelTitle")->IsActive());
    Tap("ButtonClose");
    ASSERT_TRUE(Comes(4));
    EXPECT_FALSE(Shown()->GetChildSceneObject("WidgetCampaignPack1")->IsActive());
    EXPECT_EQ(Shown()->GetChildLabel("LabelCoinsValue", *Shown()->GetChildSceneObject("WidgetCampaignPack2"))->Text(),
              "6,000");
    EXPECT_TRUE(
        Shown()->GetChildSprite("SpriteStarterImage", *Shown()->GetChildSceneObject("WidgetCampaignPack2"))->Sprite());
    const auto isSeen = [this](const char* name) {
        return Shown()->GetChildSceneObject(name, *Shown()->GetChildSceneObject("WidgetCampaignPack2"))->IsActive();
    };
    EXPECT_TRUE(isSeen("Coins") && isSeen("SpriteItem1"));
    EXPECT_FALSE(isSeen("Credits") || isSeen("SpriteItem2"));
    Button& buy = *Shown()->GetChildButton("ButtonBuyPack", *Shown()->GetChildSceneObject("WidgetCampaignPack2"));
    buy.OnTouched(buy);
    ASSERT_TRUE(Until([this] { return !player->question.empty(); }));
    player->Answer(1);
    ASSERT_TRUE(Comes(6));
    Tap("ButtonAccept");
    EXPECT_TRUE(Until([this] { return !Node::IsPopupOpen<PopupCampaign>(); }));
    EXPECT_THAT(told, ElementsAre("shown 1", "accepted 4", "shown 6", "accepted 6"));
}

TEST_F(OlderCampaignsGame, DontHoldUpTheOthersWhileTheServerIsSilent) {
    server.Add("lobby.haveRewardAction", [](auto&, const auto&) -> std::optional<GameServerObject> { return {}; });
    campaigns = GameServerArray::Of(Message(1, "inviteAllFriendsDirectPrizeMobile"), Message(2));
    Start();
    EXPECT_TRUE(Until([this] { return Shown() && Shown()->Id() == 2; }, 60));
}

/// The lobby waits for the list, but not for a server that is silent.
TEST_F(OlderCampaignsGame, AreAwaitedForAWhileBeforeTheLobbyOpens) {
    double asked = 0;
    server.Network().faults.delay = [&](const auto&, const std::string& command) {
        if (command == "campaign.list") asked = app->Clock().PreciseTime();
        return std::optional(std::chrono::milliseconds(command == "campaign.list" ? 60'000 : 0));
    };
    Start();
    ASSERT_TRUE(Until([this] { return IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }, 20));
    const double arrived = app->Clock().PreciseTime();
    EXPECT_GT(arrived - asked, 4);
    EXPECT_LT(arrived - asked, 8);
}

TEST_F(OlderCampaignsGame, SellNumbersOfTheLottery) {
    campaigns = GameServerArray::Of(Message(7, "campaign.christmasLottery"));
    Start();
    ASSERT_TRUE(Comes(7));
    const auto* const selector = app->Scenes().FindFirst<UI::Widgets::NumberSelectorWidget>();
    const std::string next = std::to_string(selector->Value() + 1);
    auto& account = *server.People().Find(IGameClient::Current().GetPlayerKestrowId());
    account.coins = 25'000;
    const_cast<UserVariables*>(IGameClient::Current().PlayerVariables())->Coins = 25'000;
    Tap("ButtonAccept");
    EXPECT_TRUE(Until([this] { return !Node::IsPopupOpen<PopupCampaign>(); }));
    EXPECT_EQ(account.coins, 5'000);
    EXPECT_THAT(told, ElementsAre("shown 7", "campaign.christmasLottery " + next, "accepted 7"));
}

TEST_F(OlderCampaignsGame, SellOneNumberThoughNobodyHearsThatItWasPaid) {
    server.Network().faults.delay = [](const auto&, const std::string& answer) {
        return answer == "lobby.deleteCurrency" ? std::nullopt : std::optional(std::chrono::milliseconds(0));
    };
    campaigns = GameServerArray::Of(Message(7, "campaign.christmasLottery"));
    auto& account = backend.Players().AccountOf(backend.Players().Find("guest of the test"));
    account.coins = 45'000;
    Start();
    ASSERT_TRUE(Comes(7));
    Tap("ButtonAccept");
    EXPECT_TRUE(Until([this] { return !Node::IsPopupOpen<PopupCampaign>(); }));
    Wait(1);
    EXPECT_EQ(account.coins, 25'000);
    EXPECT_THAT(told, testing::Contains(testing::StartsWith("campaign.christmasLottery ")));
}

/// Nobody waits for that answer any more, and the balance is just being asked for.
TEST_F(OlderCampaignsGame, SellOneNumberWhenTheAnswerComesAMomentTooLate) {
    server.Network().faults.delay = [](const auto&, const std::string& answer) {
        const int delay = answer == "lobby.deleteCurrency" ? 5'200 : answer == "lobby.userVariables" ? 600 : 0;
        return std::optional(std::chrono::milliseconds(delay));
    };
    campaigns = GameServerArray::Of(Message(7, "campaign.christmasLottery"));
    auto& account = backend.Players().AccountOf(backend.Players().Find("guest of the test"));
    account.coins = 20'000;
    Start();
    ASSERT_TRUE(Comes(7));
    const test_support::ReadToasts toasts;
    Tap("ButtonAccept");
    Wait(10);
    EXPECT_EQ(account.coins, 0);
    EXPECT_EQ(std::ranges::count_if(told, [](const auto& each) { return each.starts_with("campaign.christmas"); }), 1);
    EXPECT_EQ(toasts.said, "");
}

/// However long the answer takes, and whatever becomes of the popup and of the game meanwhile.
TEST_F(OlderCampaignsGame, GiveTheNumberToWhoHasPaidForIt) {
    using std::chrono::milliseconds;
    enum Way { Popup, Answer, Run };
    campaigns = GameServerArray::Of(Message(7, "campaign.christmasLottery"));
    auto& account = backend.Players().AccountOf(backend.Players().Find("guest of the test"));
    Start();
    for (const Way end : {Popup, Answer, Run}) {
        SCOPED_TRACE(end);
        server.Network().faults.delay = {};
        account.coins = 45'000;
        ASSERT_TRUE(Comes(7));
        ASSERT_TRUE(Until([&] { return IGameClient::Current().PlayerVariables()->Coins == 45'000; }, 60));
        told.clear();
        bool isHeld = true;
        server.Network().faults.delay = [&](const auto&, const std::string& answer) {
            const bool isLost = end == Run && (answer == "lobby.userVariables" || answer == "lobby.deleteCurrency");
            if (isHeld && isLost) return std::optional<milliseconds>();
            return std::optional(milliseconds(answer != "lobby.deleteCurrency" ? 0 : end == Answer ? 8'000 : 2'000));
        };
        Tap("ButtonAccept");
        if (end == Popup) Node::FindPopup<PopupCampaign>()->Close();
        if (end == Run) {
            Kill();
            isHeld = false;
            Start();
        }
        EXPECT_TRUE(Until([this] { return std::ranges::count_if(told, IsNumber) == 1; }, 60));
        Wait(20);
        EXPECT_EQ(std::ranges::count_if(told, IsNumber), 1);
        EXPECT_EQ(account.coins, 25'000);
        if (end == Run) break;
        Kill();
        Start();
    }
}

/// What else is won or spent before anybody asks whether the number was paid.
TEST_F(OlderCampaignsGame, TellNumbersThatWerePaidWhateverElseBecomesOfTheMoney) {
    const struct {
        const char* name;
        std::int64_t coins, present;
        bool isPaid, knowsKeys;
    } cases[] = {{"a large present comes", 45'000, 15'000, true, true},
                 {"all was spent elsewhere", 5'000, 0, false, true},
                 {"a small present comes, and the server knows no keys", 45'000, 3'000, true, false}};
    campaigns = GameServerArray::Of(Message(7, "campaign.christmasLottery"));
    auto& account = backend.Players().AccountOf(backend.Players().Find("guest of the test"));
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        server.Network().faults.delay = {};
        account.coins = 45'000;
        Start();
        ASSERT_TRUE(Comes(7));
        ASSERT_TRUE(Until([&] { return IGameClient::Current().PlayerVariables()->Coins == 45'000; }, 60));
        told.clear();
        account.coins = each.coins;
        server.Network().faults.delay = [&](const auto&, const std::string& answer) {
            const bool isPayment = answer == "lobby.deleteCurrency";
            if (isPayment) account.coins += each.present;
            return isPayment ? std::nullopt : std::optional(std::chrono::milliseconds(0));
        };
        if (!each.knowsKeys)
            server.Add("lobby.userVariables", [](const sandbox::Account& player, const auto&) {
                constexpr std::int64_t Newest = std::int64_t(1) << 60;
                return std::optional(sandbox::Profile(player, {}, -1, "-1", Newest));
            });
        Tap("ButtonAccept");
        Wait(20);
        EXPECT_EQ(std::ranges::count_if(told, IsNumber), each.isPaid);
        Kill();
    }
}

/// Whoever has bought nothing may try again, and gets the number also when its payment arrives late.
TEST_F(OlderCampaignsGame, SellNumbersOfTheLotteryOverABadLine) {
    const auto isWaiting = [] { return ILoadingPopup::Current().IsLoadingShown(); };
    const auto accept = [&] {
        Tap("ButtonAccept");
        EXPECT_TRUE(isWaiting());
        EXPECT_TRUE(Until([&] { return !isWaiting(); }));
        Wait(1);
    };
    int payments = 0;
    server.Add("lobby.deleteCurrency", [&](auto&, const auto&) -> std::optional<GameServerObject> {
        ++payments;
        return std::nullopt;
    });
    campaigns = GameServerArray::Of(Message(7, "campaign.christmasLottery"));
    auto& account = backend.Players().AccountOf(backend.Players().Find("guest of the test"));
    account.coins = 45'000;
    Start();
    ASSERT_TRUE(Comes(7));
    accept();
    accept();
    EXPECT_EQ(payments, 2);
    EXPECT_THAT(told, ElementsAre("shown 7"));
    const auto* const selector = app->Scenes().FindFirst<UI::Widgets::NumberSelectorWidget>();
    const std::string next = std::to_string(selector->Value() + 1);
    const std::string reason = CampaignGenericWidget::CHRISTMAS_REWARD_ACTION;
    server.Tell(account, "lobby.deleteCurrency",
                {{"valid", true}, {"reason", reason}, {"amount", std::int64_t(20'000)}});
    EXPECT_TRUE(Until([this] { return !Node::IsPopupOpen<PopupCampaign>(); }));
    Wait(1);
    EXPECT_THAT(told, ElementsAre("shown 7", reason + " " + next, "accepted 7"));
}

}  // namespace
}  // namespace KestrowLib
