#pragma once

#include <chrono>
#include <functional>
#include <string>

#include "engine/app/program_options.h"

namespace engine {

/// Holds frames to the display where neither it nor the system does.
class FramePace {
public:
    using Time = std::chrono::steady_clock::time_point;

    /// When the next frame may begin. `now`: the last one is shown; `seconds`: what a frame should take. A slow frame
    /// is not made up for by quick ones.
    Time NextFrame(Time now, double seconds);

private:
    Time due_{};
};

/// Opens the window, or draws into memory, and runs frames until the program ends. `start` puts the first objects into
/// the scene; `end` runs after every component was told that the program ends, while all of them still exist. The
/// result is the program's exit code.
int RunProgram(const ProgramOptions& options, const std::string& title, const std::function<void()>& start,
               const std::function<void()>& end);

}  // namespace engine
