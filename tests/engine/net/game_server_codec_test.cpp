/*
 * Checks that the codec reads back what it writes and turns down whatever goes beyond its rules.
 * The Encode helper returns the codec's output buffer, so that it can go straight into Decode.
 * Refusal shows in two ways: encoding throws EngineException, while decoding gives an empty
 * result. The last test feeds damaged messages to three readers and looks at how many get through.
 */
#include "engine/net/game_server_codec.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/base/errors.h"
#include "tests/support/wire_fuzz.h"

namespace engine {
namespace {

using Bytes = std::vector<std::uint8_t>;

Bytes Encode(const GameServerObject& object) {
    Bytes bytes;
    GameServerCodec::Encode(object, bytes);
    return bytes;
}

GameServerObject Nest(int levels) {
    GameServerObject object;
    // Starts at 1 because the innermost empty object is a level too: Nest(1) is {} and Nest(3) is
    // {"o": {"o": {}}}.
    for (int i = 1; i < levels; ++i) object = GameServerObject{{"o", object}};
    return object;
}

TEST(GameServerCodec, KeepsEveryTypeAndTheOrder) {
    const auto object = test_support::SampleObject();
    const auto decoded = GameServerCodec::Decode(Encode(object));
    ASSERT_TRUE(decoded);
    EXPECT_EQ(*decoded, object);
    EXPECT_EQ(decoded->Dump(), object.Dump());
    // Every kind of value is in the sample.
    std::set<GameServerValue::Kind> kinds;
    // Counting distinct kinds works as long as Object is the last one and the numbers run from 0
    // without gaps; a kind added after it and left out of the sample would go unnoticed.
    for (const auto& entry : object) kinds.insert(entry.value.GetKind());
    EXPECT_EQ(kinds.size(), std::size_t(GameServerValue::Kind::Object) + 1);
}

TEST(GameServerCodec, RefusesWhatIsNotExactlyOneObject) {
    const std::uint8_t boolKind = 1, intKind = 4, textKind = 8, intsKind = 12, arrayKind = 17;
    const std::pair<const char*, Bytes> cases[] = {
        {"nothing", {}},
        {"fewer entries than counted", {2, 1, 'a', 0}},
        {"bytes left over", {0, 0}},
        {"an unknown kind", {1, 1, 'a', 19}},
        {"a bool that is neither", {1, 1, 'a', boolKind, 2}},
        {"half a number", {1, 1, 'a', intKind, 1, 2}},
        {"a text longer than the rest", {1, 1, 'a', textKind, 200, 1, 'x'}},
        {"a typed array larger than the rest", {1, 1, 'a', intsKind, 0xFF, 0xFF, 0xFF, 0xFF, 0x07}},
        {"an endless count", {1, 1, 'a', arrayKind, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 1}},
        {"the same key twice", {2, 1, 'a', 0, 1, 'a', 0}},
    };
    for (const auto& [name, bytes] : cases) EXPECT_FALSE(GameServerCodec::Decode(bytes)) << name;
}

TEST(GameServerCodec, HasTheSameLimitsOnBothSides) {
    EXPECT_TRUE(GameServerCodec::Decode(Encode(Nest(GameServerCodec::MaxDepth))));
    EXPECT_THROW(Encode(Nest(GameServerCodec::MaxDepth + 1)), EngineException);
    // The list takes a place in the count beside its strings, so MaxValues - 1 strings just fit
    // and one more throws.
    const GameServerObject most{{"a", std::vector<std::string>(GameServerCodec::MaxValues - 1)}};
    EXPECT_TRUE(GameServerCodec::Decode(Encode(most)));
    EXPECT_THROW(Encode({{"a", std::vector<std::string>(GameServerCodec::MaxValues)}}), EngineException);

    // The same made by hand: an object in an object, one level too many.
    Bytes deep;
    // Encode would throw at this depth, so the bytes are put together here. Each round opens one
    // object around the next and the final 0 is an empty one, which makes MaxDepth + 1 levels.
    for (int i = 0; i < GameServerCodec::MaxDepth; ++i) deep.insert(deep.end(), {1, 0, 18});
    deep.push_back(0);
    EXPECT_FALSE(GameServerCodec::Decode(deep));
    // A typed array of numbers is one value, however long.
    EXPECT_TRUE(GameServerCodec::Decode(Encode({{"a", Bytes(GameServerCodec::MaxValues * 2)}})));
}

TEST(GameServerWire, SurvivesDamagedMessages) {
    const std::pair<test_support::WireReader, int> cases[] = {
        {test_support::DecodeMessage, 20'000},
        {test_support::ReceiveAsClient, 2'000},
        {test_support::ReceiveAsServer, 2'000},
    };
    // Both counts must pass a twentieth of the steps: more than 1,000 of 20,000, or more than 100
    // of 2,000.
    for (const auto& [reader, steps] : cases) {
        test_support::WireFuzzer fuzzer(reader, 1);
        for (int i = 0; i < steps; ++i) fuzzer.Step();
        // Neither all too broken to get anywhere nor hardly damaged.
        EXPECT_GT(fuzzer.Accepted(), steps / 20);
        EXPECT_GT(fuzzer.Refused(), steps / 20);
    }
}

}  // namespace
}  // namespace engine
