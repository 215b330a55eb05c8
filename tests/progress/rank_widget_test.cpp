#include "client/features/progress/ranking/rank_widget.h"
#include "client/features/progress/ranking/ranking_player_widget.h"

#include <gtest/gtest.h>

#include "engine/render/text_renderer.h"
#include "tests/support/game_screen.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;

TEST(RankingPlayerWidget, OffersWhatFitsWhereTheFriendIs) {
    test_support::GameScreen screen;
    screen.Step();
    SceneObject& object = SceneObject::Create("Row");
    constexpr const char* Offers[] = {"LabelInGame", "ButtonChallenge", "ButtonChangeRoom", "ButtonInvite"};
    for (const char* const part : Offers) SceneObject::Create(part, object);
    auto& place = SceneObject::Create("LabelPosition", object).Add<engine::TextRenderer>();
    auto& row = object.Add<RankingPlayerWidget>();
    Friend one{FriendExtract{.Id = 5, .Nickname = "Ada"}};
    const auto offer = [&](bool online, const engine::GameServerObject& room) {
        one.Online = online;
        one.Room = room;
        row.Init(one, 0, false, 0);
        std::string shown;
        for (const char* const part : Offers)
            if (object.FindChild(part)->IsActive()) shown += part;
        return shown;
    };
    EXPECT_EQ(offer(true, engine::GameServerObject{{"g", true}}), "LabelInGame");
    EXPECT_EQ(offer(true, engine::GameServerObject{{"g", false}}), "ButtonChallenge");
    EXPECT_EQ(offer(true, nullptr), "ButtonChangeRoom");
    EXPECT_EQ(offer(false, nullptr), "ButtonInvite");
    row.Init(one, 0, true, 7);
    EXPECT_EQ(place.Text(), "8");
    EXPECT_FALSE(object.FindChild("ButtonInvite")->IsActive());
}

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
    std::string changes;
    stepper.OnValueChanged += {stepper, [&](std::int64_t before, std::int64_t after) {
                                   changes += std::to_string(before) + ">" + std::to_string(after);
                                   EXPECT_EQ(stepper.GetValue(), before) << "it is told first";
                               }};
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
    EXPECT_EQ(changes, "10>2020>5050>10");
}

}  // namespace
}  // namespace KestrowLib
