/*
 * Keeps a table of preferences in memory and two JSON files of it on the disk. While unread_ holds
 * a reason, the file has not been read, and entries_ carries only the changes made since; the
 * first Read() that succeeds lays them over the file's entries. Save() writes the file and then
 * its second copy, which Read() falls back on when the file is missing or no JSON object.
 */
#include "engine/files/preferences.h"

#include <cerrno>
#include <cstdio>
#include <cstring>

#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/data/json.h"

namespace engine {
namespace {

constexpr const char* SecondCopy = ".copy";

}  // namespace

FileProblem SetFileAside(const std::string& path) {
    // rename() replaces an earlier ".unreadable", so only the latest one is kept.
    if (std::rename(path.c_str(), (path + ".unreadable").c_str()) == 0 || errno == ENOENT) return {};
    return path + ": " + std::strerror(errno);
}

void MergeChanges(const Table& changes, Table& entries) {
    for (const auto& [key, value] : changes) {
        if (value.IsNothing())
            entries.Remove(key);
        else
            entries.Set(key, value);
    }
}

Preferences::Preferences() : path_(Application::Current().Settings().data + "/preferences.json") {
    Read();
    if (unread_) LogError("The preferences can't be read now: " + *unread_);
}

const Table& Preferences::Read() const {
    const auto text = ReadTextFile(path_, &unread_);
    if (unread_) return entries_;
    auto former = text ? ParseJsonTable(*text) : std::nullopt;
    if (text && !former) {
        LogError("The preferences are no JSON object.");
        if (const auto left = SetFileAside(path_)) LogError("They can't be kept beside the new ones: " + *left);
    }
    if (!former) {
        former = ReadCopy();
        // Makes the next Save() write the file again from the copy.
        isChanged_ |= former.has_value();
    }
    // The file's entries take the place of the pending changes, which are then applied to them:
    // Delete("a") on an unread file left "a" as nothing, and that now removes the file's "a".
    if (former) MergeChanges(std::exchange(entries_, std::move(*former)), entries_);
    return entries_;
}

std::optional<Table> Preferences::ReadCopy() const {
    const auto text = ReadTextFile(path_ + SecondCopy);
    auto copy = text ? ParseJsonTable(*text) : std::nullopt;
    if (copy) LogWarning("The preferences are those of their second copy.");
    return copy;
}

std::string Preferences::GetText(std::string_view key, std::string defaultValue) const {
    const auto* text = Entries()[key].If<std::string>();
    return text ? *text : defaultValue;
}

std::int32_t Preferences::GetInt(std::string_view key, std::int32_t defaultValue) const {
    const Value& value = Entries()[key];
    return value.IsInteger() ? std::int32_t(value.ToInt64()) : defaultValue;
}

void Preferences::Store(std::string_view key, Value value) {
    const Value* present = Entries().Find(key);
    // Kinds count too: the Int32 5 is not the Int64 5, so Set() hands on every number as 64 bits.
    if (present && *present == value) return;
    entries_.Set(key, std::move(value));
    isChanged_ = true;
}

void Preferences::Delete(std::string_view key) {
    Entries();
    if (unread_)
        Store(key, Value());
    else if (entries_.Remove(key))
        isChanged_ = true;
}

void Preferences::DeleteAll() {
    isChanged_ |= !Entries().IsEmpty() || unread_;
    entries_.Clear();
    // Otherwise the next Entries() would read the file and bring the old entries back.
    unread_ = {};
}

/// It is the second copy that waits for the disk, and then for the names of both: after a power cut the file is the
/// latest one, or has lost its content and makes way for the copy.
FileProblem Preferences::Save(FileSafety safety) {
    if (!isChanged_) return {};
    Entries();
    if (unread_) return unread_;
    FileProblem problem = MakeFolders(Application::Current().Settings().data);
    const std::string text = WriteJson(entries_).value();
    // Waits for the disk unless an earlier Save() of this run has put a second copy there to fall
    // back on.
    if (!problem) problem = ReplaceFile(path_, text, isCopied_ ? FileSafety::Crash : FileSafety::PowerLoss);
    if (problem || (isCopied_ && safety == FileSafety::Crash)) return problem;
    const FileProblem lost = ReplaceFile(path_ + SecondCopy, text);
    if (lost) LogWarning("The preferences have no second copy: " + *lost);
    // With isCopied_ set, the file above was written without waiting. As the new copy failed, the
    // file is written again, this time to the disk. This needs the old isCopied_, so it comes
    // before the next line.
    if (lost && isCopied_) problem = ReplaceFile(path_, text);
    isCopied_ = !lost;
    isChanged_ = problem.has_value();
    return problem;
}

}  // namespace engine
