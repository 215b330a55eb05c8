#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_loading_popup.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/accounts/guest_popups.h"
#include "client/features/accounts/guest_restrictions.h"
#include "client/features/battle_pass/screen/unlock_popups.h"
#include "client/features/battle_pass/season/battle_pass_service.h"
#include "client/features/campaigns/pages/popup_campaign_webview.h"
#include "client/features/lobby/footer.h"
#include "client/screens/legacy_ui/popups/popup_system.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/currency_helper.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/input.h"
#include "engine/input/touch.h"
#include "engine/render/screen.h"
#include "sandbox/goods/goods.h"
#include "tests/campaigns/campaign_game.h"

namespace {

using Kestrow::SDK::Services::Campaign::CampaignManagerService;
using test_support::CampaignGame;
using testing::HasSubstr;

TEST_F(CampaignGame, WelcomesThePlayerOnceADay) {
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(HasPage());
    EXPECT_THAT(web->Newest().address, HasSubstr("/content/html5/campaigns/mobile.html?_=z"));
    const std::int64_t before = Coins();
    Say("type=action&idActionDecision=first&response=%7B%22type%22%3A0%7D");
    EXPECT_FALSE(IsFree()) << "that was about none of its steps";
    Decide(300, R"({"type": 0, "data": {"decision": 0}})");
    EXPECT_TRUE(Until([&] { return Coins() == before + 200 && IsFree(); }));

    KestrowLib::ICampaigns::Current().KnockDecisionPoint("LOGIN");
    Wait(3);
    EXPECT_TRUE(IsFree());
    // Whoever goes from tab to tab isn't stopped at each. After a victory there is something to say at any time.
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("GAME_EXIT_WIN");
    EXPECT_TRUE(HasPage());
}

/// The coins are out of sight then.
TEST_F(CampaignGame, TellsWhereTheGuestIsWhenTheAccountHasPlayedBefore) {
    const auto arrives = [this] {
        return Until(
            [this] {
                if (!player->question.empty()) player->Answer(0);
                return IsIn("LobbyScene") && !KestrowLib::Traveler::IsTraveling();
            },
            30);
    };
    const auto link = [&] {
        app->Scenes().LoadAdditive("options");
        Wait(1);
        ASSERT_TRUE(Tap("Main/facebook"));
        ASSERT_TRUE(Until([&] {
            if (!player->question.empty()) player->Answer(0);
            return KestrowLib::ConnectionHelpers::IsLoggedWithFacebook();
        }));
        ASSERT_TRUE(arrives());
    };
    const auto logInAsGuest = [&] {
        KestrowLib::IConnectionStateService::Current().FullDisconnect(false);
        ASSERT_TRUE(Until([this] { return IsIn("LoginScene") && !KestrowLib::Traveler::IsTraveling(); }));
        ASSERT_TRUE(Tap("Guest"));
        ASSERT_TRUE(arrives());
    };
    Start();
    ASSERT_TRUE(arrives());
    const std::int64_t linked = Account().id;
    link();
    logInAsGuest();
    const std::int64_t guest = Account().id;
    EXPECT_NE(guest, linked);
    link();
    ASSERT_TRUE(Until([&] { return Account().id == linked; }));
    ASSERT_TRUE(HasPage());
    EXPECT_TRUE(std::ranges::any_of(backend.Calls(), [](const sandbox::BackendCall& call) {
        return call.query["decisionPoint"] == engine::Value("GUEST_POST_MERGE");
    }));
    logInAsGuest();
    EXPECT_EQ(Account().id, guest) << "as the page says";
}

TEST_F(CampaignGame, ComesOnlySoOftenWhereTheServerSaysSo) {
    ChangeServerProperties(R"("campaigns": {)", R"("unique_decision_points": [{"decision": "NO_COINS"}],)");
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(HasPage());
    Decide(300, R"({"type": 0, "data": {"decision": 0}})");
    ASSERT_TRUE(Until([&] { return IsFree(); }));
    std::vector<bool> answers;
    const auto knock = [&] {
        KestrowLib::ICampaigns::Current().KnockDecisionPoint(
            "NO_COINS", {}, engine::Delegate<void(bool)>::Free([&](bool isMade) { answers.push_back(isMade); }));
    };
    knock();
    ASSERT_TRUE(HasPage());
    KestrowLib::ICampaigns::Current().HTML5CampaignFailed();
    ASSERT_TRUE(Until([&] { return IsFree() && answers.size() == 1; }));
    knock();
    CampaignManagerService::Get().KnockAtOnce("NO_COINS");
    Wait(3);
    EXPECT_TRUE(IsFree());
    EXPECT_EQ(answers.size(), 2u) << "whoever knocks needn't wait";
    CampaignManagerService::Get().ConsumeCounter("NO_COINS", 1);
    knock();
    EXPECT_TRUE(HasPage());
}

TEST_F(CampaignGame, SellsCoinsToWhomATableCostsTooMuch) {
    ChangeServerProperties(R"("campaigns": {)", R"("unique_decision_points": [{"decision": "OPEN_CHAT"}],)");
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    Wait(3);
    backend.Options().campaigns = "campaigns.json";
    namespace Wallet = TandrelRudivirod::Presentation::Helpers::CurrencyHelper;
    EXPECT_FALSE(Wallet::CheckForCoins(15'000, true));
    ASSERT_TRUE(HasPage());
    const std::string pack =
        R"({"pack": {"paymentUid": "rudivirod.coins.2", "paymentPlatform": "PLAYSTORE", "currencyType": 0}})";
    Decide(100, R"({"type": 1, "data": {"pack_data": )" + pack + "}}");
    EXPECT_THAT(web->Newest().scripts, testing::Contains(HasSubstr(R"("formatPrice":"1.99 EUR")")));
    Decide(
        100,
        R"({"type": 1, "data": {"pack_data": {"pack": {"paymentUid": "unknown", "paymentPlatform": "PLAYSTORE"}}}})");
    EXPECT_TRUE(AnswerScript(R"("formatPrice":"StorePack.NoSKUPrize")"));
    const std::int64_t before = Coins();
    Decide(100, R"({"type": 0, "data": {"decision": 0, "pack_data": )" + pack + "}}");
    ASSERT_TRUE(Until([this] { return !player->question.empty(); })) << "nothing is bought without the player";
    player->Answer(0);
    EXPECT_TRUE(Until([&] { return Coins() == before + 6000; }));
    EXPECT_TRUE(Until([] { return CampaignManagerService::Get().IsConsumed("OPEN_CHAT"); }));
}

TEST_F(CampaignGame, SellsTheOtherSideOfTheSeason) {
    using Kestrow::SDK::Services::Feature::BattlePass::BattlePassService;
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(Until([] { return BattlePassService::Get().IsBattlePassActive(); }));
    Wait(3);
    backend.Options().campaigns = "campaigns.json";
    ASSERT_TRUE(Tap("SeasonPass"));
    ASSERT_TRUE(Press("GetPremium"));
    ASSERT_TRUE(HasPage());
    const std::string pack =
        R"({"pack": {"paymentUid": "rudivirod.season.1", "paymentPlatform": "PLAYSTORE", "currencyType": 3}})";
    Decide(1300, R"({"type": 0, "data": {"decision": 0, "pack_data": )" + pack + "}}");
    ASSERT_TRUE(Until([this] { return !player->question.empty(); }));
    player->Answer(0);
    EXPECT_TRUE(Until([] { return BattlePassService::Get().Status()->User().PremiumPath; }));
    using TandrelRudivirod::Presentation::Ui::Popups::UnlockTeamPassPopup;
    const auto isCelebrated = [this] { return app->Scenes().FindFirst<UnlockTeamPassPopup>() != nullptr; };
    ASSERT_TRUE(Press("Confirm"));
    EXPECT_FALSE(isCelebrated()) << "the thanks would have hidden it";
    ASSERT_TRUE(Press("Close"));
    EXPECT_TRUE(Until(isCelebrated));
}

TEST_F(CampaignGame, ComesByTheBackendsButtonInTheLobby) {
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    Wait(3);
    backend.Options().campaigns = "campaigns.json";
    ASSERT_TRUE(Tap("Place1/RemoteButton"));
    ASSERT_TRUE(Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupCampaignWebview"); }));
    Wait(0.1);
    EXPECT_FALSE(KestrowLib::ILoadingPopup::Current().IsLoadingShown()) << "the page has a sign of its own";
    EXPECT_TRUE(HasPage());
}

TEST_F(CampaignGame, EndsWithTheScreenThatItStandsOn) {
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(HasPage());
    int answers = 0;
    for (const char* point : {"NO_COINS", "NO_CREDITS", "SOCIAL_NETWORK_FOLLOW_US"})
        KestrowLib::ICampaigns::Current().KnockDecisionPoint(point, {}, {*this, [&](bool) { ++answers; }});
    Wait(1);
    EXPECT_EQ(answers, 0) << "one after the other";
    SitDown();
    ASSERT_TRUE(Until([this] { return IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); }, 20));
    Wait(3);
    EXPECT_EQ(answers, 3);
    EXPECT_TRUE(IsFree());
    EXPECT_FALSE(app->Get<engine::TouchSystem>().IsBlocked());
}

TEST_F(CampaignGame, AsksGuestsForNothingThatTheyHave) {
    using KestrowLib::Node;
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    Wait(3);
    backend.Options().campaigns = "campaigns.json";
    constexpr int Cat = 21;
    backend.Goods().Wear(*backend.Players().FindByAccount(Account().id), Cat);
    const auto knock = [] { KestrowLib::ICampaigns::Current().KnockDecisionPoint("GAME_EXIT_LOSE"); };
    const auto isAskedForName = [] { return Node::FindPopup<KestrowLib::PopupChangeNicknameGuest>() != nullptr; };
    const auto isAskedForFace = [] { return Node::FindPopup<KestrowLib::PopupChangeAvatarGuest>() != nullptr; };
    knock();
    ASSERT_TRUE(Until(isAskedForName));
    Node::FindPopup<KestrowLib::PopupChangeNicknameGuest>()->Close();
    EXPECT_FALSE(Until(isAskedForFace, 3));

    PassTime(24 * 3600);
    ASSERT_TRUE(server.People().Rename(Account(), "Somebody"));
    knock();
    EXPECT_FALSE(Until([&] { return isAskedForName() || isAskedForFace(); }, 3));
}

/// What a guest may not do is asked about after the campaign that is on, which only the player can end.
TEST_F(CampaignGame, CanBeAnsweredWhileAGuestIsToldOfAccounts) {
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(HasPage());
    for (int tap = 0; tap < 2; ++tap)
        KestrowLib::GuestUIControler::ShowLoginReminder("Invite", KestrowLib::GuestUIMessages::LoginReminder);
    const auto& screen = app->Get<engine::Screen>();
    app->Get<engine::Input>().Press(0, {float(screen.Width()) / 2, float(screen.Height()) / 2});
    Wait(0.1);
    EXPECT_FALSE(web->Newest().touches.empty());
    app->Get<engine::Input>().Release(0, {float(screen.Width()) / 2, float(screen.Height()) / 2});
    Decide(300, R"({"type": 0, "data": {"decision": 0}})");
    const auto reminders = [this] { return app->Scenes().FindAll<KestrowLib::PopupSystem>().size(); };
    EXPECT_TRUE(Until([&] { return reminders() > 0; }));
    Wait(1);
    EXPECT_EQ(reminders(), 1);
}

/// What a page gets to do when it isn't the game's own, and what becomes of one that doesn't do its part.
TEST_F(CampaignGame, GoesOnWithoutPagesThatCantBeUsed) {
    const auto comesFrom = [this](const std::string& address) {
        web->Newest().address = address;
        Say("type=loadFinished");
        EXPECT_THAT(web->Newest().scripts, testing::Not(testing::Contains(HasSubstr("mobileCarouselBuild"))))
            << "the steps have the player's login in them";
    };
    const struct {
        const char* name;
        std::function<void()> happens;
    } pages[] = {
        {"it isn't there", [this] { web->Newest().events.finished(404, ""); }},
        {"it says nothing", [this] { web->Newest().events.finished(200, ""); }},
        {"it wants to close", [this] { Say("type=close"); }},
        {"its scripts fail",
         [this] {
             web->Newest().result.reset();
             Say("type=loadFinished");
         }},
        {"somebody else's has taken its place", [&] { comesFrom("https://elsewhere.test/"); }},
        {"it has come in the clear, so that somebody may have changed it",
         [&] {
             auto& content = KestrowLib::Settings::DefaultGameServerSettings::Instance()->Configuration;
             const std::string before = std::exchange(content.StaticContentServerUrl, "http://content.test/");
             comesFrom("http://content.test/campaigns/mobile.html");
             content.StaticContentServerUrl = before;
         }},
    };
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    Wait(3);
    backend.Options().campaigns = "campaigns.json";
    for (const auto& [name, happens] : pages) {
        ASSERT_TRUE(Tap("Home")) << name;
        std::vector<bool> answers;
        KestrowLib::ICampaigns::Current().KnockDecisionPoint(
            "NO_COINS", {}, {*this, [&](bool isProcessed) { answers.push_back(isProcessed); }});
        ASSERT_TRUE(Until([this] { return !web->pages.empty() && !web->Newest().requests.empty(); })) << name;
        happens();
        EXPECT_TRUE(Until([&] { return !answers.empty() && IsFree(); }, 12)) << name;
        EXPECT_THAT(answers, testing::ElementsAre(false)) << name;
        const auto* const footer = app->Scenes().FindFirst<TandrelRudivirod::Presentation::FooterLobbyController>();
        EXPECT_TRUE(Until([&] { return footer->CurrentTab()->Object().Name() == "Shop"; })) << name;
    }
}

/// The shop has a field for them. One that nobody knows gets an answer as well.
TEST_F(CampaignGame, KnowsWhatCodesAreWorth) {
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    backend.Options().campaigns = "campaigns.json";
    const auto& account = *server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    const std::int64_t before = account.coins;
    const auto enter = [](const char* code) {
        KestrowLib::ICampaigns::Current().KnockDecisionPoint("DISCOUNT_CODE", {{"code", code}, {"storeType", "coins"}});
    };
    enter("Pawn");
    EXPECT_TRUE(Until([&] { return account.coins == before + 300 && IsFree(); }));
    Wait(1);
    EXPECT_FALSE(KestrowLib::Node::IsPopupOpen<KestrowLib::PopupSystem>());
    enter("PAWNS");
    EXPECT_TRUE(Until([] { return KestrowLib::Node::IsPopupOpen<KestrowLib::PopupSystem>(); }));
    EXPECT_EQ(account.coins, before + 300);
}

/// On a slow line the player sees that something comes.
TEST_F(CampaignGame, CoversTheWaitForWhatThePlayerHasAskedFor) {
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    Wait(2);
    const auto isCovered = [] { return KestrowLib::ILoadingPopup::Current().IsLoadingShown(); };
    backend.Faults().Set("/web/campaign/*", {.delay = std::chrono::seconds(3)});
    KestrowLib::ICampaigns::Current().KnockGameEndDecisionPoint(true);
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("OPEN_PETS");
    Wait(1);
    EXPECT_FALSE(isCovered()) << "nobody has asked for that";
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("HELP");
    EXPECT_TRUE(Until(isCovered, 2));
    EXPECT_TRUE(Until([&] { return !isCovered() && KestrowLib::IPopups::Current().IsOpen("ZendeskMenu"); }));
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("BUY_BATTLE_PASS");
    EXPECT_TRUE(Until(isCovered, 2));
    EXPECT_TRUE(Until([&] { return !isCovered(); }));
}

TEST_F(CampaignGame, LeavesThePageFreeThatAnotherCampaignWaitsFor) {
    backend.Faults().Set("/web/campaign/*", {.delay = std::chrono::seconds(2)});
    Start();
    ASSERT_TRUE(ComesToLobby());
    const auto& campaigns = Kestrow::SDK::Services::Campaign::CampaignManagerService::Get().Manager();
    ASSERT_TRUE(Until([&] {
        const auto* const knock = campaigns.CurrentKnockData();
        return knock && knock->DecisionPoint == "LOGIN";
    }));
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("HELP");
    ASSERT_TRUE(HasPage());
    EXPECT_FALSE(KestrowLib::ILoadingPopup::Current().IsLoadingShown());
}

TEST_F(CampaignGame, LetsThePlayerLeaveAPageThatDoesNotCome) {
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(Until([this] { return !web->pages.empty() && !web->Newest().requests.empty(); }));
    Wait(1);
    app->Get<engine::Input>().PressKey(engine::Key::Escape);
    EXPECT_TRUE(Until([this] { return IsFree(); }, 3));
}

}  // namespace
