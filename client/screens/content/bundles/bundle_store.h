#pragma once

#include <cstdint>
#include <string>

/// The files of downloaded bundles: one for each address and version. The least recently used go when there are too
/// many.
namespace KestrowLib::BundleStore {

/// Where the file lies, or would. Its folder is there.
std::string PathOf(const std::string& url, std::int32_t version);
bool Contains(const std::string& url, std::int32_t version);
/// After a file was added or used.
void Touch(const std::string& path);
void Remove(const std::string& path);
/// All of them: after an update of the game.
void Clear();

}  // namespace KestrowLib::BundleStore
