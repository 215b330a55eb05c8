/*
 * Runs DeepMerge on parsed JSON and compares the text written back, so a table of cases can cover
 * nested tables, lists, mismatched types and the ways to merge lists. Small option classes change
 * which values are merged and what a copied table starts from.
 */
#include "client/base/util/collections/merge_utils.h"

#include <gtest/gtest.h>

#include "engine/data/json.h"

namespace KestrowLib::MergeUtils {
namespace {

std::string Merge(const std::string& target, const std::string& source, const IMergeOptions& options) {
    return *engine::WriteJson(DeepMerge(*engine::ParseJson(target), *engine::ParseJson(source), options));
}

/// Takes tables as they are.
class WholeTables : public ArrayCombineMergeOptions {
    // Tables no longer count as mergeable, so one from the source replaces its counterpart whole,
    // even inside a list that is merged by index.
    bool IsMergeableObject(const engine::Value& value) const override { return value.IsList(); }
};

TEST(MergeUtils, LaysTheSourceOverTheTarget) {
    const WholeTables wholeTables;
    const struct {
        const char *target, *source, *merged;
        // Cases that name no options use the default ones, which append lists. Combining goes by
        // index instead: [9] over [1,2,3] gives [9,2,3].
        const IMergeOptions& options = DefaultOptions;
    } cases[] = {
        {R"({"a":1,"b":{"x":1}})", R"({"b":{"y":2},"c":3})", R"({"a":1,"b":{"x":1,"y":2},"c":3})"},
        {R"({"a":{"x":1}})", R"({"a":5})", R"({"a":5})"},
        {R"({"a":5})", R"({"a":{"x":1}})", R"({"a":{"x":1}})"},
        {R"({"a":{"x":1}})", R"({"a":[1]})", R"({"a":[1]})"},
        {R"({"a":[1]})", R"({"a":{"x":1}})", R"({"a":{"x":1}})"},
        {R"({"x":1})", "5", R"({"x":1})"},
        {R"({"!a":1,"a":2,"+b":{"x":1}})", R"({"!a":0,"+b":{"y":1}})", R"({"a":2,"+b":{"y":1}})"},
        {"[1,2]", "[3]", "[1,2,3]"},
        {"[1,2]", "[3]", "[3]", ArrayOverrideOptions},
        {"[1,2,3]", "[9]", "[9,2,3]", ArrayCombineOptions},
        {"[1]", "[9,8]", "[9,8]", ArrayCombineOptions},
        {R"([{"a":1}])", R"([{"b":2}])", R"([{"a":1,"b":2}])", ArrayCombineOptions},
        {"[null,5]", "[7,6]", "[7,6]", ArrayCombineOptions},
        {"[1]", "[[2]]", "[[2]]", ArrayCombineOptions},
        {R"({"a":[{"x":1},5],"b":{"x":1}})", R"({"a":[{}],"b":{"y":1}})", R"({"a":[{},5],"b":{"y":1}})", wholeTables},
    };
    for (const auto& [target, source, merged, options] : cases) EXPECT_EQ(Merge(target, source, options), merged);
}

/// Gives each table that the result takes over a mark of its own.
class MarkedCopies : public DefaultMergeOptions {
    // The mark shows in the output which tables were built from a new target instead of being
    // taken over directly.
    engine::Value EmptyTarget(const engine::Value& value) const override {
        return value.IsTable() ? engine::Value(engine::Table{{"copy", true}}) : DefaultMergeOptions::EmptyTarget(value);
    }
};
class Shared : public MarkedCopies {
    // Without cloning, the inherited EmptyTarget has no effect on the table taken over, so no mark
    // appears.
    bool Clone() const override { return false; }
};

TEST(MergeUtils, CopiesWhatItTakesOverAsTheOptionsSay) {
    EXPECT_EQ(Merge("{}", R"({"a":{"b":1},"c":[{}],"d":2})", MarkedCopies()),
              R"({"a":{"copy":true,"b":1},"c":[{"copy":true}],"d":2})");
    EXPECT_EQ(Merge("{}", R"({"a":{"b":1}})", Shared()), R"({"a":{"b":1}})");
}

}  // namespace
}  // namespace KestrowLib::MergeUtils
