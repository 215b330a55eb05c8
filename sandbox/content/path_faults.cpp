#include "sandbox/content/path_faults.h"

#include <fnmatch.h>

#include <algorithm>

namespace sandbox {
namespace {

bool Fits(const std::string& pattern, const std::string& path) {
    return ::fnmatch(pattern.c_str(), path.c_str(), 0) == 0;
}

}  // namespace

void PathFaults::Set(const std::string& pattern, CallMishap mishap, int times) {
    Clear(pattern);
    faults_.push_back({pattern, std::move(mishap), times});
}

void PathFaults::Clear(const std::string& pattern) {
    std::erase_if(faults_, [&](const Fault& fault) { return fault.pattern == pattern; });
}

CallMishap PathFaults::Take(const std::string& path) {
    ++requests_[path];
    const auto latest =
        std::find_if(faults_.rbegin(), faults_.rend(), [&](const Fault& fault) { return Fits(fault.pattern, path); });
    if (latest == faults_.rend()) return {};
    const CallMishap mishap = latest->mishap;
    if (latest->times > 0 && --latest->times == 0) faults_.erase(std::next(latest).base());
    return mishap;
}

int PathFaults::Requests(const std::string& pattern) const {
    int count = 0;
    for (const auto& [path, calls] : requests_)
        if (Fits(pattern, path)) count += calls;
    return count;
}

}  // namespace sandbox
