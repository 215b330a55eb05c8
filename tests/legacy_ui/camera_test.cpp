/*
 * Loads a scene whose camera changes its settings with the shape of the screen, and checks the
 * sizes it reports and its letter boxes, first on a wide screen and then on a high one. The
 * container is pushed before the scene loads and removed at the end, so that it doesn't stay
 * behind for other tests.
 */
#include <gtest/gtest.h>

#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/camera/camera_handler.h"
#include "client/subsystems.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

/// A scene for phones that stand, with letter boxes where the screen is wider than high.
constexpr char Scene[] = R"({"objects": [{"name": "Camera", "tag": "MainCamera", "components": [
    {"class": "Camera"}, {"class": "SpriteCamera"},
    {"class": "CameraMutator", "mutators": [
        {"selector": "ByAspectRatio", "operator": "Greater", "matcher": [1, 1],
         "override": {"autoScaleMode": "FitHeight", "letterBoxMode": "UseLetterBox"}},
        {"selector": "ByAspectRatio", "operator": "LowerOrEquals", "matcher": [1, 1],
         "override": {"autoScaleMode": "FitWidth", "letterBoxMode": "DontUseLetterBox"}}]}]}]})";

TEST(OlderCamera, CoversWhatLiesBesideASceneThatWantsIt) {
    RegisterTypes();
    test_support::TestApplication app;
    app.AddAsset("scenes/older.json", Scene);
    auto& screen = app->Get<engine::Screen>();
    screen.Set(1280, 640, 0);
    using namespace IOC;
    ActiveContainer::Push(std::make_shared<DependencyContainer>(BucketBuilder().Create()));
    ASSERT_TRUE(app->Scenes().Load("older"));
    app.Step(3);

    const auto& handler = *UI::CameraHandler::Instance();
    // Twice as wide as high, so the height is fitted: 1280 units high gives 1280 * 1280 / 640 =
    // 2560 across, of which the scene keeps 720.
    EXPECT_EQ(handler.ScreenSize(), engine::Vec2(2560, 1280));
    EXPECT_EQ(handler.ScreenSizeWithoutBoxes(), engine::Vec2(720, 1280));
    EXPECT_EQ(ScreenUtils::GetScreenRect().width, 720);
    const engine::SceneObject* const left = handler.GetLetterBox(UI::CameraHandler::LetterBox::Left);
    ASSERT_TRUE(left && left->IsActive());
    // Half of 2560 to the left of the centre, at the edge of the screen.
    EXPECT_EQ(left->Transform().Position().x, -1280);

    screen.Set(640, 1280, 0);  // the phone is turned
    app.Step(3);
    EXPECT_FALSE(left->IsActive());
    // Now the width is fitted: 720 * 1280 / 640 = 1440 units high, with no boxes.
    EXPECT_EQ(handler.ScreenSizeWithoutBoxes(), engine::Vec2(720, 1440));
    EXPECT_EQ(app.errors, std::vector<std::string>());
    ActiveContainer::RemoveAll();
}

}  // namespace
}  // namespace KestrowLib
