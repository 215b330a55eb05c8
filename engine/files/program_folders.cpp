#include "engine/files/program_folders.h"

#include <SDL_error.h>
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

#include "engine/console/console.h"
#include "engine/files/files.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

std::string TakeText(char* text) {
    const std::string taken = text ? text : "";
    SDL_free(text);
    return taken;
}

constexpr int MostPrograms = 100;

bool IsClaimed(int folder) { return ::flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; }

}  // namespace

OwnFolder::OwnFolder(const std::string& wanted, const std::function<bool()>& waits) : path_(wanted) {
    std::string plain = wanted;
    while (plain.size() > 1 && plain.ends_with('/')) plain.pop_back();
    for (int i = 1; i <= MostPrograms; ++i) {
        const std::string path = i == 1 ? wanted : plain + "-" + std::to_string(i);
        if (MakeFolders(path)) return;
        const int folder = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        if (folder < 0) return;
        bool isClaimed = IsClaimed(folder);
        while (isClaimed && i == 1 && waits()) isClaimed = IsClaimed(folder);
        if (!isClaimed) {
            path_ = path;
            claim_ = folder;
            return;
        }
        ::close(folder);
    }
}

OwnFolder::~OwnFolder() {
    if (claim_ >= 0) ::close(claim_);
}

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
