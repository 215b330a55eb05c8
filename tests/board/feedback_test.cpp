#include <numeric>

#include "client/match/board/feedback/board_feedback.h"
#include "client/match/board/input/board_input.h"
#include "client/match/board/pieces/board_piece.h"
#include "engine/render/camera.h"
#include "tests/board/board_test.h"
#include "tests/support/files.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::Signals::Game::EndedTurnSignal;
using Domain::Signals::Game::SelectablePawnsSignal;
using Domain::Signals::Game::SelectedDiceSignal;
using Domain::Signals::Game::SelectedPawnSignal;
using test_support::BoardStage;
using testing::ElementsAre;
using testing::IsEmpty;

Domain::Models::Movement Move(std::vector<int> dice, int to) {
    Domain::Models::Movement movement;
    movement.ValidMove = true;
    movement.RollValues = std::move(dice);
    movement.ToSquare.SquareId = {0, to};
    return movement;
}

struct Listener : virtual engine::Tracked {
    void OnSelectedDice(const SelectedDiceSignal& signal) { dice = signal.DiceValues; }
    std::vector<int> dice;
};

/// A pawn of the local player that can go three, five or eight squares.
class Feedback : public test_support::BoardTest {
protected:
    Feedback() {
        RegisterTypes();
        app.AddAsset("templates/board/movement_indicator.json",
                     test_support::ReadFile("assets/templates/board/movement_indicator.json"));
        app.AddAsset("scenes/feedback.json",
                     R"({"objects": [{"name": "Indicators", "components": [)"
                     R"({"class": "BoardFeedback", "indicator": "templates/board/movement_indicator"}]}]})");
        feedback = app->Scenes().LoadNow("feedback")->Find("Indicators")->Get<BoardFeedback>();
        PutUp(stage);
        stage.Get<ISignalBus>().Subscribe<&Listener::OnSelectedDice>(&listener);

        SelectablePawnsSignal offer;
        offer.DiceRollToMovement = std::make_shared<Domain::Models::DiceRollToMovement>();
        offer.DiceRollToMovement->MovementsByPawns = {
            {.Pawn = {.PawnId = {0, 0}},
             .Movements = {Move({3}, 5), Move({5}, 7), Move({3, 5}, 10), Move({5, 3}, 10), Move({3}, 5)}}};
        stage.Publish(offer);
    }
    void Choose(bool isMandatory = false) {
        SelectedPawnSignal selected;
        selected.PawnId = {0, 0};
        selected.Selected = true;
        selected.Mandatory = isMandatory;
        stage.Publish(selected);
        app.Step(30);
    }
    std::vector<int> Offered() {
        std::vector<int> steps;
        for (const auto* sign : feedback->ShownIndicators()) {
            const auto& dice = sign->DiceValues();
            steps.push_back(std::accumulate(dice.begin(), dice.end(), 0));
        }
        return steps;
    }

    void Touch(engine::Vec3 place) {
        stage.Get<IBoardInput>().Touch(place);
        app.Step(30);
    }

    BoardStage stage;
    BoardFeedback* feedback = nullptr;
    Listener listener;
};

TEST_F(Feedback, OffersOneSignForEachWayToUseTheDice) {
    Choose(true);
    EXPECT_THAT(Offered(), IsEmpty()) << "there is no choice";
    Choose();
    EXPECT_THAT(Offered(), ElementsAre(3, 5, 8, 8));
    const auto signs = feedback->ShownIndicators();
    for (const auto* one : signs)
        for (const auto* other : signs) EXPECT_TRUE(one == other || !one->GetBounds2D().Overlaps(other->GetBounds2D()));

    Touch(signs[1]->Transform().Position() + engine::Vec3{20, 20});
    EXPECT_THAT(listener.dice, ElementsAre(5));
    EXPECT_THAT(Offered(), IsEmpty());

    // It takes a new choice to tap another one.
    listener.dice.clear();
    Touch(signs[0]->Transform().Position());
    EXPECT_THAT(listener.dice, IsEmpty());
    Choose();
    EXPECT_EQ(Offered().size(), 4u);
}

// Its middle lies as far from the sign as touches on the sign may miss.
TEST_F(Feedback, ATouchAnywhereOnALitSquareGoesThere) {
    for (const engine::Vec3 beside : {engine::Vec3{-12, -12}, {12, -12}, {-12, 12}, {12, 12}}) {
        listener.dice.clear();
        stage.Get<IBoardInput>().ResetSelectedObject();
        Choose();
        Touch(stage.Get<Domain::Board::ISquarePositionProvider>().GetBoardPiece({0, 7})->Transform().Position() +
              beside);
        EXPECT_THAT(listener.dice, ElementsAre(5));
    }
}

// One die, as in Ludo: another pawn can still be chosen instead.
TEST_F(Feedback, APawnWithOneWayToGoWaitsForItsSignToBeTapped) {
    SelectablePawnsSignal offer;
    offer.DiceRollToMovement = std::make_shared<Domain::Models::DiceRollToMovement>();
    offer.DiceRollToMovement->MovementsByPawns = {{.Pawn = {.PawnId = {0, 0}}, .Movements = {Move({4}, 6)}},
                                                  {.Pawn = {.PawnId = {1, 0}}, .Movements = {Move({4}, 9)}}};
    stage.Publish(offer);
    Choose();
    app.Step(30);
    EXPECT_THAT(listener.dice, IsEmpty());
    ASSERT_THAT(Offered(), ElementsAre(4));
    Touch(feedback->ShownIndicators().front()->Transform().Position());
    EXPECT_THAT(listener.dice, ElementsAre(4));
}

// The last square but one of an arm, on a screen that lies: below the board there is nothing to see.
TEST_F(Feedback, SignsStayOnTheScreen) {
    auto& eye = SceneObject::Create("Camera");
    eye.SetTag("MainCamera");
    auto& camera = eye.Add<engine::Camera>();
    camera.SetHalfHeight(370);
    SelectablePawnsSignal offer;
    offer.DiceRollToMovement = std::make_shared<Domain::Models::DiceRollToMovement>();
    offer.DiceRollToMovement->MovementsByPawns = {{.Pawn = {.PawnId = {0, 0}}, .Movements = {Move({4}, 12)}}};
    stage.Publish(offer);
    Choose();
    const engine::Rect sign = feedback->ShownIndicators().front()->GetBounds2D(), view = camera.WorldView();
    EXPECT_TRUE(view.Contains(sign.Min()) && view.Contains(sign.Max()));
}

// A square stops being lit at once, whatever else is drawn on it.
TEST_F(Feedback, NoSquareStaysLitWhenABridgeIsMarkedThere) {
    Choose();
    stage.Publish(EndedTurnSignal());
    auto* piece = stage.Get<Domain::Board::ISquarePositionProvider>().GetBoardPiece({0, 5});
    piece->DrawBridgeHighlight(true);
    app.Step(30);
    EXPECT_EQ(piece->Object().FindChild("square_target")->Get<engine::SpriteRenderer>()->Color().a, 0);
    EXPECT_EQ(piece->Object().FindChild("square_bridge")->Get<engine::SpriteRenderer>()->Color().a, 1);
}

TEST_F(Feedback, TheOfferEndsWithTheChoiceTheTurnOrAutoMove) {
    const std::function<void()> ends[] = {
        [&] {
            stage.Get<IBoardInput>().Select(*feedback->ShownIndicators().front());
            stage.Get<IBoardInput>().ResetSelectedObject();
        },
        [&] { stage.Publish(Domain::Signals::Game::PrepareRollDiceSignal()); },
        [&] { stage.Publish(EndedTurnSignal()); },
        [&] { stage.Publish(Domain::Signals::Game::EnterMovementSignal()); },
        [&] { stage.Publish(Domain::Signals::Game::AutoMoveStateStartedSignal()); },
    };
    for (const auto& end : ends) {
        Choose();
        ASSERT_EQ(Offered().size(), 4u);
        const engine::Vec3 place = feedback->ShownIndicators()[2]->Transform().Position();
        end();
        EXPECT_THAT(Offered(), IsEmpty());
        listener.dice.clear();
        Touch(place);
        EXPECT_THAT(listener.dice, IsEmpty());
    }
}

/// A thing on the board that remembers what was done to it.
class Item : public ISelectableItem {
public:
    Item(int priority, std::string group, engine::Vec3 place) : priority_(priority), group_(std::move(group)) {
        center_ = &SceneObject::Create(group_).Transform();
        center_->SetPosition(place);
    }
    std::vector<Ref<engine::Transform>> ClickCenters() const override { return {center_}; }
    int Priority() const override { return priority_; }
    float FirstCenter() const override { return 50; }
    std::string SelectionGroup() const override { return group_; }
    void Select() override { isSelected = true; }
    void Unselect(bool) override { isSelected = false; }

    bool isSelected = false;

private:
    int priority_;
    std::string group_;
    Ref<engine::Transform> center_;
};

TEST_F(Feedback, ATouchTakesTheMostUrgentWithinReachThenTheNearest) {
    Item sign(1, "sign", {0, 30}), left(2, "pawn", {0, 0}), right(2, "pawn", {40, 0});
    BoardInput input;
    int cancels = 0;
    input.CancelPerformed.AddListener({input, [&] { ++cancels; }});
    input.Touch({0, 0});
    input.AddSelectableObjects({&right, &left, &sign});

    input.Touch({5, 0});
    EXPECT_TRUE(sign.isSelected) << "it wins over a nearer pawn";
    input.Touch({25, -25});
    EXPECT_TRUE(right.isSelected && !left.isSelected && sign.isSelected) << "groups don't know one another";
    input.Touch({5, -25});
    EXPECT_TRUE(left.isSelected && !right.isSelected);
    input.Touch({300, 300});
    EXPECT_FALSE(left.isSelected);
    input.Touch({300, 300});
    EXPECT_EQ(cancels, 1);
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
