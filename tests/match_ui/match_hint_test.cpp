#include <gmock/gmock.h>

#include "client/match/board/pawns/pawn_view.h"
#include "engine/render/text_renderer.h"
#include "sandbox/game_server/match_room.h"
#include "tests/match/match_services.h"
#include "tests/support/match_on_screen.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::GameFramework::GameMode;
using sandbox::rules::PawnId;
using sandbox::rules::SquareId;

/// A match that the player at the screen begins, with pawns and dice as a test wants them. Their own zone is 0.
class MatchHintTest : public testing::Test {
protected:
    void Deal(GameMode mode, const char* table, std::vector<std::pair<PawnId, SquareId>> placed,
              const std::vector<int>& dice) {
        auto& server = match.client.server;
        server.Options().firstSeat = 0;
        match.SitDown(table, mode);
        sandbox::MatchRoom* room = nullptr;
        ASSERT_TRUE(match.client.Until([&] { return (room = server.FindMatch(*server.People().Find("ada"))); }));
        sandbox::rules::MatchOptions options = room->TheMatch().Options();
        options.firstSeat = 0;
        options.placed = std::move(placed);
        sandbox::rules::Dice hand(1);
        hand.FallNext(dice);
        room->TheMatch() = sandbox::rules::Match(options, hand);
        server.Network().SetRoomVariables(*room->Room(), {{"board", sandbox::MatchRecords(room->TheMatch()).Board()}});
        ASSERT_TRUE(match.client.Until([this] { return match.player.isPlaying; }));
    }
    engine::TapButton& Plate() { return *match.Find("Front/Safe/Hint/Plate")->Get<engine::TapButton>(); }
    std::string Words() { return match.Find("Front/Safe/Hint/Plate/Text")->Get<engine::TextRenderer>()->Text(); }
    bool Says(const std::string& words, double seconds = 5) {
        return match.client.Until([&] { return Words() == words; }, seconds);
    }
    void Roll() {
        ASSERT_TRUE(Says("Roll the dice", 10));
        Plate().Tap();
    }
    int ZoneOnTurn() { return match.client.Get<Domain::Providers::IStatusProvider>().Status()->PlayerTurnZone; }
    void TouchPawn(int id) {
        const auto* pawn = match.client.Get<Domain::StateMachines::Pawns::IPawnInstancesProvider>()
                               .GetInstance({id, 0})
                               .Object->Get<PawnView>();
        match.client.Get<IBoardInput>().Touch(pawn->ClickCenters().front()->Position());
    }

    test_support::MatchOnScreen match;
};

/// Nobody has to wait for the end of an offer that they don't want.
TEST_F(MatchHintTest, ATapOnWhatTheDiceLeadToKeepsThem) {
    match.client.server.Options().tables["TWO"].rerollPrices = {10};
    Deal(GameMode::Ludo, "TWO", {}, {3, 2});
    Roll();
    ASSERT_TRUE(Says("A pawn leaves its nest with a\u00A06"));
    match.client.Run(0.5);
    ASSERT_TRUE(Plate().IsInteractable());
    Plate().Tap();
    EXPECT_FALSE(Plate().IsInteractable()) << "once";
    EXPECT_TRUE(match.client.Until([this] { return ZoneOnTurn() != 0; }, 2));
}

TEST_F(MatchHintTest, SaysWhyTheThirdSixMovesNothing) {
    match.client.server.Options().tables["TWO"].rerollPrices = {10};
    Deal(GameMode::Ludo, "TWO", {}, {6, 6, 6, 2});
    for (int roll = 0; roll < 3; ++roll) ASSERT_NO_FATAL_FAILURE(Roll());
    EXPECT_TRUE(Says("Third six: your turn ends"));
    match.client.Run(1);
    EXPECT_TRUE(match.Find("Front/Players/ReRoll/Panel")->IsActiveInHierarchy()) << "another one may save it";
    Plate().Tap();
    match.client.Run(0.5);
    EXPECT_EQ(Words(), "Third six: your turn ends");
}

/// They are rolled again at once, and no offer of other dice comes before.
TEST_F(MatchHintTest, SaysWhyDoublesMoveNothing) {
    match.client.server.Options().tables["TWO"].rerollPrices = {};
    Deal(GameMode::Rudivirod, "TWO", {}, {2, 2, 3, 1});
    Roll();
    const std::string reason = "A pawn leaves its nest with a\u00A05";
    ASSERT_TRUE(Says(reason));
    match.client.Run(0.8);
    EXPECT_EQ(Words(), reason) << "there is time to read it";
    EXPECT_TRUE(Says("Roll the dice", 1));
}

TEST_F(MatchHintTest, APawnThatIsTouchedSaysThatABridgeHasToOpenFirst) {
    constexpr SquareId Bridge{0, 3}, Elsewhere{0, 9};
    Deal(GameMode::Rudivirod, "TWO", {{{0, 0}, Bridge}, {{1, 0}, Bridge}, {{2, 0}, Elsewhere}}, {2, 2});
    Heard<Domain::Signals::Game::BridgeHasToOpenSignal> refusals;
    Roll();
    ASSERT_TRUE(Says("Open a bridge"));
    match.client.Run(0.5);
    TouchPawn(0);
    EXPECT_EQ(Words(), "Choose a move");
    TouchPawn(2);
    EXPECT_EQ(refusals.count, 1);
    EXPECT_EQ(Words(), "Open a bridge");
    ASSERT_TRUE(match.client.Until(
        [this] {
            match.TapEvery(20);
            return ZoneOnTurn() != 0;
        },
        60));
    TouchPawn(2);
    EXPECT_EQ(refusals.count, 1) << "it is somebody else's turn";
}

/// In pairs whoever is home plays on with the partner's pawns.
TEST_F(MatchHintTest, AllHearOfTheStepsThatAGoalEarnsUnlessTheMatchIsOver) {
    constexpr SquareId Goal{0, 25};
    const std::vector<std::pair<PawnId, SquareId>> last{
        {{0, 0}, Goal}, {{1, 0}, Goal}, {{2, 0}, Goal}, {{3, 0}, {0, 23}}, {{0, 2}, {2, 3}}};
    const std::vector<std::pair<PawnId, SquareId>> partners{{{0, 0}, Goal}, {{1, 0}, Goal},    {{2, 0}, Goal},
                                                            {{3, 0}, Goal}, {{0, 2}, {2, 23}}, {{1, 2}, {2, 3}}};
    struct Case {
        const char* name;
        const char* table;
        const std::vector<std::pair<PawnId, SquareId>>& placed;
        bool isSaid;
    };
    for (const auto& [name, table, placed, isSaid] :
         {Case{"the player's last pawn", "PAIRS", last, true}, Case{"a pawn of the partner", "PAIRS", partners, true},
          Case{"the last pawn of the match", "TWO", last, false}}) {
        SCOPED_TRACE(name);
        ASSERT_NO_FATAL_FAILURE(Deal(GameMode::Rudivirod, table, placed, {2, 2}));
        const auto saysSo = [this] {
            const auto texts = match.Find("Front/Safe/Messages")->GetAllInTree<engine::TextRenderer>();
            return std::ranges::any_of(
                texts, [](const auto* text) { return text->Text().find("+10 steps") != std::string::npos; });
        };
        EXPECT_EQ(match.client.Until(
                      [&] {
                          match.TapEvery(20);
                          return saysSo();
                      },
                      10),
                  isSaid);
        ASSERT_TRUE(match.Leave());
    }
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
