#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/value.h"

namespace Kestrow::SDK::DDA {

/// One raise of an event, as a tool may show it.
struct StackTraceEntry {
    std::int32_t id = 0;
    std::string trace;
    std::int32_t frameCount = 0;
    engine::Value value;
    bool hasValue = false;

    friend bool operator==(const StackTraceEntry& a, const StackTraceEntry& b) { return a.id == b.id; }
};

/// Lets a tool's own kind of event note who raises it. The game's events note nothing.
class Traceable {
public:
    virtual ~Traceable() = default;
    virtual std::vector<StackTraceEntry> StackTraces() const { return {}; }
    virtual void AddStackTrace() {}
    virtual void AddStackTrace(const engine::Value& /*value*/) {}
};

}  // namespace Kestrow::SDK::DDA
