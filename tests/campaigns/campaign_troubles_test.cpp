#include <algorithm>

#include "client/features/campaigns/engine/campaign_manager_service.h"
#include "client/features/campaigns/engine/generic_rest_client.h"
#include "client/features/campaigns/pages/viewer.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/shell/travel/traveler.h"
#include "engine/render/text_renderer.h"
#include "tests/campaigns/campaign_game.h"
#include "tests/support/read_toasts.h"

namespace {

using KestrowLib::ConnectionHelpers::ForceDisconnect;
using sandbox::CallMishap;
using test_support::CampaignGame;

constexpr const char* Accepted = R"({"type": 0, "data": {"decision": 0}})";

TEST_F(CampaignGame, GivesWhatWasAcceptedOnAPageThatClosesAtOnce) {
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(HasPage());
    const std::int64_t before = Coins();
    backend.Faults().Set("*/action/*", {.delay = std::chrono::seconds(2)});
    Decide(300, Accepted);
    Say("type=close");
    EXPECT_TRUE(Until([this] { return web->pages.empty(); }, 1)) << "nobody has to wait for the backend";
    EXPECT_TRUE(Until([&] { return Coins() == before + 200 && IsFree(); }));

    // The next step of this one is a present.
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("NO_COINS");
    ASSERT_TRUE(HasPage());
    Decide(100, R"({"type": 0, "data": {"decision": 1}})");
    Wait(3);
    Say("type=close");
    EXPECT_TRUE(Until([&] { return Coins() == before + 300 && IsFree(); }));
}

TEST_F(CampaignGame, KeepsNobodyOnAPageThatLeadsElsewhere) {
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(HasPage());
    Decide(300, R"({"type": 3})");  // it has a way out of its own
    Wait(6);
    const std::string elsewhere = backend.Url("/terms");
    EXPECT_FALSE(web->Newest().events.mayOpen(elsewhere, true)) << "links that are tapped open in the browser";
    ASSERT_TRUE(web->Newest().events.mayOpen(elsewhere, false));
    web->Newest().address = elsewhere;
    web->Newest().events.finished(200, "");
    EXPECT_TRUE(Until([this] { return IsFree(); }, 2));
}

/// The backend is slow, and the player logs out meanwhile.
TEST_F(CampaignGame, IsForNobodyElse) {
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    Wait(3);
    backend.Options().campaigns = "campaigns.json";
    backend.Faults().Set("*/campaign/*", {.delay = std::chrono::seconds(6)}, 1);
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("NO_COINS");
    Wait(0.5);
    ForceDisconnect(false);
    backend.Options().campaigns.clear();
    const auto isIn = [this](const char* scene) { return IsIn(scene) && !KestrowLib::Traveler::IsTraveling(); };
    ASSERT_TRUE(Until([&] { return isIn("LoginScene"); }));
    const auto comesToLobby = [&] {
        Tap("Guest");
        return isIn("LobbyScene");
    };
    ASSERT_TRUE(Until(comesToLobby, 4)) << "before the backend answers";
    EXPECT_FALSE(Until([this] { return !web->pages.empty(); }, 6));
    EXPECT_TRUE(IsFree());
}

/// What is right isn't called wrong because nobody could be asked.
TEST_F(CampaignGame, DoesntRefuseACodeThatTheBackendHasntSeen) {
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    backend.Faults().Set("*/campaign/*", {.kind = CallMishap::Kind::Refused});
    KestrowLib::ICampaigns::Current().KnockDecisionPoint("DISCOUNT_CODE", {{"code", "PAWN"}, {"storeType", "coins"}});
    const auto isShown = [this](std::string_view text) {
        return std::ranges::any_of(app->Scenes().FindAll<engine::TextRenderer>(),
                                   [&](const auto* label) { return label->Text().starts_with(text); });
    };
    EXPECT_TRUE(Until([&] { return isShown("The servers can't be reached"); }));
    EXPECT_FALSE(isShown("Nobody knows this code"));
}

TEST_F(CampaignGame, SaysWhenItsPresentDoesntCome) {
    const test_support::ReadToasts toasts;
    Start();
    ASSERT_TRUE(ComesToLobby());
    ASSERT_TRUE(HasPage());
    backend.Faults().Set("*/promo/*", {.kind = CallMishap::Kind::Refused});
    Decide(300, Accepted);
    EXPECT_TRUE(Until([&] { return toasts.said == "Nothing is lost: what isn't here yet comes by itself."; }));
}

/// Whoever runs campaigns without popups.
TEST_F(CampaignGame, ShowsPagesAlsoWhereThereAreNoPopups) {
    backend.Options().campaigns.clear();
    Start();
    ASSERT_TRUE(ComesToLobby());
    Kestrow::SDK::Campaign::CampaignManagerGenericWebView view;
    struct Listener : virtual engine::Tracked {
        std::vector<std::int32_t> decisions;
        int closed = 0;
    } listener;
    view.OnDecisionMade.AddListener(
        {listener, [&](std::int32_t id, auto, const auto&) { listener.decisions.push_back(id); }});
    view.OnClosed.AddListener({listener, [&] { ++listener.closed; }});
    for (int run = 1; run <= 2; ++run) {
        view.Open({.campaignId = 3, .decisions = R"([{"id": 5, "url": ""}])"});
        ASSERT_TRUE(Until([this] { return !web->pages.empty() && !web->Newest().requests.empty(); }));
        EXPECT_FALSE(web->Newest().isSeen);
        web->Newest().events.finished(200, "");
        Say("type=loadFinished");
        ASSERT_TRUE(AnswerScript("mobileCarouselBuild"));
        const engine::Task<> shown = view.ShowActionDecision(5);
        ASSERT_TRUE(AnswerScript("carousel.show"));
        EXPECT_TRUE(Until([&] { return shown.IsDone() && web->Newest().isSeen; }));
        Decide(5, R"({"type": 0, "data": {"decision": 0}})");
        EXPECT_EQ(listener.decisions, std::vector<std::int32_t>(std::size_t(run), 5));
        view.CleanUpAndClose();
        EXPECT_TRUE(Until([this] { return web->pages.empty(); }));
    }
}

/// The way to the backend of whoever runs campaigns elsewhere.
TEST_F(CampaignGame, AskTheBackendAlsoWithoutTheGamesOwnClient) {
    using KestrowLib::IRestClientService;
    Start();
    ASSERT_TRUE(ComesToLobby());
    EXPECT_FALSE(dynamic_cast<Kestrow::SDK::Campaign::CampaignManagerGenericRestClient*>(&Get<IRestClientService>()))
        << "the game has its own";
    Kestrow::SDK::Campaign::CampaignManagerGenericRestClient client;
    std::vector<std::string> answers;
    const auto onAnswer =
        KestrowLib::OnRESTRequestCompleted::Free([&](const KestrowLib::IRESTClientResponse& response) {
            answers.push_back(response.IsSuccess() ? response.GetResultString() : response.Response().Error());
        });
    using KestrowLib::BackendWebService;
    client.Get("/campaign/game/ANDROID/decisionPoints", {}, {}, BackendWebService::WebApi, onAnswer);
    ASSERT_TRUE(Until([&] { return answers.size() == 1; }));
    EXPECT_THAT(answers.back(), testing::HasSubstr(R"({"value":"NO_COINS"})"));
    client.Post("/nothing", {}, {}, {}, BackendWebService::WebApi, onAnswer);
    ASSERT_TRUE(Until([&] { return answers.size() == 2; }));
    EXPECT_THAT(answers.back(), testing::HasSubstr("\nError: "));
    EXPECT_THROW(client.Form("/campaign", {}, {}, BackendWebService::WebApi, onAnswer), engine::EngineException);
}

}  // namespace
