#pragma once

#include <string>

namespace engine {

/// Where the system wants a program to keep its data, made if need be. A temporary folder where that can't be written
/// to: the game goes on and forgets.
std::string DefaultDataFolder(const std::string& maker, const std::string& program);

/// The read-only files that came with the program: the folder "assets" beside it or above it. Empty when it is missing.
std::string DefaultAssetsFolder();

}  // namespace engine
