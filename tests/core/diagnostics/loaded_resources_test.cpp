#include "client/core/diagnostics/loaded_resources.h"

#include "engine/gfx/texture.h"
#include "tests/support/graphics.h"

namespace KestrowLib {
namespace {

class LoadedResourcesTest : public test_support::GraphicsTest {};

TEST_F(LoadedResourcesTest, ListTheSmallestFirstAndOnlyWhatIsAlive) {
    const auto before = GetLoadedResources({ResourceType::Texture})[0];
    const engine::Texture large("large", engine::TextureFormat::Color, 300, 200);
    const engine::Texture small("small", engine::TextureFormat::Distance, 1, 1);
    engine::Texture("gone", engine::TextureFormat::Color, 10, 10);

    const auto groups = GetLoadedResources({ResourceType::AudioClip, ResourceType::Texture});
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_TRUE(groups[0].resources.empty());
    EXPECT_EQ(groups[1].totalSize, before.totalSize + 240'001);
    ASSERT_EQ(groups[1].resources.size(), before.resources.size() + 2);
    EXPECT_EQ(groups[1].resources[0].ToString(), "small w:1 h:1 f:Distance - Size:1 B Type:Texture");
}

}  // namespace
}  // namespace KestrowLib
