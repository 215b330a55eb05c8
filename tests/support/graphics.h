#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "engine/gfx/draw_list.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/image.h"
#include "engine/gfx/shader.h"

namespace test_support {

/// For tests that draw: a screen of 64 × 64 pixels in memory, one for all tests of a suite. Where OpenGL ES 3.0 can't
/// be had they are skipped, with the reason.
class GraphicsTest : public testing::Test {
protected:
    static void SetUpTestSuite();
    static void TearDownTestSuite();
    void SetUp() override;

    /// Draws items with a camera that shows one unit for each pixel, from (0, 0), on black; answers the picture.
    engine::Image Draw(const std::vector<engine::DrawItem>& items);
    std::shared_ptr<const engine::Shader> FindShader(const std::string& name);

    static std::unique_ptr<engine::GraphicsDevice> device;
    static std::string whyNot;
};

/// Red, green and blue of a pixel as 0xRRGGBB.
std::uint32_t PixelAt(const engine::Image& image, int x, int y);

}  // namespace test_support
