/*
 * Gives all tests of a suite one shared headless device and turns what it draws into values that
 * can be compared. SetUpTestSuite makes the device or keeps the reason why there is none; SetUp
 * then skips each test with that reason. Draw runs a whole frame for each call.
 */
#include "tests/support/graphics.h"

/// Graphics drivers keep a few things until the program ends. While they stay loaded, the leak check sees that somebody
/// still holds those.
extern "C" int dlclose(void*) { return 0; }

namespace test_support {

using engine::DrawItem;
using engine::GraphicsDevice;
using engine::Image;

std::unique_ptr<GraphicsDevice> GraphicsTest::device;
std::string GraphicsTest::whyNot;

void GraphicsTest::SetUpTestSuite() {
    try {
        device = std::make_unique<GraphicsDevice>(
            engine::GraphicsOptions{.title = "Test", .width = 64, .height = 64, .headless = true});
    } catch (const engine::GraphicsUnavailableException& problem) {
        whyNot = problem.what();
    }
}

void GraphicsTest::TearDownTestSuite() { device.reset(); }

void GraphicsTest::SetUp() {
    if (!device) GTEST_SKIP() << whyNot;
}

Image GraphicsTest::Draw(const std::vector<DrawItem>& items) {
    engine::DrawList list(*device);
    list.Begin(
        {.world = {0, 0, float(device->Width()), float(device->Height())}, .background = engine::Color::Black()});
    for (const DrawItem& item : items) list.Draw(item);
    list.End();
    // Taken before Present, so that the picture holds the frame just drawn.
    Image picture = device->Capture();
    device->Present();
    return picture;
}

std::shared_ptr<const engine::Shader> GraphicsTest::FindShader(const std::string& name) {
    return engine::ShaderLibrary("assets/shaders").Find(name);
}

std::uint32_t PixelAt(const Image& image, int x, int y) {
    const std::uint8_t* pixel = image.At(x, y);
    // The bytes 255, 128, 0 give 0xFF8000; a fourth byte isn't looked at.
    return std::uint32_t(pixel[0]) << 16 | std::uint32_t(pixel[1]) << 8 | pixel[2];
}

}  // namespace test_support
