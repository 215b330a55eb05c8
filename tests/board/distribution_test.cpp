#include "client/match/board/pieces/board_items_ordering_service.h"
#include "client/match/board/pieces/pawns_distributor.h"
#include "tests/board/board_test.h"

namespace TandrelRudivirod::Presentation {
namespace {

using testing::ElementsAre;

class Distribution : public test_support::BoardTest {
protected:
    Domain::Providers::PawnElements MakePawn(int zone) {
        auto& object = SceneObject::Create("Pawn");
        Domain::Providers::PawnElements pawn;
        pawn.PawnTransform = &object.Transform();
        pawn.PlayerIndex = zone;
        pawn.StackAmountTmp = &object.Add<engine::TextRenderer>();
        return pawn;
    }
    /// Where the pawns stand, and the numbers that they show. Those that can't be seen are "-".
    std::vector<std::string> Look(const std::vector<Domain::Providers::PawnElements>& pawns) {
        std::vector<std::string> seen;
        for (const auto& pawn : pawns) {
            const float x = pawn.PawnTransform->Position().x;
            seen.push_back(x > 1000 ? "-" : std::to_string(int(std::lround(x))) + pawn.StackAmountTmp->Text());
        }
        return seen;
    }

    BoardItemsOrderingService order;
    PawnsDistributor square{{.area = engine::Rect::FromCenter({500, 100}, {200, 50})}};
};

TEST_F(Distribution, PawnsShareTheirSquareAndStackWhenTheyAreMany) {
    std::vector<Domain::Providers::PawnElements> pawns;
    for (const int zone : {0, 0, 0, 1}) pawns.push_back(MakePawn(zone));
    const std::vector<std::string> expected[] = {
        {"500", "0", "0", "0"}, {"450", "550", "0", "0"}, {"5003", "-", "-", "0"}, {"4503", "-", "-", "5501"}};
    for (std::size_t i = 0; i < pawns.size(); ++i) {
        square.AddPawn(pawns[i]);
        square.AddPawn(pawns[i]);
        square.Redistribute(order);
        EXPECT_EQ(Look(pawns), expected[i]);
    }

    // One that was hidden leaves: it walks from its square, and the stack shrinks.
    square.RemovePawn(pawns[1].PawnTransform.Get());
    EXPECT_THAT(Look(pawns), ElementsAre("4503", "500", "-", "5501"));
    square.Redistribute(order);
    EXPECT_THAT(Look(pawns), ElementsAre("4502", "500", "-", "5501"));
    // The visible one leaves: the other takes its place.
    square.RemovePawn(pawns[0].PawnTransform.Get());
    square.Redistribute(order);
    EXPECT_THAT(Look(pawns), ElementsAre("500", "500", "450", "550"));
}

TEST_F(Distribution, FixedPlacesDependOnHowManyThereAre) {
    PawnsDistributor home({.area = engine::Rect::FromCenter({0, 0}, {8, 8}),
                           .customPositionsGroups = {{3, {{30, 0}, {40, 0}, {50, 0}}}, {2, {{10, 0}, {20, 0}}}},
                           .customLayer = true,
                           .stackSamePlayerFrom = 0});
    std::vector<Domain::Providers::PawnElements> pawns;
    for (int i = 0; i < 4; ++i) {
        pawns.push_back(MakePawn(0));
        pawns.back().SelectedCircle = &pawns.back().PawnTransform->Object().Add<engine::SpriteRenderer>();
    }
    const std::vector<std::string> expected[] = {
        {"0", "0", "0", "0"}, {"10", "20", "0", "0"}, {"30", "40", "50", "0"}, {"30", "40", "50", "0"}};
    for (std::size_t i = 0; i < pawns.size(); ++i) {
        home.AddPawn(pawns[i]);
        home.Redistribute(order);
        EXPECT_EQ(Look(pawns), expected[i]);
    }
    EXPECT_GT(pawns[0].SelectedCircle->SortingOrder(), pawns[2].SelectedCircle->SortingOrder());
    EXPECT_EQ(pawns[0].SelectedCircle->SortingLayer(), "Actors");
}

TEST_F(Distribution, APawnThatDiedLeavesItsPlace) {
    const auto first = MakePawn(0), second = MakePawn(0);
    square.AddPawn(first);
    square.AddPawn(second);
    first.PawnTransform->Object().DestroyNow();
    square.Redistribute(order);
    EXPECT_THAT(Look({second}), ElementsAre("500"));
}

TEST_F(Distribution, TheLowerOnTheScreenTheNearer) {
    const auto low = MakePawn(0), high = MakePawn(0);
    low.PawnTransform->SetPosition({0, -50});
    high.PawnTransform->SetPosition({0, 50});
    order.AddItem(*low.PawnTransform);
    order.AddItem(*high.PawnTransform);
    EXPECT_GT(order.GetSortingOrder(*low.PawnTransform), order.GetSortingOrder(*high.PawnTransform));
    high.PawnTransform->SetPosition({0, -70});
    order.Reorder();
    EXPECT_LT(order.GetSortingOrder(*low.PawnTransform), order.GetSortingOrder(*high.PawnTransform));
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
