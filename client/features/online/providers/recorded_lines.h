#pragma once

#include <deque>
#include <string>

#include "client/features/online/online_system_logger.h"

namespace Kestrow::SDK::Analytics {

/// What stands in for an outside service writes here what that would have got: to the log, and the newest to be read.
class RecordedLines {
public:
    static constexpr std::size_t MaxLines = 1'000;

    void Write(std::string line) {
        Services::OnlineSystem::OnlineSystemLogger::Analytics().Info()("{0}", line);
        lines_.push_back(std::move(line));
        if (lines_.size() > MaxLines) lines_.pop_front();
    }
    const std::deque<std::string>& All() const { return lines_; }

private:
    std::deque<std::string> lines_;
};

}  // namespace Kestrow::SDK::Analytics
