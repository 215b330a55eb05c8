#include "client/match/board/pawns/movements.h"

#include <gmock/gmock.h>

#include "engine/scene/scene_object.h"
#include "tests/support/test_application.h"

namespace TandrelRudivirod::Presentation {
namespace {

class Movements : public testing::Test {
protected:
    template <class Way>
    Way& Begin() {
        auto& way = engine::SceneObject::Create("Pawn").Add<Way>();
        way.SetCellDuration(0.1f);
        way.OnStart.AddListener({way, [&] { heard += "start "; }});
        way.OnWayPoint.AddListener({way, [&] { heard += "point "; }});
        way.OnArrive.AddListener({way, [&] { heard += "arrival"; }});
        return way;
    }
    /// The frames until it has arrived.
    int Arrive() {
        int frames = 0;
        app.StepUntil([&] { return ++frames, heard.ends_with("arrival"); });
        return frames;
    }

    test_support::TestApplication app;
    const std::vector<engine::Vec3> path{{10, 0}, {10, 40}, {15, 40}};
    std::string heard;
};

TEST_F(Movements, FollowTheirPathAndRestOnTheWay) {
    auto& slide = Begin<DirectMovement>();
    slide.DoMove(path);
    EXPECT_NEAR(Arrive(), 18, 2);
    EXPECT_EQ(std::exchange(heard, {}), "start point point arrival");
    EXPECT_EQ(slide.Transform().Position(), path.back());

    auto& steps = Begin<StepByStepMovement>();
    steps.DoMove(path);
    EXPECT_NEAR(Arrive(), 18 + 2 * 30, 4);
    EXPECT_EQ(heard, "start point point arrival");
    EXPECT_EQ(steps.Transform().Position(), path.back());
}

TEST_F(Movements, CanBeTakenBackAndMadeAgain) {
    auto& steps = Begin<StepByStepMovement>();
    for (const int frames : {3, 12, 40}) {  // on its way, resting, after a rest
        heard.clear();
        steps.Transform().SetPosition({1, 2});
        steps.DoMove(path);
        app.Step(frames);
        steps.Stop();
        app.Step(60);
        EXPECT_EQ(steps.Transform().Position(), engine::Vec3(1, 2));
        steps.Restart();
        Arrive();
        EXPECT_EQ(steps.Transform().Position(), path.back());
    }
}

TEST_F(Movements, WithoutAWayArriveAtOnce) {
    for (BaseMovement* way : {static_cast<BaseMovement*>(&Begin<DirectMovement>()),
                              static_cast<BaseMovement*>(&Begin<StepByStepMovement>())}) {
        way->DoMove({});
        EXPECT_EQ(std::exchange(heard, {}), "start arrival");
    }
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
