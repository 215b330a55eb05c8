/*
 * Gives SafeInvoke and SafeApply an empty callback and a throwing one, and checks that the caller
 * gets a default value both times. The console tells the two apart, as an empty callback leaves no
 * line there. Take empties the capture, so a check sees just what was written since the last one.
 */
#include "client/base/core/extensions/callback_extensions.h"

#include <gtest/gtest.h>

#include "tests/support/console_capture.h"

namespace Kestrow::SDK::Extensions {
namespace {

TEST(SafeInvoke, KeepsTheFaultsOfACallbackFromItsCaller) {
    test_support::ConsoleCapture console;
    EXPECT_FALSE(SafeInvoke(engine::Delegate<bool(int)>(), 1));
    EXPECT_TRUE(console.Take().empty());

    // A throw costs two lines, first a heading that names the caller and then the message of the
    // exception.
    const auto fails = engine::Delegate<int(int)>::Free([](int) -> int { throw std::runtime_error("broken"); });
    EXPECT_EQ(SafeInvoke(fails, 1), 0);
    const auto lines = console.Take();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[0].text.find("Exception thrown in SafeInvoke"), std::string::npos);
    EXPECT_NE(lines[1].text.find("broken"), std::string::npos);

    using KestrowLib::Extensions::FuncExt::SafeApply;
    EXPECT_EQ(SafeApply([](int n) { return n + 1; }, 1), 2);
    EXPECT_EQ(SafeApply(std::function<int(int)>(), 1), 0);
    EXPECT_TRUE(console.Take().empty());
    EXPECT_EQ(SafeApply([]() -> std::string { throw std::runtime_error("broken"); }), "");
    EXPECT_EQ(console.Take().size(), 2u);
}

}  // namespace
}  // namespace Kestrow::SDK::Extensions
