/*
 * Reads, replaces and lists files, and turns names from outside into usable paths. Both reading
 * functions and CopyFile take their content from ReadBlocks; new content goes through a
 * FileReplacement, so the target keeps its old content until Commit(). The std::filesystem calls
 * that touch the disk get an error_code, so that a failure is answered as a problem, nothing,
 * false, zero or a shorter list instead of an exception.
 */
#include "engine/files/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>

#include "engine/culture/unicode.h"
#include "engine/files/file_replacement.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr std::size_t BlockSize = 32768;
// A UTF-16 unit takes at most 3 bytes in UTF-8. With the "_" of SafeFileName and the ".new999" of
// a FileReplacement, 240 bytes become 248.
constexpr std::size_t LongestName = 80;  // UTF-16 units, at most 240 bytes; systems allow 255

ssize_t ReadBlock(int file, std::string& block) {
    for (;;) {
        const ssize_t size = ::read(file, block.data(), block.size());
        // A signal may interrupt a read before it got anything; that is no failure.
        if (size >= 0 || errno != EINTR) return size;
    }
}

/// Hands the content on in blocks. Answers whether it was read to its end; that a file is missing is no problem.
template <class Take>
bool ReadBlocks(const std::string& path, FileProblem& problem, Take take) {
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    std::string block(BlockSize, '\0');
    ssize_t size = file < 0 ? -1 : ReadBlock(file, block);
    for (; size > 0; size = ReadBlock(file, block)) take(std::string_view(block).substr(0, std::size_t(size)));
    // errno is that of the failed open or read, so close() comes later: it may change it. Blocks
    // before a failure are already handed on, and the caller has to drop them when the answer is
    // false.
    if (size < 0 && errno != ENOENT) problem = path + ": " + std::strerror(errno);
    if (file >= 0) ::close(file);
    return size == 0;
}

FileProblem ProblemOf(const std::string& path, const std::error_code& error) {
    return error ? FileProblem(path + ": " + error.message()) : std::nullopt;
}

std::vector<std::string> NamesIn(const std::string& folder, bool folders) {
    std::vector<std::string> names;
    std::error_code error;
    // A folder that can't be opened gives no names; an error on the way ends the list early.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code ignored;
        if (folders ? entry->is_directory(ignored) : entry->is_regular_file(ignored))
            names.push_back(entry->path().filename().string());
    }
    // Directories are read in no fixed order. Sorting goes by bytes, so "B" stands before "a".
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace

std::optional<std::string> ReadWholeFile(const std::string& path, FileProblem* problem) {
    std::string content;
    FileProblem found;
    const bool isWhole = ReadBlocks(path, found, [&](std::string_view block) { content += block; });
    if (problem) *problem = std::move(found);
    return isWhole ? std::optional(std::move(content)) : std::nullopt;
}

std::optional<std::string> ReadTextFile(const std::string& path, FileProblem* problem) {
    auto text = ReadWholeFile(path, problem);
    if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
    return text;
}

FileProblem ReplaceFile(const std::string& path, std::string_view content, FileSafety safety) {
    FileReplacement file(path);
    file.Write(content);
    return file.Commit(safety);
}

FileProblem CopyFile(const std::string& from, const std::string& to, FileSafety safety) {
    std::error_code ignored;
    if (fs::equivalent(from, to, ignored)) return {};
    FileReplacement file(to);
    FileProblem problem;
    // A missing source is no problem to ReadBlocks, but it is one here. Returning without Commit()
    // leaves `to` as it was, and the destructor removes what was written beside it.
    if (!ReadBlocks(from, problem, [&](std::string_view block) { file.Write(block); }))
        return problem ? problem : from + ": " + std::strerror(ENOENT);
    return file.Commit(safety);
}

bool FileExists(const std::string& path) {
    std::error_code ignored;
    return fs::is_regular_file(path, ignored);
}

bool FolderExists(const std::string& path) {
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}

std::optional<std::uint64_t> FileSize(const std::string& path) {
    std::error_code error;
    const auto size = fs::file_size(path, error);
    return error ? std::nullopt : std::optional<std::uint64_t>(size);
}

FileProblem MakeFolders(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return ProblemOf(path, error);
}

FileProblem Remove(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
    return ProblemOf(path, error);
}

std::vector<std::string> FilesIn(const std::string& folder) { return NamesIn(folder, false); }
std::vector<std::string> FoldersIn(const std::string& folder) { return NamesIn(folder, true); }

std::uint64_t FreeSpace(const std::string& folder) {
    std::error_code error;
    const fs::space_info space = fs::space(folder, error);
    return error ? 0 : space.available;
}

std::optional<std::string> PathInside(const std::string& folder, const std::string& relative) {
    const fs::path clean = fs::path(relative).lexically_normal();
    // Normalized, "a/../b" is "b" and "a/../../b" is "../b": a ".." that leads out stands first,
    // so the first part tells enough. An empty path has no first part and must be caught before.
    if (clean.empty() || clean.is_absolute() || *clean.begin() == "..") return {};
    return (fs::path(folder) / clean).string();
}

std::string SafeFileName(std::string_view text) {
    std::string name(CutToUtf16Length(text, LongestName));
    // The cast keeps the bytes of UTF-8 letters, which are negative where char is signed.
    // Different texts may get one name: "a/b" and "a:b" both become "a_b".
    for (char& c : name)
        if (static_cast<unsigned char>(c) < ' ' || std::strchr("/\\:*?\"<>|", c)) c = '_';
    // Covers "." and "..", which mean folders.
    if (name.empty() || name[0] == '.') name.insert(0, "_");
    return name;
}

}  // namespace engine
