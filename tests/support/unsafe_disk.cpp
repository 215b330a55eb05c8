/*
 * Lets tests look at what a power failure would leave: the fsync at the end stands in for the
 * system's, waits for no real disk and tells this thread's UnsafeDisk which file or folder was
 * meant, from which AfterPowerCut works out the possible remains.
 */
#include "tests/support/unsafe_disk.h"

#include <sys/stat.h>

#include <filesystem>

#include "tests/support/files.h"

namespace test_support {
namespace {

namespace fs = std::filesystem;

thread_local int waits = 0;
thread_local UnsafeDisk* disk = nullptr;

}  // namespace

// Present() reads folder_, so that has to be declared before lasting_.
UnsafeDisk::UnsafeDisk(std::string folder) : folder_(std::move(folder)), lasting_(Present()) {
    for (const auto& [name, file] : lasting_) safe_.insert(file);
    disk = this;
}
UnsafeDisk::~UnsafeDisk() { disk = nullptr; }

int UnsafeDisk::Waits() { return waits; }

std::vector<UnsafeDisk::Files> UnsafeDisk::AfterPowerCut() const {
    std::vector<Files> possible;
    for (const Names& names : {lasting_, Present()}) {
        Files& files = possible.emplace_back();
        // A file is safe only with the very content it had when waited for: synced as "a", then
        // rewritten as "b" without a wait, it comes out empty under the latest names.
        for (const auto& [name, file] : names) files[name] = safe_.contains(file) ? file.content : "";
    }
    return possible;
}

void UnsafeDisk::Keep(const std::string& path) {
    if (beforeWait) beforeWait();
    if (!fs::is_directory(path))
        safe_.insert(Read(path));
    else if (fs::equivalent(path, folder_))
        lasting_ = Present();
}

UnsafeDisk::File UnsafeDisk::Read(const std::string& path) {
    struct stat status {};
    ::stat(path.c_str(), &status);
    return {status.st_ino, ReadFile(path)};
}

UnsafeDisk::Names UnsafeDisk::Present() const {
    Names names;
    for (const auto& entry : fs::directory_iterator(folder_))
        if (entry.is_regular_file()) names[entry.path().filename()] = Read(entry.path());
    return names;
}

}  // namespace test_support

extern "C" int fsync(int file) {
    using namespace test_support;
    ++waits;
    if (disk) disk->Keep(fs::read_symlink("/proc/self/fd/" + std::to_string(file)));
    return 0;
}
