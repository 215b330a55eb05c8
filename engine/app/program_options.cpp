/*
 * Turns the command line into the fields of ProgramOptions. Read walks through the arguments,
 * takes an option together with the value behind it unless it stands alone, and stops at the first
 * thing it can't use. Numbers pass through ReadNumber. A field whose option isn't given keeps its
 * default, and of an option given twice the later value stays.
 */
#include "engine/app/program_options.h"

#include <charconv>
#include <cstdio>
#include <string_view>

namespace engine {
namespace {

constexpr char Help[] =
    "Options:\n"
    "  --headless         draw into memory, without a window\n"
    "  --size WxH         size of the picture in pixels\n"
    "  --frames N         end after so many frames\n"
    "  --screenshot FILE  save the last frame as PNG\n"
    "  --seed N           repeat the same chance\n"
    "  --data DIR         folder for what the game stores\n"
    "  --link URL         start as if the player had opened this link\n"
    "  --log              write the log to the terminal, too\n";

// The text must be a number to its very end: "12px", an empty text and a number too large for T
// are all refused.
template <class T>
bool ReadNumber(std::string_view text, T& number) {
    const auto end = std::from_chars(text.data(), text.data() + text.size(), number);
    return end.ec == std::errc() && end.ptr == text.data() + text.size();
}

}  // namespace

bool ProgramOptions::Read(int argc, char** argv, int& exitCode) {
    // Set ahead for every wrong option; only --help turns it into 0.
    exitCode = 2;
    for (int i = 1; i < argc; ++i) {
        const std::string_view name = argv[i];
        // Behind the last argument the value is empty, which each option that needs one refuses.
        const std::string_view value = i + 1 < argc ? argv[i + 1] : "";
        bool right = false;
        if (name == "--help") {
            std::fputs(Help, stdout);
            exitCode = 0;
            return false;
        }
        if (name == "--headless") {
            headless = true;
            continue;
        }
        if (name == "--log") {
            log = true;
            continue;
        }
        if (name == "--size") {
            // "1280x720" is cut at position 4 into 1280 and 720. "800x600x2" fails, because
            // "600x2" is no whole number.
            const std::size_t cross = value.find('x');
            right = cross != value.npos && ReadNumber(value.substr(0, cross), width) &&
                    ReadNumber(value.substr(cross + 1), height) && width > 0 && height > 0 && width <= 8192 &&
                    height <= 8192;
        } else if (name == "--frames") {
            right = ReadNumber(value, frames) && frames > 0;
        } else if (name == "--seed") {
            right = ReadNumber(value, seed);
        } else if (name == "--screenshot") {
            screenshot = value;
            right = !value.empty();
        } else if (name == "--link") {
            link = value;
            right = !value.empty();
        } else if (name == "--data") {
            data = value;
            right = !value.empty();
        } else {
            std::fprintf(stderr, "There is no option '%s'.\n%s", argv[i], Help);
            return false;
        }
        if (!right) {
            std::fprintf(stderr, "'%s' doesn't fit the option %s.\n%s", std::string(value).c_str(), argv[i], Help);
            return false;
        }
        // Steps over the value; options without one have already gone on with the loop.
        ++i;
    }
    return true;
}

}  // namespace engine
