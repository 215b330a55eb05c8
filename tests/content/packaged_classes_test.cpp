#include <gmock/gmock.h>

#include <filesystem>

#include "client/subsystems.h"
#include "engine/data/json.h"
#include "engine/types/type.h"
#include "tests/support/files.h"

namespace engine {
namespace {

void CollectUnknown(const Value& value, std::set<std::string>& unknown) {
    if (const auto* table = value.If<Table>()) {
        const auto* name = (*table)["class"].If<std::string>();
        if (name && !TypeRegistry::Instance().Find(*name)) unknown.insert(*name);
        for (const auto& [key, inner] : *table) CollectUnknown(inner, unknown);
    } else if (const auto* list = value.If<ValueList>()) {
        for (const Value& inner : *list) CollectUnknown(inner, unknown);
    }
}

/// Two classes of one name make it mean neither.
TEST(PackagedFiles, NameOnlyClassesThatExist) {
    RegisterTypes();
    for (const auto& entry : std::filesystem::recursive_directory_iterator("assets")) {
        if (entry.path().extension() != ".json") continue;
        const auto parsed = ParseJson(test_support::ReadFile(entry.path()));
        ASSERT_TRUE(parsed) << entry.path();
        std::set<std::string> unknown;
        CollectUnknown(*parsed, unknown);
        EXPECT_THAT(unknown, testing::IsEmpty()) << entry.path();
    }
}

}  // namespace
}  // namespace engine
