/*
 * Checks the listing of textures and sounds in memory: groups come in the order of the requested
 * types, and within the texture group the smallest one comes first.
 */
#include "client/base/core/diagnostics/loaded_resources.h"

#include <SDL_stdinc.h>

#include "engine/audio/audio_clip.h"
#include "engine/files/files.h"
#include "engine/gfx/texture.h"
#include "tests/support/graphics.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

class LoadedResourcesTest : public test_support::GraphicsTest {
protected:
    test_support::TestApplication application;
};

TEST_F(LoadedResourcesTest, ListTheSmallestFirstAndOnlyWhatIsAlive) {
    // Textures may exist before the test makes its own, so the later checks count from here.
    const auto before = GetLoadedResources({ResourceType::Texture})[0];
    const engine::Texture large("large", engine::TextureFormat::Color, 300, 200);
    const engine::Texture small("small", engine::TextureFormat::Distance, 1, 1);
    // This temporary dies at the end of its statement and must not be counted.
    engine::Texture("gone", engine::TextureFormat::Color, 10, 10);

    const auto groups = GetLoadedResources({ResourceType::AudioClip, ResourceType::Texture});
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_TRUE(groups[0].resources.empty());
    // 300 * 200 pixels at 4 bytes are 240000, and the 1 * 1 distance texture adds 1 byte.
    EXPECT_EQ(groups[1].totalSize, before.totalSize + 240'001);
    ASSERT_EQ(groups[1].resources.size(), before.resources.size() + 2);
    EXPECT_EQ(groups[1].resources[0].ToString(), "small w:1 h:1 f:Distance - Size:1 B Type:Texture");
}

TEST_F(LoadedResourcesTest, ListTheSoundsInMemory) {
    const auto clip =
        engine::AudioClip::Decode("dice_roll", engine::ReadWholeFile("assets/rudivirod/Audio/dice_roll.ogg").value());
    const auto sounds = GetLoadedResources({ResourceType::AudioClip})[0];
    ASSERT_EQ(sounds.resources.size(), 1u);
    EXPECT_TRUE(sounds.resources[0].ToString().starts_with("dice_roll l:0.73"));
    // A clip of about 0.73 seconds takes some 64400 bytes at 88200 a second, with 2 bytes left for
    // rounding.
    EXPECT_NEAR(double(sounds.totalSize), clip->Length() * 88'200, 2);
}

}  // namespace
}  // namespace KestrowLib
