#pragma once

#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>

#include "client/base/util/text/path_utils.h"
#include "engine/data/value.h"
#include "engine/files/files.h"

/// Whole files with a line in the log for what goes wrong. With `base64` a file holds one line of Base64.
namespace KestrowLib::Utils {

/// Nothing for a file that isn't there or can't be read.
std::optional<std::string> ReadTextFromFile(const std::string& filename, bool base64 = false);
/// Nothing as well for a text that is no JSON object.
std::optional<engine::Table> ReadHashFromFile(const std::string& filename, bool base64 = false);

/// The old content stays whole until the new one is. False when it wasn't written.
bool WriteToFile(const std::string& filename, std::string_view text, bool base64 = false);
bool WriteToFile(const std::string& filename, const engine::Table& hash, bool base64 = false);

/// Byte for byte. False when there is no such file, or it can't be copied.
bool CopyTo(const std::string& inputPath, const std::string& outputPath);
/// Until the input ends.
void CopyTo(std::istream& input, std::ostream& output);

using engine::FileExists;
inline bool DirExists(const std::string& path) { return engine::FolderExists(path); }
/// With all that is missing above it.
void CreateDirs(const std::string& path);
inline void CreateDir(const std::string& parent, const std::string& folder) {
    CreateDirs(CombinePaths({parent, folder}));
}
void DeleteFile(const std::string& fileName);

}  // namespace KestrowLib::Utils
