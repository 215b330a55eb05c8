/*
 * Pins down how values of loose type are read from tables and dictionaries, and how JSON text
 * becomes such tables and back. Most conversions go through Read, which wraps a value in a table,
 * calls Get and uses the console to tell a converted value from a default. The later tests cover
 * missing keys, dotted keys and reads that refuse to convert.
 */
#include "client/base/core/extensions/hashtable_extensions.h"

#include <gtest/gtest.h>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/util/collections/dictionary_extensions.h"
#include "client/base/util/json/json_extensions.h"
#include "tests/support/console_capture.h"

namespace Kestrow::SDK::Extensions {
namespace {

using engine::Table;
using engine::Value;
using engine::ValueList;
using HashtableExtensions::Get;

/// Lets warnings through, which the loggers hold back at first.
class WithWarnings {
public:
    // The initializer of former_ runs before this body, so it still sees the old level, which the
    // destructor puts back.
    WithWarnings() { Logger().SetLevel(Diagnostics::LogLevels::Warning); }
    ~WithWarnings() { Logger().SetLevel(former_); }

private:
    static Diagnostics::CoreLogger& Logger() { return Diagnostics::CoreLogger::Instance(); }
    Diagnostics::LogLevels former_ = Logger().GetLevel();
};

/// Reads the one value as a T; nothing when the read fell back to the default and said so.
template <class T>
std::optional<T> Read(Value value, T defaultValue) {
    // The level has to be lowered before Get runs. Otherwise a failed conversion would leave no
    // line, and its default would pass for a value that was read.
    const WithWarnings warnings;
    test_support::ConsoleCapture console;
    const T read = Get(Table{{"k", std::move(value)}}, "k", defaultValue);
    const auto lines = console.Take();
    if (lines.empty()) return read;
    EXPECT_EQ(read, defaultValue);
    EXPECT_TRUE(lines[0].text.find("Failed to get key 'k' from hash with error: ") != std::string::npos);
    return {};
}

TEST(HashtableExtensions, ConvertsWhatMakesSenseAndReportsTheRest) {
    EXPECT_EQ(Read(3.0, 0), 3);
    // Halves go to the even neighbour: 2.5 gives 2, while 3.5 gives 4.
    EXPECT_EQ(Read(2.5, 0), 2);
    EXPECT_EQ(Read(3.5, 0), 4);
    EXPECT_EQ(Read(true, 0), 1);
    EXPECT_EQ(Read(" 42 ", 0), 42);
    EXPECT_EQ(Read("4x", 7), std::nullopt);
    // An int ends at 2,147,483,647, so 3e9 is refused and not cut down; the same goes for 300 as a
    // byte.
    EXPECT_EQ(Read(3e9, 7), std::nullopt);
    EXPECT_EQ(Read<std::uint8_t>(300, 7), std::nullopt);
    EXPECT_EQ(Read<std::int64_t>(9.3e18, 7), std::nullopt);
    // This is 2^53 + 1, which a double can't hold, so the text must not be read by way of one.
    EXPECT_EQ(Read<std::int64_t>("9007199254740993", 0), 9007199254740993);
    EXPECT_EQ(Read<std::optional<int>>(5, {}), std::optional<int>(5));

    EXPECT_EQ(Read(" TRUE", false), true);
    EXPECT_EQ(Read(0, true), false);
    // The number 0 converts to a bool, but a text has to spell out the word.
    EXPECT_EQ(Read("1", false), std::nullopt);

    EXPECT_EQ(Read("1.5", 0.0), 1.5);
    EXPECT_EQ(Read(0.1f, 0.0), double(0.1f));
    EXPECT_EQ(Read(Value(0.1), 0.f), 0.1f);
    EXPECT_EQ(Read(Value(1e300), 0.f), std::nullopt);

    EXPECT_EQ(Read<std::string>(5.0, ""), "5");
    EXPECT_EQ(Read<std::string>(1.5, ""), "1.5");
    EXPECT_EQ(Read<std::string>(true, ""), "True");
    EXPECT_EQ(Read<std::string>(Table(), "x"), std::nullopt);
    EXPECT_EQ(Read<Table>(ValueList(), {}), std::nullopt);
}

TEST(HashtableExtensions, TellsMissingFromNothing) {
    const Table h{{"nothing", Value()}};
    // A key that holds nothing gives the default for a number, an empty text for a string, and the
    // nothing itself for a Value.
    EXPECT_EQ(Get(h, "nothing", 5), 5);
    EXPECT_EQ(Get(h, "nothing", "Guest"), "");
    EXPECT_EQ(Get(h, "missing", "Guest"), "Guest");
    EXPECT_EQ(Get(h, "nothing", Value(5)), Value());
}

TEST(HashtableExtensions, FollowsDottedKeysUnlessTheWholeKeyIsThere) {
    Table h{{"a", Table{{"b", 1}, {"c.d", 3}}}, {"x", 1}};
    EXPECT_EQ(Get(h, "a.b", 0), 1);
    // After the step into "a", the rest "c.d" is again tried as a whole key before it would be
    // split.
    EXPECT_EQ(Get(h, "a.c.d", 0), 3);
    EXPECT_EQ(Get(h, "a.missing", 9), 9);
    EXPECT_EQ(Get(h, "x.b", 9), 9);
    // From here a whole key "a.b" stands beside the nested one, and it wins.
    h.Set("a.b", 2);
    EXPECT_EQ(Get(h, "a.b", 0), 2);

    const std::map<std::string, Value> dictionary{{"a", Table{{"b", 5}}}, {"x.y", "6"}};
    EXPECT_EQ(DictionaryExtensions::Get(dictionary, "a.b", 0), 5);
    EXPECT_EQ(DictionaryExtensions::Get(dictionary, "x.y", 0), 6);
    for (const char* missing : {"a.c", "b", "x"}) EXPECT_EQ(DictionaryExtensions::Get(dictionary, missing, 7), 7);
}

TEST(HashtableExtensions, ExactReadsDoNotConvert) {
    const Table h{{"long", std::int64_t(5)}, {"int", 6}};
    int number = 1;
    // The stored 64-bit 5 would fit an int, but the types differ, so the read fails and leaves
    // number as it was.
    EXPECT_FALSE(HashtableExtensions::TryGet(h, "long", number));
    EXPECT_EQ(number, 1);
    EXPECT_EQ(HashtableExtensions::GetOrDefault(h, "int", 2), 6);
    EXPECT_EQ(HashtableExtensions::GetOrDefault<std::string>(h, "missing", "x"), "");
    EXPECT_EQ(HashtableExtensions::GetOrDefault(h, "missing", 2), 2);
    EXPECT_THROW(HashtableExtensions::ToDictionary(h), engine::InvalidCastException);
}

TEST(JSONExtensions, ReadNumbersAsDoublesAndWriteIntegersExactly) {
    const auto table = JSONExtensions::FromJSONString(R"({"n":5,"list":[1]})");
    ASSERT_TRUE(table);
    EXPECT_EQ((*table)["n"], Value(5.0));
    // "[1]" and "5" are valid JSON, yet no objects, so they are refused like broken text.
    for (const char* text : {"", "[1]", "5", "{"}) EXPECT_FALSE(JSONExtensions::FromJSONString(text)) << text;
    EXPECT_FALSE(JSONExtensions::ArrayFromJSONString("{}"));
    EXPECT_EQ(JSONExtensions::ArrayFromJSONString("[true]"), ValueList{true});
    EXPECT_EQ(JSONExtensions::ToJSONString(Table{{"id", 9007199254740993}, {"x", 2.0}}),
              R"({"id":9007199254740993,"x":2})");
}

}  // namespace
}  // namespace Kestrow::SDK::Extensions
