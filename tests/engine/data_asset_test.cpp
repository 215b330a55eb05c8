/*
 * Loads data assets from JSON through a test application and checks the objects made and the
 * errors reported. The "class" entry of a file picks a registered type, whose Describe ties JSON
 * names to members; a field that refers to another asset loads that one too.
 */
#include "engine/assets/data_asset.h"

#include <gtest/gtest.h>

#include "tests/support/test_application.h"

namespace engine {
namespace {

struct PetAsset : DataAsset {
    static void Describe(ClassBuilder<PetAsset>& type) {
        // The JSON name "friend" is a C++ keyword, so the member behind it has another name.
        type.Base<DataAsset>().Field("speed", &PetAsset::speed).Field("friend", &PetAsset::companion);
    }
    float speed = 1;
    std::shared_ptr<PetAsset> companion;
};

TEST(DataAsset, IsReadFromItsFileAndShared) {
    test_support::TestApplication application;
    // Registration has to come before Load, which looks up the "class" text among the registered
    // types.
    TypeRegistry::Instance().Add(TypeOf<PetAsset>());
    application.AddAsset("pets/cat.json", R"({"class": "PetAsset", "speed": 3, "friend": "pets/dog"})");
    application.AddAsset("pets/dog.json", R"({"class": "PetAsset"})");

    const auto cat = application->Assets().Load<PetAsset>("pets/cat");
    ASSERT_TRUE(cat);
    EXPECT_EQ(cat->Name(), "cat");
    EXPECT_EQ(cat->speed, 3);
    // Loading the dog by its own path must give the very object the cat refers to, not a second
    // copy.
    EXPECT_EQ(cat->companion, application->Assets().Load<PetAsset>("pets/dog"));
    EXPECT_EQ(application.errors, std::vector<std::string>());
}

TEST(DataAsset, AWrongFileGivesOneClearLine) {
    test_support::TestApplication application;
    TypeRegistry::Instance().Add(TypeOf<PetAsset>());
    const struct {
        const char *text, *line;
    } cases[] = {
        {"{}", "x.json: expected {\"class\": …}"},
        {R"({"class": "Pt"})", "x.json: there is no data asset class 'Pt'"},
        {R"({"class": "PetAsset", "size": 1})", "x.json.size: 'PetAsset' has no such field"},
        {R"({"class": "PetAsset", "friend": "x"})", "'x' can't be loaded: it is part of itself"},
    };
    for (const auto& [text, line] : cases) {
        // The rounds reuse one application and one asset name, so old errors are cleared and the
        // file is replaced before loading again.
        application.errors.clear();
        application.AddAsset("x.json", text);
        application->Assets().Load<PetAsset>("x");
        ASSERT_FALSE(application.errors.empty());
        EXPECT_EQ(application.errors[0], line);
    }
}

}  // namespace
}  // namespace engine
