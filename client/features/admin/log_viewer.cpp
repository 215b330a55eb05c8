/*
 * Shows the end of a log file as menu rows, newest lines first, with buttons to copy them and to
 * change between the log of this run and that of the run before. Show does it all anew each time:
 * it empties the rows, has LastLines read the file and Shorten cut each line for display, then
 * adds the rows and arranges them. Nothing follows the file, so lines written later appear only at
 * the next Show.
 */
#include <algorithm>
#include <fstream>

#include "client/features/admin/diagnostics_menus.h"
#include "engine/app/application.h"
#include "engine/ports/system_port.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

constexpr std::streamoff ReadBytes = 60'000;  ///< from the end of the file
constexpr std::size_t LongestLine = 400;
constexpr int LinesInRow = 10, MostLines = 150;

std::vector<std::string> LastLines(const std::string& path) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    std::vector<std::string> lines;
    if (!file) return lines;
    // The file was opened at its end, so this place is its size. Of 100'000 bytes the last 60'000
    // are read, from 40'000 on; a shorter file is read from 0.
    const std::streamoff size = file.tellg();
    file.seekg(std::max<std::streamoff>(0, size - ReadBytes));
    std::string line;
    if (size > ReadBytes) std::getline(file, line);  // it has no beginning
    while (std::getline(file, line)) lines.push_back(line);
    std::ranges::reverse(lines);
    if (lines.size() > MostLines) lines.resize(MostLines);
    return lines;
}

/// Without the calls that led to it, and the rest of a letter that doesn't fit.
std::string Shorten(const std::string& line) {
    std::size_t end = std::min(line.size(), LongestLine);
    // "Failed at Foo < Bar" has " < " at 13 and the last " at " before it at 6, so "Failed"
    // remains. Without either word before the " < ", only the length limits the line.
    if (const std::size_t caller = line.find(" < "); caller != line.npos)
        for (const char* const before : {" at ", " as "})
            if (const std::size_t calls = line.rfind(before, caller); calls != line.npos) end = std::min(end, calls);
    while (end > 0 && end < line.size() && (std::uint8_t(line[end]) & 0xC0) == 0x80) --end;
    return line.substr(0, end);
}

}  // namespace

void AdminLogViewer::Describe(engine::ClassBuilder<AdminLogViewer>& type) { type.Base<AdminMenuWidget>(); }

void AdminLogViewer::Show(const std::string& file) {
    rows_.Clear();
    const bool isPresent = file == "game.log";
    rows_.Add(isPresent ? "This run" : "The run before")
        .WithButton(isPresent ? "Before" : "Now", {*this, [=, this] {
                                                       // The button ends with its row.
                                                       engine::TaskScheduler::Current().Call(
                                                           0, [self = engine::Ref<AdminLogViewer>(this), isPresent] {
                                                               if (self)
                                                                   self->Show(isPresent ? "prev_game.log" : "game.log");
                                                           });
                                                   }});
    const auto lines = LastLines(engine::Application::Current().Settings().data + "/logs/" + file);
    std::string text, all;
    int count = 0;
    for (const std::string& line : lines) {
        // Lines come newest first, so putting each one in front restores the order of the file.
        // This copy keeps them whole, unlike the rows.
        all = line + "\n" + all;
        text += (text.empty() ? "" : "\n") + Shorten(line);
        // With 23 lines, two rows are added here and the last three lines go into a row after the
        // loop.
        if (++count % LinesInRow == 0) rows_.Add(std::exchange(text, {})).SetPlain();
    }
    if (!text.empty()) rows_.Add(text).SetPlain();
    rows_.Add("These lines").WithButton("Copy", engine::Delegate<void()>::Free([all] {
                                            engine::SystemPort::Current().SetClipboard(all);
                                        }));
    rows_.Arrange();
}

}  // namespace KestrowLib
