#include "engine/files/file_replacement.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

namespace engine {
namespace {

constexpr int MostWriters = 1000;

/// A file that still has this name: whoever wrote to it may have renamed it just now.
bool HasName(int file, const std::string& name) {
    struct stat opened, named;
    return ::fstat(file, &opened) == 0 && ::stat(name.c_str(), &named) == 0 && opened.st_ino == named.st_ino &&
           opened.st_dev == named.st_dev;
}

/// Opens a file beside the path that no other thread or program writes to. A name that a killed program left behind is
/// taken again: such leftovers don't pile up. -1, and the reason in errno, when there is none.
int OpenBeside(const std::string& path, std::string& name) {
    for (int i = 0; i < MostWriters; ++i) {
        name = path + ".new" + (i ? std::to_string(i) : "");
        // Readable by its owner alone: most of these files belong to a player.
        const int file = ::open(name.c_str(), O_WRONLY | O_CREAT | O_NOFOLLOW | O_CLOEXEC, 0600);
        if (file < 0) return -1;
        const bool isTaken = ::flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
        if (!isTaken && HasName(file, name) && ::ftruncate(file, 0) == 0) return file;
        ::close(file);
    }
    errno = EBUSY;
    return -1;
}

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

FileReplacement::FileReplacement(std::string path) : path_(std::move(path)), file_(OpenBeside(path_, beside_)) {
    if (file_ < 0) Fail();
}

FileReplacement::~FileReplacement() {
    if (file_ < 0) return;
    ::unlink(beside_.c_str());
    ::close(file_);  // last: it gives the name free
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
    // A full disk may show only as the file is closed. Another handle to it keeps the name taken meanwhile.
    if (const int closed = ::dup(file_); closed >= 0 && ::close(closed) != 0 && !problem_) Fail();
    if (!problem_ && ::rename(beside_.c_str(), path_.c_str()) != 0) Fail();
    if (problem_)
        ::unlink(beside_.c_str());
    else if (safety == FileSafety::PowerLoss)
        FlushFolderOf(path_);
    ::close(std::exchange(file_, -1));
    return problem_;
}

void FileReplacement::Fail() { problem_ = path_ + ": " + std::strerror(errno); }

}  // namespace engine
