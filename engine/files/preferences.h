#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/data/value.h"
#include "engine/files/files.h"

namespace engine {

/// Moves a file that can't be used out of the way of a new one, instead of writing over it: "x" becomes "x.unreadable".
[[nodiscard]] FileProblem SetFileAside(const std::string& path);

/// The small texts and numbers that the program remembers from run to run, under any text as key:
///   auto& preferences = Application::Current().Get<Preferences>();
/// Changes stay in memory until Save, which writes all or nothing.
class Preferences {
public:
    /// Those in the application's data folder.
    Preferences();

    bool Has(std::string_view key) const { return entries_.Contains(key); }
    /// The default also for an entry of the other kind.
    std::string GetText(std::string_view key, std::string defaultValue = {}) const;
    std::int32_t GetInt(std::string_view key, std::int32_t defaultValue = 0) const;
    void Set(std::string_view key, std::string text) { Store(key, std::move(text)); }
    void Set(std::string_view key, std::int32_t number) { Store(key, std::int64_t(number)); }
    void Delete(std::string_view key);
    void DeleteAll();

    /// Writes only when something has changed. After a problem the next call tries again.
    [[nodiscard]] FileProblem Save();

private:
    void Store(std::string_view key, Value value);

    std::string path_;
    Table entries_;
    bool isChanged_ = false;
};

}  // namespace engine
