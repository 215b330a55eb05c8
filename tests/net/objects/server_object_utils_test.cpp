#include "client/servers/net/objects/server_object_utils.h"

#include <gtest/gtest.h>

#include "client/servers/net/objects/server_object_helpers.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using Reads = ServerObjectUtils;

constexpr std::int64_t TooWide = std::int64_t(1) << 40;

TEST(ServerObjectUtils, ReadsNumbersOfOtherWidths) {
    const GameServerObject stored({{"byte", std::uint8_t(7)},
                                   {"short", std::int16_t(8)},
                                   {"int", -1},
                                   {"long", std::int64_t(200)},
                                   {"float", 0.5f},
                                   {"double", 0.1},
                                   {"text", "12"},
                                   {"null", nullptr}});
    EXPECT_EQ(Reads::GetInt(stored, "byte", 0), 7);
    EXPECT_EQ(Reads::GetInt(stored, "long", 0), 200);
    EXPECT_EQ(Reads::GetInt(stored, "text", 5), 5);
    EXPECT_EQ(Reads::GetInt(stored, "missing", std::nullopt), 0);
    EXPECT_EQ(Reads::GetLong(stored, "int", 0), -1);
    EXPECT_EQ(Reads::GetLong(stored, "short", 5), 5);
    EXPECT_EQ(Reads::GetByte(stored, "long", 0), 200);
    EXPECT_EQ(Reads::GetShort(stored, "int", 5), 5);
    EXPECT_TRUE(Reads::GetBool(stored, "int", false));
    EXPECT_EQ(Reads::GetDouble(stored, "float", 0), 0.5);
    EXPECT_EQ(Reads::GetFloat(stored, "double", 0), 0.1f);
    EXPECT_EQ(Reads::GetString(stored, "int", "none"), "none");
    EXPECT_EQ(Reads::GetString(stored, "null", "none"), "none");
}

TEST(ServerObjectUtils, RefusesToCutNumbersOff) {
    const GameServerObject stored({{"int", 300}, {"negative", -1}, {"long", TooWide}});
    EXPECT_THROW(Reads::GetByte(stored, "int", 0), std::overflow_error);
    EXPECT_THROW(Reads::GetByte(stored, "negative", 0), std::overflow_error);
    EXPECT_THROW(Reads::GetInt(stored, "long", 0), std::overflow_error);
    EXPECT_THROW(Reads::GetInt(GameServerArray::Of(TooWide), 0, 0), std::overflow_error);
}

TEST(ServerObjectUtils, ReadsArraysByIndex) {
    const auto stored = GameServerArray::Of(std::int64_t(12), std::uint8_t(9), GameServerArray::Of("inner"));
    EXPECT_EQ(Reads::GetInt(stored, 0, -1), 12);
    EXPECT_EQ(Reads::GetInt(stored, 1, -1), 9);
    EXPECT_EQ(Reads::GetInt(stored, 5, -1), -1);
    EXPECT_EQ(Reads::GetString(Reads::GetArray(stored, 2, nullptr), 0, ""), "inner");
}

TEST(ServerObjectUtils, TellsTypedArraysFromOthers) {
    const std::vector<std::int32_t> numbers{1, 2};
    const GameServerObject stored({{"typed", numbers}, {"mixed", GameServerArray::Of(1, 2)}});
    EXPECT_EQ(Reads::GetIntArray(stored, "typed", {}), numbers);
    EXPECT_TRUE(Reads::GetIntArray(stored, "mixed", {}).empty());
    EXPECT_FALSE(Reads::GetArray(stored, "typed", nullptr));
}

TEST(ServerObjectUtils, GivesTheDefaultWithoutAnySource) {
    EXPECT_EQ(Reads::GetInt(GameServerObject(nullptr), "key", 3), 3);
    EXPECT_EQ(Reads::GetString(GameServerArray(nullptr), 0, "none"), "none");
    EXPECT_FALSE(Reads::TryGetInt(nullptr));
    EXPECT_FALSE(Reads::IsNotNullNorEmpty(nullptr));
}

TEST(ServerObjectHelpers, ConvertsAllThatAnObjectContains) {
    const GameServerObject stored(
        {{"b", GameServerObject({{"c", GameServerArray::Of(true)}})}, {"a", std::int16_t(4)}});
    const engine::Table expected{{"b", engine::Table{{"c", engine::ValueList{true}}}}, {"a", std::int16_t(4)}};
    EXPECT_EQ(ServerObjectHelpers::ToHash(stored), expected);
    EXPECT_EQ(ServerObjectHelpers::ToHash(stored).begin()->first, "b") << "in the server's order";
}

}  // namespace
}  // namespace KestrowLib
