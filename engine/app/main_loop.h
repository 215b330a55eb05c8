#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <string>

namespace engine {

/// What the command line says.
struct ProgramOptions {
    bool headless = false;
    int width = 0, height = 0;  ///< 0: the window's own
    int frames = 0;             ///< ends after so many; 0: when the player quits
    std::string screenshot;     ///< PNG of the last frame
    std::uint64_t seed = 0;     ///< 0: a new one
    std::string data;           ///< writable folder; empty: the user's
    std::string link;           ///< by which the player came into the program
    bool log = false;           ///< the log also goes to the terminal

    /// Prints what is wrong, or the help, and answers false when the program should end with `exitCode`.
    bool Read(int argc, char** argv, int& exitCode);
};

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
