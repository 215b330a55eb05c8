#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Why a file operation failed, in words for a log line; nothing when it succeeded:
///   if (const auto problem = ReplaceFile(path, text)) LogError("The settings are not saved: " + *problem);
using FileProblem = std::optional<std::string>;

/// The whole content. Nothing when there is no such file, and when it can't be read: `problem` tells the two apart, so
/// that a file which can't be read today is not taken for a missing one and written over.
std::optional<std::string> ReadWholeFile(const std::string& path, FileProblem* problem = nullptr);
/// The same for text: a leading byte-order mark is left out.
std::optional<std::string> ReadTextFile(const std::string& path, FileProblem* problem = nullptr);

/// What a new content has to survive. The old content is whole until the new one is, in either case.
enum class FileSafety {
    PowerLoss,  ///< on the disk when the call returns: what belongs to the player
    Crash,      ///< quicker: what can be fetched or made again
};

/// Writes beside the file and renames over it. The folder must exist.
[[nodiscard]] FileProblem ReplaceFile(const std::string& path, std::string_view content,
                                      FileSafety safety = FileSafety::PowerLoss);
/// Replaces `to` in the same way. Copying a file onto itself changes nothing.
[[nodiscard]] FileProblem CopyFile(const std::string& from, const std::string& to,
                                   FileSafety safety = FileSafety::Crash);

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
/// In bytes; nothing when there is no such file.
std::optional<std::uint64_t> FileSize(const std::string& path);
/// With every missing folder above it.
[[nodiscard]] FileProblem MakeFolders(const std::string& path);
/// A file, or a folder with all it holds; links are removed, not followed. What isn't there is no problem.
[[nodiscard]] FileProblem Remove(const std::string& path);

/// Names of what lies directly in the folder, in order of the alphabet. Empty when there is no such folder.
std::vector<std::string> FilesIn(const std::string& folder);
std::vector<std::string> FoldersIn(const std::string& folder);
/// Bytes that may still be written to the volume of this folder, 0 when it is not known.
std::uint64_t FreeSpace(const std::string& folder);

/// `folder/relative`, or nothing when that would lead out of the folder: for names that come from outside.
std::optional<std::string> PathInside(const std::string& folder, const std::string& relative);
/// One file name made of any text: what could mean a folder, or anything else to some system, becomes "_".
std::string SafeFileName(std::string_view text);

}  // namespace engine
