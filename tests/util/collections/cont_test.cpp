/*
 * Checks steps written in continuation style: a step is a function that is handed a callback and
 * passes its result to it, at once or later. The tests chain immediate results, answer a list of
 * steps by hand through a stored callback, and run loops whose steps answer synchronously.
 */
#include "client/base/util/collections/cont.h"

#include <gtest/gtest.h>

namespace KestrowLib {
namespace {

using Cont::ContT;

TEST(Cont, ChainsResults) {
    int result = 0;
    const auto doubled = Cont::MapCont(Cont::Pure(2), [](int n) { return n * 2; });
    Cont::BindCont(doubled, [](int n) { return Cont::Pure(n + 1); })([&](int n) { result = n; });
    EXPECT_EQ(result, 5);
}

TEST(Cont, StepsWaitForOneAnother) {
    std::vector<std::string> log;
    std::function<void(bool)> answer;
    const auto step = [&](int i, const std::string& name) -> ContT<bool> {
        log.push_back("make " + name);
        return [&, i](std::function<void(bool)> onResult) {
            log.push_back("run " + std::to_string(i));
            answer = std::move(onResult);
        };
    };
    const auto all = Cont::ForEach(std::vector<std::string>{"a", "b", "c"}, step);
    EXPECT_EQ(log, std::vector<std::string>{"make a"});
    all([&](Unit) { log.push_back("end"); });
    // The callback is moved out before the call, because answering true runs the next step, which
    // stores its own callback in the same variable.
    std::exchange(answer, {})(true);
    std::exchange(answer, {})(false);
    EXPECT_EQ(log, (std::vector<std::string>{"make a", "run 0", "make b", "run 1", "end"}));

    log.clear();
    all([&](Unit) { log.push_back("end"); });
    for (int i = 0; i < 2; ++i) std::exchange(answer, {})(true);
    EXPECT_EQ(log, (std::vector<std::string>{"run 0", "make c", "run 2", "end"})) << "goes on where it stopped";
}

TEST(Cont, AnyNumberOfStepsMayAnswerAtOnce) {
    // Each step answers at once, so a loop that nested one call per answer would need a stack
    // 200,000 steps deep.
    int left = 200'000, ends = 0;
    Cont::While([&] { return Cont::Pure(--left > 0); })([&](Unit) { ++ends; });
    EXPECT_EQ(left, 0);
    EXPECT_EQ(ends, 1);
    Cont::ForEach(std::vector<int>(), [](int) { return Cont::Pure(true); })([&](Unit) { ++ends; });
    EXPECT_EQ(ends, 2);
}

}  // namespace
}  // namespace KestrowLib
