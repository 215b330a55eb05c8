/*
 * Sets a pretended screen size and density and checks what the screen helpers conclude: picture
 * set, device kind, aspect ratio, drag threshold and visible rectangle. The later tests add a
 * camera, since the visible rectangle and the dimming sprite depend on its view. That rectangle is
 * remembered between calls, so a change of letter box has to be announced before it shows.
 */
#include <gtest/gtest.h>

#include "client/base/core/neighbours/legacy_widgets.h"
#include "client/base/util/engine/object_utils.h"
#include "client/base/util/engine/render_utils.h"
#include "client/base/util/engine/screen_utils.h"
#include "engine/gfx/texture.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::Rect;
using engine::SceneObject;

class Screens : public testing::Test {
protected:
    void Use(int width, int height, float density = 0) { app->Get<engine::Screen>().Set(width, height, density); }
    // The tag marks this as the main camera; without any camera GetScreenRect has nothing to
    // measure.
    static engine::Camera& MakeCamera() {
        SceneObject& object = SceneObject::Create("camera");
        object.SetTag("MainCamera");
        return object.Add<engine::Camera>();
    }
    test_support::TestApplication app;
};

TEST_F(Screens, DecideThePicturesByTheirLongestSide) {
    // The second case is 1000 by 10, so neither height nor the shorter side can be what decides.
    // The steps lie between 960 and 1000 and between 1280 and 1600.
    const struct {
        int width, height;
        const char* platform;
        SpriteAtlasQuality quality;
    } cases[] = {{540, 960, "1x", SpriteAtlasQuality::LD},
                 {1000, 10, "2x", SpriteAtlasQuality::LD},
                 {720, 1280, "2x", SpriteAtlasQuality::LD},
                 {900, 1600, "4x", SpriteAtlasQuality::HD}};
    for (const auto& [width, height, platform, quality] : cases) {
        Use(width, height);
        EXPECT_EQ(ScreenUtils::ResolveScreenSpritePlatform(), platform);
        EXPECT_EQ(ScreenUtils::GetPlatformQuality(), quality);
    }
}

TEST_F(Screens, TellTabletsAndShapes) {
    Use(1080, 1920, 420);
    // The diagonal has about 2203 pixels, and 2203 / 420 gives 5.2 inches. With density 0, below,
    // the same resolution counts as a tablet.
    EXPECT_NEAR(ScreenUtils::GetScreenDiagonal(), 5.2, 0.05);
    EXPECT_FALSE(ScreenUtils::IsTabletDevice());
    Use(1080, 1920);
    EXPECT_TRUE(ScreenUtils::IsTabletDevice());

    // Rounded ratios still match. Of the upright shapes, 3 to 4 is known but 9 to 16 (0.5625) is
    // not.
    const std::pair<float, ScreenAspectRatio> shapes[] = {
        {1.7778f, ScreenAspectRatio::Ratio16X9}, {1.6f, ScreenAspectRatio::Ratio16X10},
        {1.5f, ScreenAspectRatio::Ratio3X2},     {1.3333f, ScreenAspectRatio::Ratio4X3},
        {0.75f, ScreenAspectRatio::Ratio3X4},    {0.5625f, ScreenAspectRatio::Unknown}};
    for (const auto& [ratio, shape] : shapes) EXPECT_EQ(ScreenUtils::GetAspectRatio(ratio), shape) << ratio;

    // Density 480 triples the base of 10, while a low or unknown density does not reduce it.
    const std::pair<float, float> thresholds[] = {{480.f, 30.f}, {120.f, 10.f}, {0.f, 10.f}};
    for (const auto& [density, threshold] : thresholds) {
        Use(720, 1280, density);
        EXPECT_EQ(ScreenUtils::GetDragThreshold(10), threshold) << density;
    }
}

/// A screen made for 8 by 8 units.
class SquareScreen : public engine::Component, public IScreenFit {
public:
    Rect NativeScreenExtents() const override { return {-4, -4, 8, 8}; }
    engine::Vec2 TargetResolution() const override { return {800, 800}; }
    LetterBox GetLetterBox() const override { return letterBox; }
    // Public so that the test can switch it while the screen is in use.
    LetterBox letterBox = LetterBox::UseLetterBox;
};

TEST_F(Screens, KnowWhatIsSeenUntilTheLetterBoxChanges) {
    Use(2000, 1000);
    EXPECT_EQ(ScreenUtils::GetScreenRect(), Rect());
    engine::Camera& camera = MakeCamera();
    auto& fit = camera.Object().Add<SquareScreen>();
    // The corner is that of the camera's view, 20 by 10 units around the origin, but the size
    // comes from the native extents. The empty answer from before the camera existed was not kept.
    EXPECT_EQ(ScreenUtils::GetScreenRect(), (Rect{-10, -5, 8, 8}));
    // 800 pixels stand for 8 units, so 400 become 4; the corner of the rectangle is not added.
    EXPECT_EQ(ScreenUtils::TargetResolutionToScreenRectPoint({0, 400}), (engine::Vec2{0, 4}));

    fit.letterBox = IScreenFit::LetterBox::DontOverride;
    camera.Transform().SetPosition({0.1f, 0});
    EXPECT_EQ(ScreenUtils::GetScreenRect(), (Rect{-10, -5, 8, 8})) << "a shaking camera moves nothing";
    // Drops the remembered rectangle. The next call measures the whole view: 10 units high and, at
    // 2000 by 1000, 20 wide.
    ScreenUtils::OnCameraMutatorChanged();
    EXPECT_EQ(ScreenUtils::GetScreenRect().width, 20);
}

TEST_F(Screens, CanBeDimmed) {
    Use(2000, 1000);
    MakeCamera();
    SceneObject& dim = RenderUtils::CreateDim({0, 0, 0, 0.3f}, "Top", true);
    const auto& renderer = *dim.Get<engine::SpriteRenderer>();
    EXPECT_EQ(renderer.Color(), engine::Color::Black());
    // The view of 20 by 10 gets 8 more units on each side.
    EXPECT_EQ(renderer.WorldBounds().size, engine::Vec3(36, 26));
}

TEST_F(Screens, ShowDownloadedPicturesInPlaceOfOthers) {
    auto& renderer = RenderUtils::CreateSpriteFromTexture(
        std::make_shared<engine::Texture>("a", engine::TextureFormat::Color, 30, 20));
    EXPECT_EQ(renderer.WorldBounds().size, engine::Vec3(30, 20));
    RenderUtils::ConvertToQuadMesh(renderer.Object(), true);
    EXPECT_FALSE(renderer.Sprite());
    auto other = std::make_shared<engine::Texture>("b", engine::TextureFormat::Color, 5, 5);
    // Given a renderer, the helper fills that one. The 5 by 5 picture is stretched to the 30 by 20
    // of the picture it replaces.
    RenderUtils::CreateSpriteFromTexture(other, &renderer);
    EXPECT_EQ(renderer.Sprite()->texture, other);
    // Takes the pointer by reference and clears it; the renderer keeps its size even so.
    Utils::Unload(other);
    EXPECT_FALSE(other);
    EXPECT_EQ(renderer.WorldBounds().size, engine::Vec3(30, 20));
}

}  // namespace
}  // namespace KestrowLib
