#include "client/board/pieces/board_items_ordering_service.h"
#include "client/board/pieces/pawns_distributor.h"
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
    PawnsDistributor square{engine::Rect::FromCenter({500, 100}, {200, 50}), {}, 3};
};

TEST_F(Distribution, PawnsShareTheirSquareAndStackWhenTheyAreMany) {
    std::vector<Domain::Providers::PawnElements> pawns;
    for (const int zone : {0, 0, 0, 1}) pawns.push_back(MakePawn(zone));
    const std::vector<std::string> expected[] = {
        {"500", "0", "0", "0"}, {"450", "550", "0", "0"}, {"5003", "-", "-", "0"}, {"4503", "-", "-", "550"}};
    for (std::size_t i = 0; i < pawns.size(); ++i) {
        square.AddPawn(pawns[i]);
        square.AddPawn(pawns[i]);
        square.Redistribute(order);
        EXPECT_EQ(Look(pawns), expected[i]);
    }

    // One that was hidden leaves: it walks from its square, and the stack shrinks.
    square.RemovePawn(pawns[1].PawnTransform.Get());
    EXPECT_THAT(Look(pawns), ElementsAre("4503", "500", "-", "550"));
    square.Redistribute(order);
    EXPECT_THAT(Look(pawns), ElementsAre("4502", "500", "-", "550"));
    // The visible one leaves: the other takes its place.
    square.RemovePawn(pawns[0].PawnTransform.Get());
    square.Redistribute(order);
    EXPECT_THAT(Look(pawns), ElementsAre("450", "500", "450", "550"));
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
