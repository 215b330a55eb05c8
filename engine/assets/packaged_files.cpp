#include "engine/assets/packaged_files.h"

#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/app/application.h"

namespace engine {

std::string PackagedFilePath(const std::string& path) {
    const auto clean = std::filesystem::path(path).lexically_normal();
    if (clean.is_absolute() || clean.begin() == clean.end() || *clean.begin() == "..") return {};
    return (std::filesystem::path(Application::Current().Settings().assets) / clean).string();
}

bool PackagedFileExists(const std::string& path) {
    std::error_code ignored;
    const std::string file = PackagedFilePath(path);
    return !file.empty() && std::filesystem::is_regular_file(file, ignored);
}

std::optional<std::string> ReadPackagedFile(const std::string& path) {
    if (!PackagedFileExists(path)) return std::nullopt;
    std::ifstream file(PackagedFilePath(path), std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(file), {}};
    if (!file && !file.eof()) return std::nullopt;
    return text;
}

}  // namespace engine
