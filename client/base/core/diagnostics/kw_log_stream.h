#pragma once

#include <fstream>
#include <string>

#include "engine/console/console.h"

namespace KestrowLib {

/// Keeps everything that the console says in this run as "logs/game.log" in the data folder, and the file of the run
/// before beside it as "prev_game.log". Each line is in the file before the next one comes, so that the file is
/// complete when the program dies. On a full disk the game goes on without it.
class KWLogStream {
public:
    /// Bytes. Something that never stops talking pushes out what was said first: the head and the newest lines stay.
    static constexpr std::size_t LongestFile = 8 << 20;

    /// Opens the file and writes what device and game this is. Does nothing while it is open, and outside the game.
    /// It is closed when the application shuts down.
    static void Init();
    static void CloseStream();

private:
    explicit KWLogStream(const std::string& folder);
    void WriteLog(const engine::ConsoleMessage& message);
    void DropOldLines();

    std::string path_, header_;
    std::ofstream file_;
    std::size_t size_ = 0;
    engine::ConsoleListener listener_;  // last: it is called while it exists, and needs the file
};

}  // namespace KestrowLib
