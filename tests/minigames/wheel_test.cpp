#include <gtest/gtest.h>

#include "client/features/rewards/wheel/daily_bonus_roulette.h"
#include "client/subsystems.h"
#include "tests/support/allocations.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::SceneObject;

/// Twelve fields, with a pin at the end of each.
class Wheel : public testing::Test {
protected:
    Wheel() : wheel(Build()) {
        app->Assets().SetLoader<const engine::Sprite>(
            [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
        app.Step(2);
        wheel.OnSliceSelected.AddListener({owner, [this](RouletteSlice* slice) { selected = slice->SliceId(); }});
        wheel.OnSpinMax.AddListener({owner, [this] { ++fullSpeeds; }});
    }
    ~Wheel() override { EXPECT_EQ(app.errors, std::vector<std::string>()); }

    static DailyBonusRoulette& Build() {
        RegisterTypes();
        constexpr int Fields = 12;
        SceneObject& object = SceneObject::Create("Wheel");
        SceneObject& body = SceneObject::Create("RouletteBody", object);
        for (int i = 0; i < Fields; ++i) {
            SceneObject& slice = SceneObject::Create("Slice", body);
            slice.Transform().SetAngle(-360.f / Fields * float(i));
            slice.Add<DailyBonusRouletteSlice>();
            SceneObject& knob = SceneObject::Create("Knob" + std::to_string(i), slice);
            knob.Transform().SetLocalPosition({76.9f, 286.9f, 0});
        }
        SceneObject::Create("RouletteFlipper", object).Add<RouletteFlipper>();
        return object.Add<DailyBonusRoulette>();
    }
    bool Stops() {
        return app.StepUntil([this] { return !wheel.IsPlaying(); }, 60 * 60);
    }
    float PointerAngle() { return std::remainder(wheel.Flipper()->Transform().LocalRotation().Euler().z, 360.f); }

    engine::Tracked owner;
    test_support::TestApplication app;
    DailyBonusRoulette& wheel;
    int selected = -1, fullSpeeds = 0;
};

TEST_F(Wheel, StopsWhereItHasToWithEveryPower) {
    for (int slice = 0; slice < wheel.Slices(); ++slice) {
        wheel.Spin(1 + slice * 10 / wheel.Slices(), 0.5f);
        app.Step(slice % 2 ? 120 : 5);  // the answer comes while it gathers speed, or later
        wheel.StopAt(slice);
        wheel.StopAt(wheel.Slices());                // there is no such field
        wheel.StopAt((slice + 3) % wheel.Slices());  // too late
        ASSERT_TRUE(Stops());
        EXPECT_EQ(selected, slice);
        EXPECT_LT(std::abs(wheel.SliceAngle(slice)), 9) << "too near to a pin";
        app.Step(60);
        EXPECT_EQ(PointerAngle(), 0) << "the pointer rests again";
    }
    EXPECT_EQ(fullSpeeds, wheel.Slices() / 2) << "it slows down from there at once";
}

TEST_F(Wheel, TurnsWithoutAPrizeForThoseWhoOnlyLook) {
    wheel.FakeSpin();
    EXPECT_TRUE(wheel.IsPlaying());
    ASSERT_TRUE(Stops());
    EXPECT_GE(selected, 0);
    for (const bool isShown : {true, false}) {
        wheel.TogglePositions();
        EXPECT_EQ(wheel.IsShowingPositions(), isShown);
    }
}

TEST_F(Wheel, GathersSpeedAndLosesItWithoutAJerk) {
    wheel.Spin(7, 2);
    float last = 0, most = 0;
    while (wheel.IsPlaying()) {
        if (fullSpeeds == 1) wheel.StopAt(3);
        const float before = wheel.SliceAngle(0);
        app.Step();
        if (!wheel.IsPlaying()) break;
        EXPECT_NE(wheel.SliceAngle(0), before) << "it stands still for a frame";
        EXPECT_LT(std::abs(wheel.Velocity() - last), 60) << "from one frame to the next, in degrees a second";
        most = std::max(most, last = wheel.Velocity());
    }
    EXPECT_GT(most, 500);
}

TEST_F(Wheel, AsksForNoMemoryWhileItTurns) {
    wheel.Spin(5, 0.5f);
    app.Step(120);
    const std::uint64_t before = test_support::AllocationCount();
    app.Step(120);
    EXPECT_EQ(test_support::AllocationCount() - before, 0u);
}

TEST_F(Wheel, PutsTheBestPrizesOfAPaidWheelWhereTheyStandOut) {
    const auto prize = [](int id, const char* kind, int value) {
        return BenefitWrapper::CreateOrEmpty(engine::Table{{"id", id}, {"description", kind}, {"value", value}});
    };
    DailyBonusRoulette::Prizes prizes;
    for (int i = 0; i < 12; ++i) prizes.push_back(prize(i, "lobby.credits", 9'999));
    prizes[3] = prize(3, "lobby.coins", 100);
    prizes[5] = prize(5, "lobby.coins", 500);
    prizes[9] = prize(9, "lobby.coins", 300);
    const auto order = [](const DailyBonusRoulette::Prizes& all) {
        std::vector<int> ids;
        for (const auto& each : all) ids.push_back(each.Id);
        return ids;
    };
    EXPECT_EQ(order(wheel.SetBenefits(prizes, false)), (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}));
    EXPECT_EQ(order(wheel.SetBenefits(prizes, true)), (std::vector{5, 1, 2, 3, 4, 0, 9, 7, 8, 6, 10, 11}));
    EXPECT_EQ(wheel.Slice(0)->GetLabelText(), "500");
}

TEST_F(Wheel, ShowsAsManyPrizesAsThereAre) {
    for (const int count : {5, 14}) {
        DailyBonusRoulette::Prizes prizes;
        for (int i = 0; i < count; ++i)
            prizes.push_back(BenefitWrapper::CreateOrEmpty(
                engine::Table{{"id", i}, {"description", "lobby.coins"}, {"value", 100 + i}}));
        wheel.SetBenefits(prizes, false);
        for (int i = 0; i < wheel.Slices(); ++i)
            EXPECT_EQ(wheel.Slice(i)->GetLabelText(), std::to_string(100 + i % count)) << count;
        wheel.SpinRandom(1, 2);
        wheel.StopAtPrize(count - 1);
        app.Step(1500, 0.02);
        EXPECT_FALSE(wheel.IsPlaying());
        EXPECT_EQ(wheel.Slice(wheel.CurrentSlice()->SliceId())->GetLabelText(), std::to_string(100 + count - 1));
    }
}

}  // namespace
}  // namespace KestrowLib
