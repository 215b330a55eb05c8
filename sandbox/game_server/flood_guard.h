#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <map>

namespace sandbox {

/// Lets each account do something so many times within a while, and no more.
class FloodGuard {
public:
    FloodGuard(std::size_t most, std::chrono::milliseconds within) : most_(most), within_(within) {}

    bool Admits(std::int64_t account, std::chrono::milliseconds now) {
        auto& lately = lately_[account];
        while (!lately.empty() && lately.front() + within_ <= now) lately.pop_front();
        if (lately.size() >= most_) return false;
        lately.push_back(now);
        return true;
    }

private:
    std::size_t most_;
    std::chrono::milliseconds within_;
    std::map<std::int64_t, std::deque<std::chrono::milliseconds>> lately_;
};

}  // namespace sandbox
