#include "client/screens/legacy_ui/lists/row_container.h"
#include "client/screens/legacy_ui/widgets/button.h"

#include <gmock/gmock.h>

#include "engine/render/sprite_renderer.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

/// Twelve cards in two rows, four of whose columns fit on the screen.
struct Cards {
    Cards() {
        cards = &screen.Add("templates/widgets/list", {}).Add<RowContainer>();
        cards->CellContent = screen.app.Assets().Load<engine::SceneObject>("templates/widgets/button_gold");
        cards->OnCellInit = engine::Delegate<void(engine::SceneObject&, int, int, int)>::Free(
            [this](auto& cell, int column, int row, int i) {
                cell.SetName(std::to_string(i));
                told += std::to_string(column) + std::to_string(row) + " ";
            });
    }
    std::vector<std::string> Names() const {
        std::vector<std::string> names;
        for (const auto& cell : cards->Cells()) names.push_back(cell->Name());
        return names;
    }
    test_support::GameScreen screen;
    engine::Ref<RowContainer> cards;
    std::string told;
};

TEST(RowContainer, FillsColumnAfterColumn) {
    Cards test;
    EXPECT_FALSE(test.cards->BuildGrid(0, 2));
    ASSERT_TRUE(test.cards->BuildGrid(5, 2));
    EXPECT_EQ(test.cards->Columns(), 3);
    EXPECT_EQ(test.told, "00 01 10 11 20 ");
    const auto place = [&](int i) { return test.cards->Cells()[std::size_t(i)]->Transform().Position(); };
    EXPECT_NEAR(place(0).x, place(1).x, 1);
    EXPECT_GT(place(0).y, place(1).y + 50);
    EXPECT_GT(place(2).x, place(0).x + 100);
    ASSERT_TRUE(test.cards->BuildGrid(12, 2));
    test.screen.Step(2);
    EXPECT_TRUE(test.cards->IsCellVisible(4));
    EXPECT_FALSE(test.cards->IsCellVisible(12));
    EXPECT_THAT(test.screen.errors, testing::IsEmpty());
}

/// Far cards are off, which neither moves the others nor makes the way shorter.
TEST(RowContainer, ReachesItsLastCardAndStaysThere) {
    Cards test;
    engine::SceneObject& card = engine::SceneObject::Create("Card");
    engine::SceneObject::Create("MainPanel", card).Add<engine::ShapeRenderer>().SetSize({100, 80});
    test.cards->CellContent = card.shared_from_this();
    const auto cell = [&](int i) -> const engine::SceneObject& { return *test.cards->Cells()[std::size_t(i)]; };
    ASSERT_TRUE(test.cards->BuildGrid(30, 1));
    const float first = cell(0).Transform().Position().x;
    for (const int chosen : {29, 0, 29}) {
        test.cards->SnapTo(chosen);  // the first time right after it was made
        test.screen.Run(0.5);
        EXPECT_NEAR(cell(chosen).Transform().Position().x, chosen ? -first : first, 4);  // each is askew
        EXPECT_TRUE(cell(chosen).FindChild("MainPanel")->IsActive());
        EXPECT_FALSE(cell(29 - chosen).FindChild("MainPanel")->IsActive());
    }
}

TEST(RowContainer, ShowsTheCardsOfAPopupThatSlidesIn) {
    Cards test;
    engine::SceneObject& card = engine::SceneObject::Create("Card");
    engine::SceneObject::Create("MainPanel", card).Add<engine::ShapeRenderer>().SetSize({100, 80});
    test.cards->CellContent = card.shared_from_this();
    engine::Transform& popup = test.cards->Transform();
    popup.SetLocalPosition({2000, 0});
    ASSERT_TRUE(test.cards->BuildGrid(5, 1));
    const engine::SceneObject& panel = *test.cards->Cells().front()->FindChild("MainPanel");
    test.screen.Step(2);
    EXPECT_FALSE(panel.IsActive());
    popup.SetLocalPosition({});
    test.screen.Step();
    EXPECT_TRUE(panel.IsActive());
}

/// Also while they are pressed.
TEST(RowContainer, KeepsItsCardsInSightAndAtTheirSize) {
    Cards test;
    ASSERT_TRUE(test.cards->BuildGrid(4, 2, 0.5f));
    test.screen.Run(0.3);
    int clicks = 0;
    for (const auto& cell : test.cards->Cells()) {
        cell->Get<Button>()->OnTouched += Button::Callback::Free([&](Button&) { ++clicks; });
        test.screen.Tap(*cell);
        EXPECT_NEAR(cell->Transform().LocalScale().x, 0.5f, 1e-3);
    }
    EXPECT_EQ(clicks, 4);
}

TEST(RowContainer, SortsOnceAWhileAfterItWasAsked) {
    Cards test;
    ASSERT_TRUE(test.cards->BuildGrid(3, 1));
    test.cards->SortMethod = [](const auto& a, const auto& b) { return a.Name() > b.Name(); };
    const engine::Vec3 first = test.cards->Cells().front()->Transform().LocalPosition();
    test.cards->SortCells();
    test.screen.Run(1.5);
    test.cards->SortCells();
    EXPECT_THAT(test.Names(), testing::ElementsAre("0", "1", "2"));
    test.screen.Run(0.7);
    EXPECT_THAT(test.Names(), testing::ElementsAre("2", "1", "0"));
    EXPECT_EQ(test.cards->Cells().front()->Transform().LocalPosition(), first);
    test.cards->ResetOrder();
    EXPECT_THAT(test.Names(), testing::ElementsAre("0", "1", "2"));
}

}  // namespace
}  // namespace KestrowLib
