#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace test_support {

/// The disk below a folder, which loses all that nobody has waited for when the power fails. What is there already is
/// safe. Programs that use it never wait for a real one.
class UnsafeDisk {
public:
    using Files = std::map<std::string, std::string>;  ///< what they hold, by their names

    explicit UnsafeDisk(std::string folder);
    ~UnsafeDisk();
    UnsafeDisk(const UnsafeDisk&) = delete;

    /// How often this thread has waited for any disk.
    static int Waits();
    /// What may be left if the power fails now: the names are those that were waited for, or the latest.
    std::vector<Files> AfterPowerCut() const;

    std::function<void()> beforeWait;

    /// Somebody waits for a file, or for the names in a folder.
    void Keep(const std::string& path);

private:
    /// A new file may hold the same as another one.
    struct File {
        std::uintmax_t number;
        std::string content;
        auto operator<=>(const File&) const = default;
    };
    using Names = std::map<std::string, File>;

    static File Read(const std::string& path);
    Names Present() const;

    std::string folder_;
    Names lasting_;
    std::set<File> safe_;
};

}  // namespace test_support
