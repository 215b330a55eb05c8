/*
 * Sums up the measured times of each marker and lists the handles in the order in which they were
 * made.
 */
#include "client/base/core/diagnostics/script_profiler.h"

#include <algorithm>

#include "engine/types/type_of.h"

namespace Kestrow::SDK::Profiling {
namespace {

std::vector<const StatHandle*>& Handles() {
    // Local to the function, so that it exists before the first handle adds itself.
    static std::vector<const StatHandle*> handles;
    return handles;
}

}  // namespace

StatHandle::StatHandle(const std::type_info& marker) : name_(engine::ReadableTypeName(marker)) {
    constexpr std::string_view Here = "Kestrow.SDK.Profiling.";
    if (name_.starts_with(Here)) name_.erase(0, Here.size());
    Handles().push_back(this);
}

StatHandle& StatHandle::Start() {
    start_ = Clock::now();
    started_ = true;
    return *this;
}

void StatHandle::Stop() {
    // Clearing the flag first makes a second Stop add nothing, so one Start counts once at most.
    if (std::exchange(started_, false)) Add(Clock::now() - start_);
}

void StatHandle::Add(Clock::duration spent) {
    ++count_;
    total_ += spent;
    longest_ = std::max(longest_, spent);
}

const std::vector<const StatHandle*>& ScriptProfiler::All() { return Handles(); }

}  // namespace Kestrow::SDK::Profiling
