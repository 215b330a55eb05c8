#include "engine/files/file_replacement.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <mutex>
#include <set>

namespace engine {
namespace {

/// The names in use, so that two threads may replace one file. A name that a killed program left behind is taken
/// again: such leftovers don't pile up.
class NamesBeside {
public:
    static NamesBeside& Instance() {
        static NamesBeside names;
        return names;
    }
    std::string Take(const std::string& path) {
        const std::lock_guard guard(lock_);
        for (int i = 0;; ++i) {
            std::string name = path + ".new" + (i ? std::to_string(i) : "");
            if (taken_.insert(name).second) return name;
        }
    }
    void GiveBack(const std::string& name) {
        const std::lock_guard guard(lock_);
        taken_.erase(name);
    }

private:
    std::mutex lock_;
    std::set<std::string> taken_;
};

/// Makes the renaming itself last.
void FlushFolderOf(const std::string& path) {
    const std::size_t slash = path.rfind('/');
    const std::string folder = slash == path.npos ? "." : path.substr(0, slash + 1);
    const int file = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0) return;
    ::fsync(file);
    ::close(file);
}

}  // namespace

FileReplacement::FileReplacement(std::string path)
    : path_(std::move(path)), beside_(NamesBeside::Instance().Take(path_)) {
    // Readable by its owner alone: most of these files belong to a player.
    file_ = ::open(beside_.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW | O_CLOEXEC, 0600);
    if (file_ < 0) Fail();
}

FileReplacement::~FileReplacement() {
    if (file_ >= 0) {
        ::close(file_);
        ::unlink(beside_.c_str());
    }
    NamesBeside::Instance().GiveBack(beside_);
}

void FileReplacement::Write(std::string_view piece) {
    while (!problem_ && !piece.empty()) {
        const ssize_t written = ::write(file_, piece.data(), piece.size());
        if (written >= 0)
            piece.remove_prefix(std::size_t(written));
        else if (errno != EINTR)
            Fail();
    }
}

FileProblem FileReplacement::Commit(FileSafety safety) {
    if (problem_) return problem_;
    if (safety == FileSafety::PowerLoss && ::fsync(file_) != 0) Fail();
    // A full disk may show only as the file is closed.
    if (::close(std::exchange(file_, -1)) != 0 && !problem_) Fail();
    if (!problem_ && ::rename(beside_.c_str(), path_.c_str()) != 0) Fail();
    if (problem_)
        ::unlink(beside_.c_str());
    else if (safety == FileSafety::PowerLoss)
        FlushFolderOf(path_);
    return problem_;
}

void FileReplacement::Fail() { problem_ = path_ + ": " + std::strerror(errno); }

}  // namespace engine
