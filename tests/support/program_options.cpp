#include "tests/support/program_options.h"

#include <charconv>
#include <cstdio>
#include <string_view>

namespace test_support {
namespace {

template <class Number>
bool Read(std::string_view text, Number& number) {
    const auto end = std::from_chars(text.data(), text.data() + text.size(), number);
    return end.ec == std::errc() && end.ptr == text.data() + text.size();
}
bool Read(std::string_view text, bool& isSo) {
    isSo = text == "yes";
    return isSo || text == "no";
}
bool Read(std::string_view text, std::string& words) {
    words = text;
    return true;
}

}  // namespace

bool ReadOptions(int argc, char** argv, const char* usage, const std::map<std::string, OptionPlace>& options) {
    bool isRight = argc % 2 == 1;
    for (int i = 1; isRight && i < argc; i += 2) {
        const auto option = options.find(argv[i]);
        isRight = option != options.end() &&
                  std::visit([&](auto* const place) { return Read(argv[i + 1], *place); }, option->second);
    }
    if (!isRight) std::fprintf(stderr, "%s\n", usage);
    return isRight;
}

}  // namespace test_support
