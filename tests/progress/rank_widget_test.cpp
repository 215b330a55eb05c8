#include "client/features/progress/ranking/rank_widget.h"

#include <gtest/gtest.h>

#include "engine/render/text_renderer.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;

TEST(RankWidget, StepsThroughItsValuesAndMayBeRefused) {
    test_support::GameScreen screen;
    screen.Step();
    SceneObject& object = SceneObject::Create("Stepper");
    const Button& left = SceneObject::Create("ButtonLeft", object).Add<Button>();
    const Button& right = SceneObject::Create("ButtonRight", object).Add<Button>();
    const auto& label = SceneObject::Create("LabelValue", object).Add<engine::TextRenderer>();
    auto& stepper = object.Add<RankWidget>();
    stepper.MaxValue = 2;
    stepper.ValuesArray = {10, 20, 50};
    screen.Step();
    EXPECT_TRUE(left.Disabled());
    stepper.OnRightButtonClicked();
    EXPECT_EQ(label.Text(), "20");
    EXPECT_FALSE(left.Disabled());

    stepper.OnPreValueChanged = engine::Delegate<bool(std::int64_t, std::int64_t)>::Free(
        [](std::int64_t, std::int64_t after) { return after != 50; });
    stepper.OnRightButtonClicked();
    EXPECT_EQ(stepper.GetValue(), 20);
    EXPECT_EQ(label.Text(), "20");

    stepper.OnPreValueChanged = {};
    stepper.OnRightButtonClicked();
    EXPECT_EQ(stepper.GetValue(), 50);
    EXPECT_TRUE(right.Disabled());
    stepper.OnRightButtonClicked();
    EXPECT_EQ(stepper.GetValue(), 10) << "it begins again";
    EXPECT_EQ(stepper.GetRealValue(-1), -1);
}

}  // namespace
}  // namespace KestrowLib
