#include "tests/support/forked_runs.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

namespace test_support {

void ForkedRuns::Start(const std::string& name, const std::function<bool(std::string& report)>& run) {
    if (int(running_.size()) >= atOnce_) WaitForOne();
    const pid_t program = ::fork();
    if (program != 0) {
        running_[program] = name;
        return;
    }
    std::string report;
    const bool isRight = run(report);
    const bool isWritten = ::write(STDOUT_FILENO, report.data(), report.size()) == ssize_t(report.size());
    std::_Exit(isRight && isWritten ? 0 : 1);
}

int ForkedRuns::CountFailures() {
    while (!running_.empty()) WaitForOne();
    return failures_;
}

void ForkedRuns::WaitForOne() {
    int end = 0;
    const auto ended = running_.extract(::wait(&end));
    failures_ += end != 0;
    if (WIFSIGNALED(end)) std::fprintf(stderr, "%s died of signal %d\n", ended.mapped().c_str(), WTERMSIG(end));
}

}  // namespace test_support
