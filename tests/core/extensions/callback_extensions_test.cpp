#include "client/base/core/extensions/callback_extensions.h"

#include <gtest/gtest.h>

#include "tests/support/console_capture.h"

namespace Kestrow::SDK::Extensions {
namespace {

TEST(SafeInvoke, KeepsTheFaultsOfACallbackFromItsCaller) {
    test_support::ConsoleCapture console;
    EXPECT_FALSE(SafeInvoke(engine::Delegate<bool(int)>(), 1));
    EXPECT_TRUE(console.Take().empty());

    const auto fails = engine::Delegate<int(int)>::Free([](int) -> int { throw std::runtime_error("broken"); });
    EXPECT_EQ(SafeInvoke(fails, 1), 0);
    const auto lines = console.Take();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[0].text.find("Exception thrown in SafeInvoke"), std::string::npos);
    EXPECT_NE(lines[1].text.find("broken"), std::string::npos);
}

}  // namespace
}  // namespace Kestrow::SDK::Extensions
