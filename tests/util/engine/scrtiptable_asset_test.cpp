/*
 * Loads a data asset whose two life cycle hooks throw and checks that the errors are logged while
 * loading and release still succeed. The hooks put the field value into their messages, which
 * shows when they run.
 */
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
    void OnDie() override { throw std::runtime_error(std::to_string(sparks) + " ashes"); }
};

TEST(ScrtiptableAssets, LoadAndEndThoughTheirHooksFail) {
    test_support::TestApplication app;
    // The JSON names its class as text, so the type has to be registered before loading.
    engine::TypeRegistry::Instance().Add(engine::TypeOf<FireParams>());
    app.AddAsset("fire.json", R"({"class": "FireParams", "sparks": 3})");
    auto fire = FireParams::LoadAsset("fire");
    ASSERT_TRUE(fire);
    EXPECT_EQ(fire->sparks, 3);
    const auto failed = testing::HasSubstr("Failed to run LifeCycleMethod");
    // The 3 in the message proves that fields are filled before OnAwake runs.
    EXPECT_THAT(app.errors, testing::Contains(testing::AllOf(failed, testing::HasSubstr("3 sparks"))));
    // Lets go of the asset, which runs OnDie while sparks is still readable.
    fire.reset();
    EXPECT_THAT(app.errors, testing::Contains(testing::AllOf(failed, testing::HasSubstr("3 ashes"))));
    EXPECT_EQ(FireParams::LoadAsset("water"), nullptr);
}

}  // namespace
}  // namespace KestrowLib
