/*
 * Normalises paths as plain text, without looking at the disk.
 */
#include "client/base/util/text/path_utils.h"

#include <algorithm>

#include "client/base/util/text/string_extensions.h"

namespace KestrowLib::Utils {

using Kestrow::SDK::Extensions::StringExtensions::ReplaceAll;

std::string ToUnixPath(std::string path) {
    // Changes something only where the system's own separator isn't a slash, as on Windows.
    std::ranges::replace(path, char(std::filesystem::path::preferred_separator), '/');
    return path;
}

std::string JoinPaths(char separator, const std::vector<std::string>& elements) {
    std::string joined;
    for (const std::string& element : elements) {
        const std::size_t start = std::min(element.find_first_not_of(separator), element.size());
        // Elements that are empty or hold nothing but separators add nothing: "/", "" and "/a"
        // join to "/a", whose leading slash comes from the check after the loop.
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
    for (const auto& [from, to] : Steps) path = ReplaceAll(std::move(path), from, to);
    if (path.ends_with('/')) path.pop_back();
    return path;
}

}  // namespace KestrowLib::Utils
