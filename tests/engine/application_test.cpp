#include <gtest/gtest.h>

#include "tests/support/test_application.h"

namespace engine {
namespace {

std::string trace;

struct First {
    ~First() { trace += "first "; }
    int value = 0;
};
struct Second {
    Second() { Application::Current().Get<First>().value = 7; }
    ~Second() { trace += "second" + std::to_string(Application::Current().Get<First>().value) + " "; }
};

TEST(Application, EndsItsPartsNewestFirst) {
    for (int run = 0; run < 2; ++run) {
        trace.clear();
        {
            test_support::TestApplication app;
            EXPECT_EQ(app->Get<First>().value, 0);
            EXPECT_EQ(&app->Get<Second>(), &app->Get<Second>());
        }
        EXPECT_EQ(trace, "second7 first ");
    }
}

}  // namespace
}  // namespace engine
