#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/data/value.h"
#include "engine/files/files.h"

namespace engine {

/// Moves a file that can't be used out of the way of a new one, instead of writing over it: "x" becomes "x.unreadable".
[[nodiscard]] FileProblem SetFileAside(const std::string& path);

/// Sets the entries that were changed, and removes those that are nothing in `changes`.
void MergeChanges(const Table& changes, Table& entries);

/// The small texts and numbers that the program remembers from run to run, under any text as key:
///   auto& preferences = Application::Current().Get<Preferences>();
/// Changes stay in memory until Save, which writes all or nothing. A file that can't be opened now (too many are open)
/// is tried again with each use, and never written over unread. One that makes no sense is set aside, and its second
/// copy taken: some things are known to this device alone.
class Preferences {
public:
    /// The ones in the application's data folder.
    Preferences();

    bool Has(std::string_view key) const { return !Entries()[key].IsNothing(); }
    /// The default also for an entry of the other kind.
    std::string GetText(std::string_view key, std::string defaultValue = {}) const;
    std::int32_t GetInt(std::string_view key, std::int32_t defaultValue = 0) const;
    void Set(std::string_view key, std::string text) { Store(key, std::move(text)); }
    void Set(std::string_view key, std::int32_t number) { Store(key, std::int64_t(number)); }
    void Delete(std::string_view key);
    void DeleteAll();

    /// Writes only when something has changed. After a problem the next call tries again. What only has to survive a
    /// crash stays changed for the next call that wants more, and nobody waits for the disk: a power cut may take that,
    /// but nothing that was saved before.
    [[nodiscard]] FileProblem Save(FileSafety safety = FileSafety::PowerLoss);

private:
    const Table& Entries() const { return unread_ ? Read() : entries_; }
    const Table& Read() const;
    std::optional<Table> ReadCopy() const;
    void Store(std::string_view key, Value value);

    std::string path_;
    mutable Table entries_;  ///< while the file is unread: what has changed, nothing for what was deleted
    mutable FileProblem unread_ = "";
    mutable bool isChanged_ = false;
    bool isCopied_ = false;  ///< this run has brought a second copy to the disk
};

}  // namespace engine
