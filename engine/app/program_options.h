#pragma once

#include <cstdint>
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

}  // namespace engine
