#pragma once

#include <sys/types.h>

#include <functional>
#include <map>
#include <string>

namespace test_support {

/// Lets things be tried in programs of their own, some at a time: nothing is left of one in the next, and a crash ends
/// one alone.
class ForkedRuns {
public:
    explicit ForkedRuns(int atOnce) : atOnce_(atOnce) {}

    /// `run` writes its report, which is printed in one piece, and answers whether all was right.
    void Start(const std::string& name, const std::function<bool(std::string& report)>& run);
    /// How many weren't right, once all have ended.
    int CountFailures();

private:
    void WaitForOne();

    const int atOnce_;
    std::map<pid_t, std::string> running_;
    int failures_ = 0;
};

}  // namespace test_support
