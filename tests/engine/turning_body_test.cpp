#include "engine/anim/turning_body.h"

#include <gmock/gmock.h>

#include "tests/support/allocations.h"
#include "tests/support/test_application.h"

namespace engine {
namespace {

using testing::ElementsAre;

class TurningBodies : public testing::Test {
protected:
    test_support::TestApplication app;
    TurningBody& body = SceneObject::Create("wheel").Add<TurningBody>();
};

TEST_F(TurningBodies, PassEachPinOnceAndInOrder) {
    std::vector<int> passed;
    body.SetPins({0, 90, 180, 270});
    body.SetPointer(45);
    body.OnPinPassed(Delegate<void(int)>::Free([&](int pin) { passed.push_back(pin); }));
    body.Turn(200);  // what stood to the right of the pointer comes first
    EXPECT_THAT(std::exchange(passed, {}), ElementsAre(0, 3));
    body.Turn(-200);
    EXPECT_THAT(std::exchange(passed, {}), ElementsAre(3, 0));
    body.Turn(-360);
    EXPECT_THAT(std::exchange(passed, {}), ElementsAre(1, 2, 3, 0));
    body.SetAngle(0);
    EXPECT_TRUE(passed.empty());

    // However long a frame is: a thousand turns in steps that never meet a pin exactly.
    int count = 0;
    body.OnPinPassed(Delegate<void(int)>::Free([&](int) { ++count; }));
    for (int i = 0; i < 3600; ++i) body.Turn(i % 2 ? 199.9 : 0.1);
    EXPECT_EQ(count, 4000);
}

TEST_F(TurningBodies, SlowDownAlikeAtEveryFrameRate) {
    for (const int frameRate : {10, 60, 144}) {
        body.SetAngle(0);
        body.SetSpeed(-380);
        body.SetDrag(0.5f);
        app.Step(2 * frameRate, 1.0 / frameRate);
        EXPECT_NEAR(body.Speed(), -380 * std::exp(-1), 0.1) << frameRate;
        EXPECT_NEAR(body.Angle(), -380 * 2 * (1 - std::exp(-1)), 0.1) << frameRate;
        EXPECT_NEAR(body.Transform().LocalRotation().Euler().z, 720 + body.Angle(), 0.1) << frameRate;
    }
    app.Step(60 * 20);
    EXPECT_EQ(body.Speed(), 0);
}

TEST_F(TurningBodies, AFlipperSwingsToItsLimitAndBack) {
    body.SetLimits({0, 60});
    body.OnLimit({body, [this](float speed) {
                      if (speed > 0) body.SetSpeed(-200);
                  }});
    body.SetSpeed(600);
    app.Step(6, 0.02);
    EXPECT_EQ(body.Angle(), 60);
    app.Step(5, 0.02);
    EXPECT_NEAR(body.Angle(), 40, 0.1);
    app.Step(100, 0.02);
    EXPECT_EQ(body.Angle(), 0);
    EXPECT_EQ(body.Speed(), 0);
}

TEST_F(TurningBodies, AskForNoMemoryWhileTheyTurn) {
    int passed = 0;
    body.SetPins({0, 30, 60, 90, 120, 150, 180, 210, 240, 270, 300, 330});
    body.OnPinPassed(Delegate<void(int)>::Free([&](int) { ++passed; }));
    body.SetSpeed(840);
    app.Step(60);
    const auto before = test_support::AllocationCount();
    app.Step(600);
    EXPECT_EQ(test_support::AllocationCount(), before);
    EXPECT_GT(passed, 300);
}

}  // namespace
}  // namespace engine
