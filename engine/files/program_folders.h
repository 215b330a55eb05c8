#pragma once

#include <functional>
#include <string>

namespace engine {

/// A folder that no other running program uses: the given one, or else "folder-2", "folder-3" … Two games on one
/// computer don't write over each other's files that way, and each keeps its own player. Made if need be. Where nothing
/// can be written the path is the given one.
class OwnFolder {
public:
    /// A program that has just ended may hold the wanted one for a moment longer: `waits` lets some time pass, as often
    /// as it answers true.
    explicit OwnFolder(
        const std::string& wanted, const std::function<bool()>& waits = [] { return false; });
    ~OwnFolder();
    OwnFolder(const OwnFolder&) = delete;

    const std::string& Path() const { return path_; }

private:
    std::string path_;
    int claim_ = -1;  ///< the open folder; the system gives it free when the program ends, however it ends
};

/// Where the system wants a program to keep its data, made if need be. A temporary folder where that can't be written
/// to: the game goes on and forgets.
std::string DefaultDataFolder(const std::string& maker, const std::string& program);

/// The read-only files that came with the program: the folder "assets" beside it or above it. Empty when it is missing.
std::string DefaultAssetsFolder();

}  // namespace engine
