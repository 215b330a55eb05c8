/*
 * Keeps downloaded bundles as files in one cache folder and holds their total size under a limit.
 * There is no index: the name of a file tells its address and version, and its write time tells
 * when it was last used. So Touch has to follow each addition or use, as it both renews that time
 * and deletes the oldest files.
 */
#include "client/screens/content/bundles/bundle_store.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/base/util/text/path_utils.h"
#include "engine/app/application.h"
#include "engine/files/files.h"

namespace KestrowLib::BundleStore {
namespace {

namespace fs = std::filesystem;

// In bytes: 300 * 1,048,576 = 314,572,800.
constexpr std::uintmax_t MostBytes = 300 << 20;

std::string Folder() { return Utils::CombinePaths({engine::Application::Current().Settings().data, "bundle_cache"}); }

void LogProblem(const engine::FileProblem& problem) {
    if (problem) KWLog::E(CommonLogCategories::AssetBundles)("{0}", *problem);
}

struct StoredFile {
    fs::path path;
    std::uintmax_t size;
    fs::file_time_type used;
};

}  // namespace

std::string PathOf(const std::string& url, std::int32_t version) {
    LogProblem(engine::MakeFolders(Folder()));
    return Utils::CombinePaths(
        {Folder(), Kestrow::SDK::Extensions::CipherExt::GenerateFileName(url) + "." + std::to_string(version)});
}

bool Contains(const std::string& url, std::int32_t version) {
    // Version 0 never counts as stored, even if a file with that ending exists.
    return version != 0 && engine::FileExists(PathOf(url, version));
}

void Touch(const std::string& path) {
    std::error_code ignored;
    // Comes before the listing, so that this file sorts as the newest.
    fs::last_write_time(path, fs::file_time_type::clock::now(), ignored);

    std::vector<StoredFile> files;
    std::uintmax_t total = 0;
    for (const std::string& name : engine::FilesIn(Folder())) {
        const fs::path file = fs::path(Folder()) / name;
        const auto size = engine::FileSize(file.string()).value_or(0);
        files.push_back({file, size, fs::last_write_time(file, ignored)});
        total += size;
    }
    std::ranges::sort(files, {}, &StoredFile::used);
    for (const StoredFile& file : files) {
        // Oldest first, until the rest fits: with 50, 80 and 200 MiB the total is 330, so the 50
        // go and 280 stay. The file just touched is kept even if it alone exceeds the limit.
        if (total <= MostBytes || file.path == fs::path(path)) break;
        LogProblem(engine::Remove(file.path.string()));
        total -= file.size;
    }
}

void Remove(const std::string& path) { LogProblem(engine::Remove(path)); }
void Clear() { LogProblem(engine::Remove(Folder())); }

}  // namespace KestrowLib::BundleStore
