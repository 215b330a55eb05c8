#include "client/servers/net/http/backoff.h"

#include <gtest/gtest.h>

#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

TEST(Backoff, GrowsUpToItsLongestDelay) {
    Backoff backoff(1, 10, 2);
    for (const float expected : {0.f, 2.f, 4.f, 8.f, 10.f, 10.f}) {
        EXPECT_EQ(backoff.ForAttempt(false), expected);
        EXPECT_EQ(backoff.Duration(false), expected);
    }
    EXPECT_EQ(backoff.GetAttemps(), 6);

    Backoff shrinking(1, 10, 0.5f);
    shrinking.Duration(false);
    EXPECT_EQ(shrinking.Duration(false), 1);
}

TEST(Backoff, JitterStaysWithinTheDelay) {
    const test_support::TestApplication app;
    Backoff backoff(1, 10, 2);
    backoff.Duration(true);
    backoff.Duration(true);
    for (int i = 0; i < 100; ++i) {
        const float delay = backoff.ForAttempt(true);
        EXPECT_GE(delay, 1);
        EXPECT_LE(delay, 4);
    }
}

}  // namespace
}  // namespace KestrowLib
