/*
 * Checks the graphics device against real GL: the size of the picture it draws into, how it
 * reports GL faults, and what happens without a display. The fixture supplies a ready device and a
 * Draw helper. The other two tests use plain TEST because they have to begin without that device.
 */
#include "engine/gfx/graphics_device.h"

#include <GLES3/gl3.h>
#include <SDL_hints.h>

#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/texture.h"
#include "tests/support/console_capture.h"
#include "tests/support/graphics.h"

namespace engine {
namespace {

class GraphicsDeviceTest : public test_support::GraphicsTest {};

TEST_F(GraphicsDeviceTest, FollowsItsSizeAndReportsEachFaultOnce) {
    device->Resize(30, 50);
    const Image picture = Draw({});
    EXPECT_EQ(picture.width, 30);
    EXPECT_EQ(picture.height, 50);
    // The fixture's device is still alive here, so a second one is refused even when it asks for
    // no window.
    EXPECT_THROW(GraphicsDevice second({.headless = true}), GraphicsUnavailableException);

    test_support::ConsoleCapture console;
    for (int frame = 0; frame < 3; ++frame) {
        // No GL capability has this value, so the same invalid enum error is raised in each of the
        // three frames, yet just one line may appear.
        glEnable(0x1234);
        device->Present();
    }
    EXPECT_THAT(console.Lines(), testing::ElementsAre(testing::Field(&test_support::ConsoleCapture::Line::text,
                                                                     testing::HasSubstr("invalid enum"))));
}

TEST(GraphicsDeviceWithoutDisplay, SaysSoOrGoesOnInMemory) {
    // Override priority beats a driver chosen through the environment.
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "dummy", SDL_HINT_OVERRIDE);
    EXPECT_THROW(GraphicsDevice({}), GraphicsUnavailableException);
    test_support::ConsoleCapture console;
    try {
        const GraphicsDevice device({.fallBackToHeadless = true});
        EXPECT_TRUE(device.IsHeadless());
    } catch (const GraphicsUnavailableException& problem) {
        // A machine that can't draw in memory either skips the test instead of failing it.
        GTEST_SKIP() << problem.what();
    }
    EXPECT_EQ(console.Lines().size(), 1u);
}

// Scenes are also stepped by tests and tools that draw nothing.
TEST(GraphicsWithoutDevice, AreOnlyDescribed) {
    const Texture texture("white", TextureFormat::Color, 4, 2);
    // 4 x 2 texels of four bytes each.
    EXPECT_EQ(texture.Bytes(), 32u);
    const Material material(Shader::Compile("#pragma parameter _Color 1 1 0 1\n", "yellow"));
    EXPECT_EQ(material.GetColor(), (Color{1, 1, 0, 1}));
}

}  // namespace
}  // namespace engine
