#pragma once

#include <optional>
#include <string>
#include <vector>

namespace engine {

/// Files that came with the game, by their path below the assets folder, and behind them those of the open bundles, see
/// ContentBundle. A path that leads out of it is missing.
bool PackagedFileExists(const std::string& path);
std::optional<std::string> ReadPackagedFile(const std::string& path);
/// Where a file that came with the game lies, for libraries that open files themselves.
std::string PackagedFilePath(const std::string& path);
/// All that came with the game, each folder in order of the alphabet.
std::vector<std::string> PackagedFiles();

}  // namespace engine
