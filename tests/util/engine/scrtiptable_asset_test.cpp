#include "client/base/util/engine/scrtiptable_asset.h"

#include <gmock/gmock.h>

#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

class FireParams : public ScrtiptableAsset<FireParams> {
public:
    static void Describe(engine::ClassBuilder<FireParams>& type) {
        type.Base<engine::DataAsset>().Field("sparks", &FireParams::sparks);
    }
    int sparks = 0;

protected:
    void OnAwake() override { throw std::runtime_error(std::to_string(sparks) + " sparks"); }
};

TEST(ScrtiptableAssets, LoadThoughTheirHookFails) {
    test_support::TestApplication app;
    engine::TypeRegistry::Instance().Add(engine::TypeOf<FireParams>());
    app.AddAsset("fire.json", R"({"class": "FireParams", "sparks": 3})");
    const auto fire = FireParams::LoadAsset("fire");
    ASSERT_TRUE(fire);
    EXPECT_EQ(fire->sparks, 3);
    EXPECT_THAT(app.errors, testing::Contains(testing::HasSubstr("Failed to run LifeCycleMethod")));
    EXPECT_EQ(FireParams::LoadAsset("water"), nullptr);
}

}  // namespace
}  // namespace KestrowLib
