/*
 * Holds Compress and Decompress against recorded pairs of texts, in both directions, and then
 * gives Decompress input that is cut short, malformed or far too large when unpacked.
 */
#include "client/base/core/extensions/compression_helper.h"

#include <gtest/gtest.h>

#include "engine/data/json.h"
#include "tests/support/files.h"

namespace Kestrow::SDK::Compression {
namespace {

/// Made with the compressor that the other users of these texts have.
engine::ValueList Examples() {
    // A file that does not parse becomes an empty list, which the count in the test turns into a
    // failure instead of a loop that checks nothing.
    const auto json = engine::ParseJson(test_support::ReadFile("tests/core/extensions/data/compressed_texts.json"));
    return json ? *json->If<engine::ValueList>() : engine::ValueList();
}

TEST(CompressionHelper, SpeaksTheFormOfTheOthers) {
    const engine::ValueList examples = Examples();
    ASSERT_EQ(examples.size(), 11u);
    for (const engine::Value& example : examples) {
        const std::string& text = *(*example.If<engine::Table>())["text"].If<std::string>();
        const std::string& compressed = *(*example.If<engine::Table>())["compressed"].If<std::string>();
        EXPECT_EQ(CompressionHelper::Compress(text), compressed);
        EXPECT_EQ(CompressionHelper::Decompress(compressed), text);
    }
}

TEST(CompressionHelper, RefusesWhatIsNoCompressedText) {
    const std::string whole = CompressionHelper::Compress("a text that was cut short on its way, on its way");
    // The longest prefix tried lacks five characters. Adding to length, not subtracting from the
    // unsigned size, avoids wrapping round for a short text.
    for (std::size_t length = 0; length + 4 < whole.size(); ++length)
        EXPECT_FALSE(CompressionHelper::Decompress(whole.substr(0, length)));
    // These just have to return without throwing; their results are left open.
    for (const char* text : {"{\"a\":1}", "IZ\n=", "////", "QQQQQQ"}) CompressionHelper::Decompress(text);
    // A few thousand letters can stand for gigabytes.
    const std::string bomb = CompressionHelper::Compress(std::string((1 << 24) + 1, 'x'));
    // 16,777,217 equal letters, one more than 2^24, shrink to under 30000 characters.
    EXPECT_LT(bomb.size(), 30000u);
    EXPECT_FALSE(CompressionHelper::Decompress(bomb));
}

}  // namespace
}  // namespace Kestrow::SDK::Compression
