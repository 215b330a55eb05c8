#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "engine/console/console.h"

namespace test_support {

/// Collects what is written to the console while it exists, and keeps the terminal quiet meanwhile.
class ConsoleCapture {
public:
    struct Line {
        engine::LogKind kind;
        std::string text;
        friend bool operator==(const Line&, const Line&) = default;
    };

    ~ConsoleCapture() { engine::SetTerminalOutput(terminalOutput_); }

    std::vector<Line> Lines() const {
        const std::lock_guard guard(lock_);
        return lines_;
    }
    /// Takes what was collected so far.
    std::vector<Line> Take() {
        const std::lock_guard guard(lock_);
        return std::exchange(lines_, {});
    }

private:
    void Add(const engine::ConsoleMessage& message) {
        const std::lock_guard guard(lock_);
        lines_.push_back({message.kind, message.text});
    }

    mutable std::mutex lock_;
    std::vector<Line> lines_;
    bool terminalOutput_ = engine::SetTerminalOutput(false);
    engine::ConsoleListener listener_{[this](const engine::ConsoleMessage& message) { Add(message); }};
};

}  // namespace test_support
