#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "client/base/core/diagnostics/common_log_categories.h"
#include "client/screens/content/downloads/file_type.h"
#include "engine/data/value.h"

namespace KestrowLib {

inline constexpr auto DownloadLog = CommonLogCategories::DownloadController;

/// The downloaded files on the device: one folder for each kind, and "cache.json", which says how long each file
/// counts. What it doesn't mention is no copy of anything and is cleared away, so nothing half survives a crash.
///
/// Deletions and changes are gathered and carried out by a flush, while nothing is being downloaded.
class DownloadCache {
public:
    /// The format of the files; others are dropped.
    static constexpr std::int32_t CacheVersion = 4;

    DownloadCache();

    /// The scene that is on. Marks what doesn't count any more, and tries the disk again after an error.
    void Initialize(const std::string& scene);
    bool Initialized() const { return isInitialized_; }
    /// Nothing is read or written until the next Initialize.
    bool HasDiskErrors() const { return hasDiskErrors_; }

    /// There is a whole file that counts. It stays then, if it was to be deleted.
    bool CheckCache(const std::string& fileName, FileType type);
    /// The file has just been loaded or used: its time begins anew.
    void UpdateCache(const std::string& fileName, FileType type, CacheType cacheType, const std::string& value);
    void RemoveCache(const std::string& fileName, FileType type, bool deleteOnDisk);
    /// Where the file of that name lies, or would.
    std::string PathOf(const std::string& fileName, FileType type) const;

    /// After so many seconds, at least one.
    void Flush(float seconds);
    /// Once a frame. A due flush waits until the downloads are idle.
    void Update(float seconds, bool isIdle);

    /// How many files a flush deletes, and one more; 0 for all.
    std::int32_t PurgeRate = 0;
    std::string Root() const { return root_; }

private:
    bool IsValid(const std::string& fileName, FileType type) const;
    engine::Table& Section(FileType type);
    void LoadDescriptor();
    bool SaveDescriptor();
    void CheckServerVersion();
    void Scan(FileType type, const std::string& name);
    void RemoveUnknownFolders();
    void EnterMemoryOnlyMode(const char* message, const std::string& problem);
    bool FlushNow();

    std::string root_;
    std::string sceneName_;
    engine::Table descriptor_;
    std::int32_t serverVersion_ = 0;
    std::set<std::string> pendingToBeRemoved_;
    bool isInitialized_ = false;
    bool hasDiskErrors_ = false;
    bool isFlushWanted_ = false;
    float flushTimer_ = 0;
};

}  // namespace KestrowLib
