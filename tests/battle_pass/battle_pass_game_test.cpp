#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/battle_pass/screen/battle_pass_popup.h"
#include "client/features/battle_pass/screen/benefit_view.h"
#include "client/features/lobby/doors.h"
#include "client/features/rewards/gifts/show_gift_service.h"
#include "client/screens/content/texts/locales.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/net/rest/rest_client_service.h"
#include "engine/culture/culture.h"
#include "engine/culture/time_zone.h"
#include "engine/render/canvas.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"
#include "sandbox/backend/json_reading.h"
#include "sandbox/battle_pass/battle_pass.h"
#include "sandbox/goods/catalogue.h"
#include "sandbox/goods/goods.h"
#include "tests/support/read_toasts.h"
#include "tests/support/started_game.h"

namespace {

using namespace Kestrow::SDK::Services::Feature::BattlePass;
using sandbox::CallMishap;
using TandrelRudivirod::Presentation::Ui::Popups::BattlePassPopup;
using testing::HasSubstr;

/// The whole game with the sandbox's season: three stars make a step, a victory brings two.
class SeasonGame : public test_support::StartedGame {
public:
    bool ComesToSeason() {
        return ComesToLobby() && Until([] { return Service().IsBattlePassActive(); });
    }
    static BattlePassService& Service() { return BattlePassService::Get(); }
    static const Models::UserBattlePassDto& Way() { return Service().Status()->User(); }

    void WinMatches(int count) {
        for (int i = 0; i < count; ++i)
            for (const auto& hear : server.Options().matchEnded) hear(Account(), true);
    }
    bool ComesToStep(int step, int victories) {
        WinMatches(victories);
        return Until([=] { return Way().CurrentMilestone == step; });
    }
    std::string ErrorOf(const BattlePassService::Response& response) {
        Until([&] { return response.IsDone(); }, 30);
        return response.Result().Error;
    }
    sandbox::Account& Account() {
        return *server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    }
    void Wait(double seconds) { Run(seconds); }
    /// A button of the row of the next milestone, and others that there is one of.
    bool IsShown(const std::string& name) {
        const auto* const object = app->Scenes().FindObject(name);
        return object && object->IsActiveInHierarchy();
    }
    std::ptrdiff_t CountShown(const std::string& button) {
        return std::ranges::count_if(app->Scenes().FindAll<Kestrow::SDK::UI::Button>(), [&](const auto* each) {
            return each->Object().Name() == button && each->Object().IsActiveInHierarchy();
        });
    }
    bool OpensScreen() {
        return Tap("SeasonPass") && Until([this] { return IsShown("Unlock"); });
    }
};

/// Backends have more than one way to write the same moment.
TEST(SeasonTest, EndsAtTheSameMomentInAllCountries) {
    const engine::TimeZone zone = engine::TimeZone::Local();
    const engine::Culture culture = engine::Culture::Current();
    engine::TimeZone::SetLocal(engine::TimeZone::Find("America/Sao_Paulo").value());
    engine::Culture::SetCurrent(engine::Culture::Find("pt-BR").value());
    Models::BattlePassDto season;
    for (const char* end :
         {"2026-12-31T23:59:59Z", "2026-12-31T23:59:59+00:00", "2027-01-01T00:59:59.000+0100", "12/31/2026 23:59:59"}) {
        season.EndDate = end;
        EXPECT_EQ(season.EndMilliseconds(), 1'798'761'599'000) << end;
    }
    engine::TimeZone::SetLocal(zone);
    engine::Culture::SetCurrent(culture);
}

TEST(SeasonGameTest, MovesOnWithMatchesAndPaysEachRewardOnce) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    EXPECT_THAT(game.ErrorOf(game.Service().GetBattlePassStatus()), HasSubstr("Already initialized"));
    EXPECT_THAT(game.ErrorOf(game.Service().RequestAdvance()), HasSubstr("Not enough currency"));
    ASSERT_TRUE(game.ComesToStep(2, 3)) << "by itself, with six stars";
    EXPECT_EQ(KestrowLib::Doors::Current().Badge("season"), 2);

    const std::int64_t coins = game.Account().coins;
    const auto first = game.Service().RequestCollect(1, false), second = game.Service().RequestCollect(1, false);
    EXPECT_EQ(game.ErrorOf(first), "");
    EXPECT_THAT(game.ErrorOf(second), HasSubstr("already collected"));
    EXPECT_EQ(game.Account().coins, coins + 100);
    EXPECT_THAT(game.ErrorOf(game.Service().RequestCollect(1, true)), HasSubstr("Received error"))
        << "not without the pass";
    EXPECT_EQ(KestrowLib::Doors::Current().Badge("season"), 1);
    game.backend.Faults().Set("*/milestone/2", {.kind = CallMishap::Kind::Refused, .status = 412}, 1);
    EXPECT_THAT(game.ErrorOf(game.Service().RequestCollect(2, false)), HasSubstr("AlreadyCollected"));

    int celebrations = 0;
    game.Service().UpdatedToPremium.AddListener({game, [&] { ++celebrations; }});
    // At first the backend says what was before.
    game.backend.Faults().Set("*/battle-pass/current", {.kind = CallMishap::Kind::Refused, .status = 500}, 1);
    game.backend.Season().MakePremium(*game.backend.Players().FindByAccount(game.Account().id));
    EXPECT_TRUE(game.Until([&] { return celebrations == 1; }));
    EXPECT_TRUE(game.Way().PremiumPath);
    EXPECT_EQ(game.ErrorOf(game.Service().RequestCollect(1, true)), "");
    game.backend.Faults().Set("*/milestone/2", {.kind = CallMishap::Kind::Dropped}, 1);
    const auto lost = game.Service().RequestCollect(2, true);
    EXPECT_EQ(game.ErrorOf(lost), "") << "it was paid, and only the answer got lost";
    EXPECT_FALSE(lost.Result().Benefits.empty());
}

/// Only the game server tells of it. Whoever goes on seeing the offer pays once more.
TEST(SeasonGameTest, ShowsWhatWasPaidForWhileTheLineWasAway) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    auto& network = game.server.Network();
    network.faults.refusesConnections = true;
    network.Cut(*network.FindUser(KestrowLib::IGameClient::Current().GetPlayerName()));
    game.Wait(5);
    sandbox::PlayerRecord& player = *game.backend.Players().FindByAccount(game.Account().id);
    game.backend.Season().MakePremium(player);
    network.faults.refusesConnections = false;
    ASSERT_TRUE(game.ComesBack());
    EXPECT_TRUE(game.Until([&] { return game.Way().PremiumPath; }));

    game.backend.Season().MakePremium(player);  // all the same
    game.backend.Season().EndSeason(0, true);
    ASSERT_EQ(game.ErrorOf(game.Service().GetBattlePassStatus(true)), "");
    EXPECT_TRUE(game.Way().PremiumPath) << "nobody pays for nothing";
}

/// The path is the same in each season, and some of its things can be won elsewhere.
TEST(SeasonGameTest, SellsNobodyWhatTheyHaveAlready) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    sandbox::PlayerRecord& player = *game.backend.Players().FindByAccount(game.Account().id);
    const auto things = [&] {
        std::vector<std::int64_t> ids;
        for (const auto& milestone : game.Service().Status()->Milestones())
            for (const auto* prizes : {&milestone.FreeBenefits, &milestone.PremiumBenefits})
                for (const auto& prize : *prizes)
                    if (prize.Item && prize.Item->Id < sandbox::GoodsCatalogue::PartOffset)
                        ids.push_back(prize.Item->Id);
        return ids;
    };
    std::vector<std::int64_t> offered = things();
    ASSERT_FALSE(offered.empty());
    for (const std::int64_t thing : offered) {
        EXPECT_EQ(game.backend.Goods().Count(player, thing), 0) << thing;
        EXPECT_EQ(std::ranges::count(offered, thing), 1) << thing;
    }
    game.backend.Goods().Grant(player, {std::int32_t(offered.front())});
    ASSERT_EQ(game.ErrorOf(game.Service().GetBattlePassStatus(true)), "");
    offered.erase(offered.begin());
    EXPECT_EQ(things(), offered) << "coins in its place";
}

/// Whoever turns the phone goes on looking at the same step.
TEST(SeasonGameTest, LeadsToThePresentStepAndStaysThereWhenThePhoneIsTurned) {
    SeasonGame game;
    game.app->Get<engine::Screen>().Set(720, 1280, 0);
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    game.WinMatches(12);
    const auto text = [&](const char* name) {
        return game.app->Scenes().FindObject(name)->Get<engine::TextRenderer>()->Text();
    };
    EXPECT_EQ(text("SeasonPass/Progress/Milestone/Number"), "1");
    EXPECT_EQ(text("SeasonPass/Progress/Title/Text"), "Starry nights");
    ASSERT_TRUE(game.Until([&] { return game.Way().CurrentMilestone == 8; }, 20));
    ASSERT_TRUE(game.OpensScreen());
    game.Wait(0.5);
    const auto& path = dynamic_cast<const engine::RectTransform&>(game.app->Scenes().FindObject("Path")->Transform());
    const auto isInView = [&] {
        const float place =
            path.InverseTransformPoint(game.app->Scenes().FindObject("Unlock")->Transform().Position()).y;
        return place > path.LocalRect().Min().y && place < path.LocalRect().Max().y;
    };
    EXPECT_TRUE(isInView());
    for (const bool lies : {true, false}) {
        game.app->Get<engine::Screen>().Set(lies ? 1280 : 720, lies ? 720 : 1280, 0);
        game.Wait(0.5);
        EXPECT_TRUE(isInView()) << lies;
    }
}

TEST(SeasonGameTest, TakesMoneyForAStepAndNothingForAFailure) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    game.Wait(0.5);
    ASSERT_TRUE(game.OpensScreen());
    const auto& list = *game.app->Scenes().FindObject("Path")->Get<engine::CanvasGroup>();
    const std::int32_t credits = game.Account().credits;
    for (const CallMishap& mishap : {CallMishap{.kind = CallMishap::Kind::Refused, .status = 412},
                                     CallMishap{.kind = CallMishap::Kind::Refused, .status = 500},
                                     CallMishap{.kind = CallMishap::Kind::Refused, .status = 404}}) {
        game.backend.Faults().Set("*/path/unlock", mishap, 1);
        ASSERT_TRUE(game.Tap("Unlock")) << mishap.status;
        EXPECT_TRUE(game.Until([&] { return !list.TakesTouches(); })) << mishap.status;
        EXPECT_TRUE(game.Until([&] { return list.TakesTouches(); })) << mishap.status;
        EXPECT_FALSE(game.IsShown("Traveller"));
        EXPECT_TRUE(game.IsShown("Balloon"));
        EXPECT_EQ(game.Way().CurrentMilestone, 0);
    }
    EXPECT_EQ(game.Account().credits, credits);
    ASSERT_TRUE(game.Tap("Unlock"));
    EXPECT_TRUE(game.Until([&] { return game.Way().CurrentMilestone == 1 && list.TakesTouches(); }));
    EXPECT_EQ(game.Account().credits, credits - 20);
    const auto* const balance = game.app->Scenes().FindObject("Sides/Credits/Amount")->Get<engine::TextRenderer>();
    EXPECT_TRUE(game.Until([&] { return balance->Text() == std::to_string(credits - 20); })) << "it was paid here";
    game.Wait(4);
    game.backend.Faults().Set("*/path/unlock", {.kind = CallMishap::Kind::Dropped}, 1);
    ASSERT_TRUE(game.Tap("Unlock"));
    EXPECT_TRUE(game.Until([&] { return game.Way().CurrentMilestone == 2; })) << "it was paid, and the answer got lost";
    EXPECT_EQ(game.Account().credits, credits - 40);
    EXPECT_TRUE(game.Until([&] { return game.CountShown("Collect") == 2; })) << "else it is paid for once more";
    ASSERT_TRUE(game.Until([&] { return list.TakesTouches(); }));
    ASSERT_TRUE(game.Tap("Head/Help"));
    EXPECT_TRUE(game.Until([] { return KestrowLib::IPopups::Current().IsOpen("ZendeskMenu"); }));
}

TEST(SeasonGameTest, LetsThePlayerFinishWithASeasonThatIsOver) {
    for (const bool hasNext : {true, false}) {
        SeasonGame game;
        game.Start();
        ASSERT_TRUE(game.ComesToSeason());
        game.Wait(0.5);
        ASSERT_TRUE(game.OpensScreen());
        const std::int32_t season = game.Service().Status()->Season().Id;
        game.backend.Season().EndSeason(4'000, hasNext);
        const auto news = game.Service().GetBattlePassStatus(true);
        ASSERT_EQ(game.ErrorOf(news), "");
        game.Wait(6);
        EXPECT_EQ(game.Service().Status()->Season().Id, season) << "the player still looks at it";
        EXPECT_TRUE(game.IsShown("Unlock"));
        ASSERT_TRUE(game.Tap("Close"));
        EXPECT_TRUE(game.Until([&] { return game.Service().IsBattlePassActive() == hasNext; }));
        game.Wait(1);
        EXPECT_EQ(game.Service().Status()->Season().Id, hasNext ? season + 1 : season);
        EXPECT_EQ(game.IsShown("Soon"), !hasNext);
    }
}

/// The backend has it end before the time that it had told.
TEST(SeasonGameTest, ShowsTheNextSeasonToWhoeverWantsSomethingOfTheLast) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    ASSERT_TRUE(game.ComesToStep(2, 3));
    ASSERT_TRUE(game.OpensScreen());
    ASSERT_TRUE(game.Until([&] { return game.CountShown("Collect") == 2; }));
    game.backend.Season().EndSeason(0, true);
    const test_support::ReadToasts toasts;
    ASSERT_TRUE(game.Tap("Collect"));
    EXPECT_TRUE(game.Until([&] { return game.CountShown("Collect") == 0 && game.CountShown("Unlock") == 1; }));
    EXPECT_TRUE(game.Until([&] { return !toasts.said.empty(); }));
    EXPECT_EQ(toasts.said, KestrowLib::ILocales::Current().Get("LostAnswer.Later"));
    ASSERT_TRUE(game.Tap("Close"));
    EXPECT_TRUE(game.Until([&] { return game.Get<KestrowLib::IShowGiftService>().IsPopUpOpen(); }, 20));
}

TEST(SeasonGameTest, SaysThatARewardComesLaterWhenTheSeasonIsOverAndThereIsNoOther) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    ASSERT_TRUE(game.ComesToStep(2, 3));
    ASSERT_TRUE(game.OpensScreen());
    game.backend.Season().EndSeason(2'000, false);
    ASSERT_EQ(game.ErrorOf(game.Service().GetBattlePassStatus(true)), "");
    game.Wait(3);
    const test_support::ReadToasts toasts;
    ASSERT_TRUE(game.Tap("Collect"));
    EXPECT_TRUE(game.Until([&] { return !toasts.said.empty(); }));
    EXPECT_EQ(toasts.said, KestrowLib::ILocales::Current().Get("LostAnswer.Later"));
}

/// The first answer got lost, and nobody could be asked what became of it.
TEST(SeasonGameTest, SaysThatARewardIsThePlayersAlreadyWhenTheyTapAgain) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    game.Account().stars = 3;
    ASSERT_TRUE(game.Until([&] { return game.Way().CurrentMilestone == 1; }));
    game.Wait(0.5);
    ASSERT_TRUE(game.OpensScreen());
    game.Wait(0.5);
    const std::int64_t coins = game.Account().coins;
    const test_support::ReadToasts toasts;
    game.backend.Faults().Set("*/milestone/1", {.kind = CallMishap::Kind::Dropped}, 1);
    game.backend.Faults().Set("*/battle-pass/current", {.kind = CallMishap::Kind::Refused, .status = 503}, 1);
    for (const char* const text : {"LostAnswer.Unknown", "LostAnswer.Done"}) {
        ASSERT_TRUE(game.Press("Collect"));
        EXPECT_TRUE(game.Until([&] { return toasts.said == KestrowLib::ILocales::Current().Get(text); }, 3)) << text;
    }
    EXPECT_EQ(game.Account().coins, coins + 100);
}

/// The next one says nothing of what was paid for in the last.
TEST(SeasonGameTest, LeavesOpenWhetherAStepWasPaidForWhenTheSeasonEndsBeforeAnybodyCanTell) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    game.backend.Options().mishap = [&, hasEnded = false](const sandbox::BackendCall& call) mutable {
        if (call.path.ends_with("/path/unlock")) return CallMishap{.kind = CallMishap::Kind::Dropped};
        const bool isNews = call.path.ends_with("/battle-pass/current");
        if (isNews && !std::exchange(hasEnded, true)) game.backend.Season().EndSeason(0, true);
        return CallMishap{};
    };
    const std::int32_t credits = game.Account().credits;
    const auto lost = game.Service().RequestUnlock();
    EXPECT_NE(game.ErrorOf(lost), "");
    EXPECT_EQ(lost.Result().IsDone(), std::nullopt);
    EXPECT_LT(game.Account().credits, credits);
}

/// Also when nobody knows yet when the next one begins.
TEST(SeasonGameTest, BringsAsPresentsWhatWasReachedAndNotTaken) {
    for (const bool hasNext : {true, false}) {
        SeasonGame game;
        game.Start();
        ASSERT_TRUE(game.ComesToSeason());
        sandbox::PlayerRecord& player = *game.backend.Players().FindByAccount(game.Account().id);
        game.backend.Season().MakePremium(player);
        ASSERT_TRUE(game.ComesToStep(3, 5));
        ASSERT_EQ(game.ErrorOf(game.Service().RequestCollect(1, false)), "");
        game.backend.Season().EndSeason(0, hasNext);
        for (int i = 0; i < 2; ++i) game.ErrorOf(game.Service().GetBattlePassStatus(true));
        std::vector<std::string> presents;
        for (const engine::Value& gift : sandbox::ListIn(player.more, "gifts"))
            presents.push_back(sandbox::TextIn(sandbox::TableOf(gift), "description") + " " +
                               std::to_string(sandbox::NumberIn(sandbox::TableOf(gift), "value")));
        EXPECT_THAT(presents, testing::UnorderedElementsAre("lobby.coins 650", "lobby.credits 15", "lobby.item 24"));
        EXPECT_TRUE(game.Until([&] { return game.Get<KestrowLib::IShowGiftService>().IsPopUpOpen(); }, 20));
    }
}

TEST(SeasonGameTest, BeginsAnewAlsoForWhoeverPlayedOnAfterTheEndOfTheLastPath) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    ASSERT_TRUE(game.ComesToStep(20, 30));
    game.WinMatches(20);
    game.Account().stars += 60;  // of earlier seasons, and of missions
    game.Wait(1);
    game.backend.Season().EndSeason(0, true);
    ASSERT_EQ(game.ErrorOf(game.Service().GetBattlePassStatus(true)), "");
    game.WinMatches(2);
    ASSERT_TRUE(game.Until([&] { return game.Way().CurrentMilestone > 0; }));
    game.Wait(5);
    EXPECT_EQ(game.Way().CurrentMilestone, 1);
}

/// Nobody has to leave the lobby for it.
TEST(SeasonGameTest, AsksAgainForASeasonThatTheBackendCouldntTell) {
    const CallMishap trouble{.kind = CallMishap::Kind::Refused, .status = 503};
    SeasonGame game;
    game.backend.Faults().Set("*/battle-pass/current", trouble, 2);
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    game.Wait(1);
    EXPECT_TRUE(game.IsShown("Soon"));
    ASSERT_TRUE(game.Until([&] { return !game.IsShown("Soon"); }, 65));
    game.backend.Season().EndSeason(3'000, true);
    ASSERT_EQ(game.ErrorOf(game.Service().GetBattlePassStatus(true)), "");
    game.backend.Faults().Set("*/battle-pass/current", trouble, 1);
    ASSERT_TRUE(game.Until([&] { return game.IsShown("Soon"); }));
    EXPECT_TRUE(game.Until([&] { return !game.IsShown("Soon"); }, 35));
}

TEST(SeasonGameTest, BecomesThatOfTheAccountWithWhichAGuestIsLinked) {
    namespace ConnectionHelpers = KestrowLib::ConnectionHelpers;
    SeasonGame game;
    const auto link = [&] {
        ConnectionHelpers::MergeToFacebook();
        return game.Until([&] {
            if (!game.player->question.empty()) game.player->Answer(0);
            return ConnectionHelpers::IsLoggedWithFacebook();
        });
    };
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    ASSERT_TRUE(game.ComesToStep(2, 3));
    ASSERT_TRUE(link());
    game.Wait(1);
    KestrowLib::IConnectionStateService::Current().FullDisconnect(false);
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LoginScene"); }));
    game.Wait(1);
    if (!game.player->question.empty()) game.player->Answer(0);
    ASSERT_TRUE(game.Tap("Guest"));
    ASSERT_TRUE(game.ComesToSeason());
    game.Wait(1);
    ASSERT_TRUE(game.OpensScreen());
    ASSERT_TRUE(link());
    EXPECT_TRUE(game.Until([&] { return game.CountShown("Collect") == 2; }));
}

TEST(SeasonGameTest, IsCalledAsInTheLanguageThatIsChosen) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    const std::string before = game.Service().Status()->Season().Translated.Description;
    KestrowLib::Locales::Instance().ReloadLocales("es_VE");
    EXPECT_TRUE(game.Until([&] { return game.Service().Status()->Season().Translated.Description != before; }));
}

/// Of a backend that knows no season at the moment.
struct EmptyAnswers : KestrowLib::RestClientServiceProxy {
    void Post(const std::string&, const engine::Table&, std::optional<std::string>, const engine::Table&,
              KestrowLib::BackendWebService, KestrowLib::OnRESTRequestCompleted completed) override {
        completed({nullptr, KestrowLib::WebResponse::CreateSuccess(200, "{}")});
    }
};

TEST(SeasonGameTest, KeepsTheSeasonThatItKnowsWhenAnAnswerHasNone) {
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IRestClientService>(std::make_shared<EmptyAnswers>());
    EXPECT_NE(game.ErrorOf(game.Service().GetBattlePassStatus(true)), "");
    EXPECT_TRUE(game.Service().IsBattlePassActive());
}

/// The rest is asked for. Who can't be answered sees what there is.
TEST(SeasonGameTest, ShowsRewardsThatNameNoMoreThanTheItem) {
    namespace Models = Kestrow::SDK::ApiRest::Common::Models;
    using TandrelRudivirod::Presentation::Ui::BenefitView;
    SeasonGame game;
    game.Start();
    ASSERT_TRUE(game.ComesToSeason());
    game.Wait(0.5);
    ASSERT_TRUE(game.OpensScreen());
    auto* const view = game.app->Scenes().FindFirst<BenefitView>();
    ASSERT_TRUE(view);
    const auto item = std::make_shared<Models::Item>();
    item->Id = 42;
    item->Translated.ShortDescription = "A thing";
    Models::Benefit reward;
    reward.Description = "lobby.item";
    reward.Item = item;
    const auto words = [view] { return view->Object().GetAllInTree<engine::TextRenderer>().front()->Text(); };
    game.backend.Faults().Set("*/items/42", {.kind = CallMishap::Kind::Refused, .status = 500}, 1);
    view->Show(&reward);
    EXPECT_TRUE(game.Until([&] { return words() == "A thing"; }));
    view->Show(&reward);
    EXPECT_TRUE(game.Until([&] { return !words().empty() && words() != "A thing"; }));
}

}  // namespace
