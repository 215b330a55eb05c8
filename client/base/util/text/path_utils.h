#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace KestrowLib::Utils {

/// The parts with one separator between them; empty ones are left out. A part loses the separators in front, which
/// counts for the first one only: CombinePaths({"/data", "/cache", "x.json"}) is "/data/cache/x.json".
std::string JoinPaths(char separator, const std::vector<std::string>& elements);
inline std::string CombinePaths(const std::vector<std::string>& paths) { return JoinPaths('/', paths); }
inline std::string CombineURL(const std::vector<std::string>& paths) { return JoinPaths('/', paths); }

/// With "/" between its parts, whatever the system writes. Nothing else changes, so addresses stay whole.
std::string ToUnixPath(std::string path);
inline std::string ToSystemPath(const std::string& path) {
    return std::filesystem::path(path).make_preferred().string();
}

/// What files with pictures end with.
inline constexpr std::string_view IMAGE_EXTENSIONS[] = {".png", ".jpg"};

/// The name of a graphic made of its address: without marks and dots.
std::string CleanResourcePath(std::string path);

}  // namespace KestrowLib::Utils
