#include "client/base/util/text/path_utils.h"

#include <algorithm>

namespace KestrowLib::Utils {
namespace {

void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
}

}  // namespace

std::string JoinPaths(char separator, const std::vector<std::string>& elements) {
    std::string joined;
    for (const std::string& element : elements) {
        const std::size_t start = std::min(element.find_first_not_of(separator), element.size());
        if (start == element.size()) continue;
        if (!joined.empty()) joined += separator;
        joined.append(element, start);
    }
    if (!elements.empty() && elements[0].starts_with(separator)) joined.insert(joined.begin(), separator);
    return joined;
}

std::string CleanResourcePath(std::string path) {
    static constexpr std::pair<std::string_view, std::string_view> Steps[] = {
        {"/pro/", ""}, {"://", ""}, {"//", "/"}, {".", ""}, {":", ""}, {"&", ""}, {"?", ""}, {"/pre/", ""}};
    for (const auto& [from, to] : Steps) ReplaceAll(path, from, to);
    if (path.ends_with('/')) path.pop_back();
    return path;
}

}  // namespace KestrowLib::Utils
