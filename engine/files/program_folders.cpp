#include "engine/files/program_folders.h"

#include <SDL_error.h>
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <unistd.h>

#include <filesystem>

#include "engine/console/console.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

std::string TakeText(char* text) {
    const std::string taken = text ? text : "";
    SDL_free(text);
    return taken;
}

}  // namespace

std::string DefaultDataFolder(const std::string& maker, const std::string& program) {
    const std::string folder = TakeText(SDL_GetPrefPath(maker.c_str(), program.c_str()));
    if (!folder.empty() && ::access(folder.c_str(), W_OK) == 0) return folder;
    std::error_code ignored;
    std::string temporary = (fs::temp_directory_path(ignored) / (program + "-XXXXXX")).string();
    LogWarning("No folder for the game's data can be written to: nothing is kept after this run");
    return ::mkdtemp(temporary.data()) ? temporary : std::string();
}

std::string DefaultAssetsFolder() {
    std::error_code ignored;
    for (fs::path folder = TakeText(SDL_GetBasePath()); folder.has_relative_path(); folder = folder.parent_path())
        if (fs::is_directory(folder / "assets", ignored)) return (folder / "assets").string();
    return {};
}

}  // namespace engine
