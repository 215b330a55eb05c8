/*
 * Checks that FormatJson indents by four spaces and leaves punctuation and escaped quotes inside
 * strings alone.
 */
#include "client/base/util/json/json_utils.h"

#include <gtest/gtest.h>

TEST(JsonUtils, FormatsForReading) {
    EXPECT_EQ(JsonUtils::FormatJson(R"({"a":[1,2]})"), "{\n    \"a\": [\n        1,\n        2\n    ]\n}");
    const std::string quoted = R"("x:,[\"{\\")";
    EXPECT_EQ(JsonUtils::FormatJson("[" + quoted + "]"), "[\n    " + quoted + "\n]");
}
