/*
 * Pins down how object and array values behave on their own, without codec or network. Entries
 * keep their order and their exact type, so a read names both the key and the type. Find gives an
 * empty result where nothing fits, while the typed getters throw InvalidCastException. Copies act
 * as separate values although they share their entries until one of them changes.
 */
#include "engine/net/game_server_object.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/data/value.h"

namespace engine {
namespace {

std::vector<std::string> Keys(const GameServerObject& object) {
    std::vector<std::string> keys;
    for (const auto& entry : object) keys.push_back(entry.key);
    return keys;
}

TEST(GameServerObject, ReadsNothingButTheExactType) {
    const GameServerObject object{{"int", 7},
                                  {"long", std::int64_t(7)},
                                  {"text", "7"},
                                  {"ints", std::vector<std::int32_t>{7}},
                                  {"array", GameServerArray::Of(7)},
                                  {"null", nullptr},
                                  {"none", GameServerObject(nullptr)}};
    EXPECT_EQ(object.GetInt("int"), 7);
    EXPECT_EQ(object.GetLong("long"), 7);
    EXPECT_EQ(object.GetArray("array").GetInt(0), 7);
    // Nothing is converted: the 64-bit 7 and the text "7" fail as an int just like the key that is
    // missing.
    for (const char* key : {"long", "text", "ints", "array", "null", "missing"}) {
        EXPECT_FALSE(object.Find<std::int32_t>(key)) << key;
        EXPECT_THROW(object.GetInt(key), InvalidCastException) << key;
    }
    EXPECT_FALSE(object.Find<GameServerArray>("ints"));
    EXPECT_FALSE(object.Find<std::vector<std::int32_t>>("array"));
    EXPECT_FALSE(object.Find<bool>("int"));
    EXPECT_TRUE(object.ContainsKey("null"));
    // A none object put in as a value is stored as null, and its key stays.
    EXPECT_TRUE(object.FindValue("none")->IsNull());
    EXPECT_THROW(object.GetArray("array").GetInt(1), InvalidCastException);
}

TEST(GameServerObject, TellsNoneFromEmptyAndReadsNothingInEither) {
    const GameServerObject none = nullptr, empty;
    EXPECT_FALSE(none);
    EXPECT_TRUE(empty);
    EXPECT_NE(none, empty);
    EXPECT_EQ(empty, GameServerObject());
    for (const auto& object : {none, empty}) {
        EXPECT_EQ(object.Size(), 0u);
        EXPECT_EQ(object.begin(), object.end());
        EXPECT_FALSE(object.ContainsKey("a"));
    }
}

TEST(GameServerObject, CopiesShareUntilOneChanges) {
    GameServerObject inner{{"a", 1}};
    GameServerObject outer{{"inner", inner}, {"b", 2}};
    const GameServerObject before = outer;
    // Equal iterators mean that both walk the same entries, so the copy has not duplicated them
    // yet.
    EXPECT_EQ(before.begin(), outer.begin());
    inner.Put("a", 5);
    // Put on a known key replaces the value in its old place, even with another type, and a new
    // key goes to the end. That gives inner, b, c below.
    outer.Put("b", 3).Put("c", 4).Put("inner", true);
    EXPECT_EQ(before.GetObject("inner").GetInt("a"), 1);
    EXPECT_EQ(before.GetInt("b"), 2);
    EXPECT_EQ(Keys(outer), (std::vector<std::string>{"inner", "b", "c"}));

    GameServerArray array = GameServerArray::Of(1);
    const auto copy = array;
    array.Add(2);
    EXPECT_EQ(copy.Size(), 1u);
    EXPECT_EQ(array.Size(), 2u);
}

TEST(GameServerObject, EqualityMindsTypesButNotOrder) {
    const GameServerObject object{{"a", 1}, {"b", GameServerArray::Of("x", false)}};
    EXPECT_EQ(object, (GameServerObject{{"b", GameServerArray::Of("x", false)}, {"a", 1}}));
    // The same number in a wider type makes the objects differ.
    EXPECT_NE(object, (GameServerObject{{"a", std::int64_t(1)}, {"b", GameServerArray::Of("x", false)}}));
    EXPECT_NE(object, (GameServerObject{{"a", 1}, {"b", GameServerArray::Of(false, "x")}}));
    EXPECT_NE(object, (GameServerObject{{"a", 1}}));
}

TEST(GameServerObject, WritesJsonAndTextForPeople) {
    // Infinity has no form in JSON and turns into null there, while Dump keeps its type and writes
    // inf. The byte comes out as the number 200, not as a character.
    const GameServerObject object{
        {"mode", "a \"b\""},
        {"big", std::numeric_limits<std::int64_t>::max()},
        {"half", 0.5},
        {"endless", std::numeric_limits<double>::infinity()},
        {"flags", std::vector<bool>{true, false}},
        {"board", GameServerObject{{"rows", GameServerArray::Of(std::uint8_t(200), nullptr)}}}};
    EXPECT_EQ(object.ToJson(),
              R"({"mode":"a \"b\"","big":9223372036854775807,"half":0.5,"endless":null,"flags":[true,false],)"
              R"("board":{"rows":[200,null]}})");
    EXPECT_EQ(object.Dump(),
              "mode: text \"a \\\"b\\\"\"\n"
              "big: long 9223372036854775807\n"
              "half: double 0.5\n"
              "endless: double inf\n"
              "flags: bool[] true false\n"
              "board: object\n"
              "  rows: array\n"
              "    0: byte 200\n"
              "    1: null");
}

}  // namespace
}  // namespace engine
