/*
 * Checks on real files in temporary folders that reading, replacing, copying and removing keep the
 * data whole, also when writes fail or two writers meet. The functions that change files return a
 * problem that is true on failure, so EXPECT_FALSE around them means success. New content is
 * collected by a FileReplacement and shows under the file's name only after Commit. The last tests
 * cover the folders a program claims for itself, which are free again when their OwnFolder is
 * destroyed.
 */
#include "engine/files/files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "engine/files/file_replacement.h"
#include "engine/files/program_folders.h"
#include "tests/support/console_capture.h"
#include "tests/support/files.h"

namespace engine {
namespace {

using test_support::TemporaryFolder;
using test_support::WriteFile;
using Names = std::vector<std::string>;

/// As if the disk were full: no file can grow beyond so many bytes.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &before_);
        // Lowers just the soft limit; with the hard limit untouched the process may raise it again
        // afterwards.
        const rlimit limit{bytes, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
        // Going beyond the limit sends this signal, which ends the process by default. Ignored, it
        // lets the write fail with an error as on a full disk.
        formerHandler_ = std::signal(SIGXFSZ, SIG_IGN);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before_);
        std::signal(SIGXFSZ, formerHandler_);
    }

private:
    rlimit before_{};
    void (*formerHandler_)(int);
};

TEST(Files, AFailedWriteLeavesTheOldContentAndNothingElse) {
    const TemporaryFolder folder;
    const std::string file = folder / "save", other = folder / "other";
    WriteFile(other, std::string(100'000, 'x'));
    ASSERT_FALSE(ReplaceFile(file, "old"));
    {
        // 100,000 bytes don't fit under 50,000, so both writes break off part way. The limit holds
        // for the whole process and ends with this block.
        const FullDisk disk(50'000);
        EXPECT_TRUE(ReplaceFile(file, std::string(100'000, 'n')));
        EXPECT_TRUE(CopyFile(other, file));
    }
    {
        // Destroyed without Commit, so "half" must not reach the file or stay behind beside it.
        FileReplacement abandoned(file);
        abandoned.Write("half");
    }
    EXPECT_EQ(ReadWholeFile(file), "old");
    EXPECT_EQ(FilesIn(folder / "."), (Names{"other", "save"}));
}

TEST(Files, TwoWritersOfOneFileDontMix) {
    const TemporaryFolder folder;
    FileReplacement first(folder / "a"), second(folder / "a");
    first.Write("first ");
    second.Write("second");
    first.Write("writer");
    // Each writer has its own copy until it commits, and the last commit wins: the file ends as
    // "first writer" although second wrote in between.
    EXPECT_FALSE(second.Commit());
    EXPECT_FALSE(first.Commit());
    EXPECT_EQ(ReadWholeFile(folder / "a"), "first writer");
}

TEST(Files, TwoProgramsThatWriteOneFileDontMix) {
    const TemporaryFolder folder;
    int begun[2];
    ASSERT_EQ(pipe(begun), 0);
    const pid_t other = fork();
    if (other == 0) {
        char byte;
        // Waits for the byte the parent sends once its own replacement is half written, which
        // makes the two overlap on each run.
        const bool isReady = read(begun[0], &byte, 1) == 1;
        // _exit skips destructors and exit handlers; the child shares the parent's folder and must
        // not clean it up. The exit code carries the result to waitpid.
        _exit(isReady && !ReplaceFile(folder / "a", "of the other program") ? 0 : 1);
    }
    FileReplacement file(folder / "a");
    file.Write("whole ");
    ASSERT_EQ(write(begun[1], "x", 1), 1);
    int result = -1;
    ASSERT_EQ(waitpid(other, &result, 0), other);
    EXPECT_EQ(result, 0);
    EXPECT_EQ(ReadWholeFile(folder / "a"), "of the other program");
    file.Write("content");
    EXPECT_FALSE(file.Commit());
    EXPECT_EQ(ReadWholeFile(folder / "a"), "whole content");
    EXPECT_EQ(FilesIn(folder / "."), Names{"a"});
}

TEST(Files, ReadingTellsMissingFromUnreadable) {
    const TemporaryFolder folder;
    FileProblem problem;
    EXPECT_FALSE(ReadWholeFile(folder / "none", &problem));
    // A missing file gives no content but no problem either; a folder in place of a file gives a
    // problem.
    EXPECT_FALSE(problem);
    EXPECT_FALSE(ReadWholeFile(folder / ".", &problem));
    EXPECT_TRUE(problem);
    WriteFile(folder / "text", "\xEF\xBB\xBFmarked");
    // The three bytes in front are the UTF-8 byte order mark, which ReadTextFile leaves out. The
    // success also has to clear the problem of the call before.
    EXPECT_EQ(ReadTextFile(folder / "text", &problem), "marked");
    EXPECT_FALSE(problem);
}

TEST(Files, CopiesWholeFilesAndNeverEmptiesItsSource) {
    const TemporaryFolder folder;
    const std::string content(100'000, 'c');
    WriteFile(folder / "a", content);
    EXPECT_FALSE(CopyFile(folder / "a", folder / "b"));
    // The same file under another spelling: opening it for writing before reading would empty it.
    EXPECT_FALSE(CopyFile(folder / "b", folder / "./b"));
    EXPECT_EQ(ReadWholeFile(folder / "b"), content);
    EXPECT_TRUE(CopyFile(folder / "none", folder / "b"));
    EXPECT_EQ(ReadWholeFile(folder / "b"), content);
}

TEST(Files, RemovesAFolderWithoutFollowingItsLinks) {
    const TemporaryFolder folder;
    ASSERT_FALSE(MakeFolders(folder / "a/b/c"));
    ASSERT_FALSE(MakeFolders(folder / "kept"));
    WriteFile(folder / "kept/file", "x");
    std::filesystem::create_symlink(folder / "kept", folder / "a/link");
    EXPECT_FALSE(Remove(folder / "a"));
    // Removing what is already gone counts as success.
    EXPECT_FALSE(Remove(folder / "a"));
    EXPECT_EQ(FoldersIn(folder / "."), Names{"kept"});
    EXPECT_EQ(FilesIn(folder / "kept"), Names{"file"});
}

TEST(Files, OutsideNamesStayInsideTheirFolder) {
    EXPECT_EQ(PathInside("data", "a/../b.txt"), "data/b.txt");
    // A path is refused when it is absolute or empty, or climbs out on balance: a/../../x goes
    // down one level and up two.
    for (const char* path : {"", "..", "../x", "a/../../x", "/etc/passwd"}) EXPECT_FALSE(PathInside("data", path));
    const struct {
        const char *text, *name;
    } names[] = {{"a/b:c", "a_b_c"}, {"..", "_.."}, {"", "_"}, {"Ñandú 1.png", "Ñandú 1.png"}, {"a\nb", "a_b"}};
    for (const auto& [text, name] : names) EXPECT_EQ(SafeFileName(text), name);
    // Common Linux file systems allow 255 bytes for a name.
    EXPECT_LT(SafeFileName(std::string(1000, 'x')).size(), 256u);
}

// A second game must neither play as the same person nor write over the first one's files.
TEST(ProgramFolders, BelongToOneProgramAtATime) {
    const TemporaryFolder home;
    {
        const OwnFolder first(home / "game/"), second(home / "game/"), third(home / "game/");
        EXPECT_EQ(first.Path(), home / "game/");
        // The number goes after the name, not after the closing slash.
        EXPECT_EQ(second.Path(), home / "game-2");
        EXPECT_EQ(third.Path(), home / "game-3");
        EXPECT_TRUE(FolderExists(second.Path()));
    }
    const OwnFolder again(home / "game/");
    EXPECT_EQ(again.Path(), home / "game/");

    WriteFile(home / "file", "");
    EXPECT_EQ(OwnFolder(home / "file/game").Path(), home / "file/game");  // nothing can be stored there
}

TEST(ProgramFolders, AreWaitedForWhileTheProgramBeforeEnds) {
    const TemporaryFolder home;
    std::optional<OwnFolder> former(home / "game");
    int waits = 0;
    const OwnFolder next(home / "game", [&] {
        // The callback is asked while the folder is taken, and true means keep waiting. The former
        // owner leaves in the third call, so next gets the folder itself.
        if (++waits == 3) former.reset();
        return true;
    });
    EXPECT_EQ(next.Path(), home / "game");
    EXPECT_EQ(waits, 3);
    // Counts on from 3: calls four and five say wait, the sixth gives up, and a numbered folder is
    // taken instead.
    const OwnFolder another(home / "game", [&] { return ++waits < 6; });
    EXPECT_EQ(another.Path(), home / "game-2");
    EXPECT_EQ(waits, 6);
}

TEST(ProgramFolders, AreFoundOrReplaced) {
    const TemporaryFolder home;
    setenv("XDG_DATA_HOME", (home / "home").c_str(), 1);
    const std::string folder = DefaultDataFolder("maker", "game");
    EXPECT_EQ(folder, home / "home/maker/game/");
    EXPECT_TRUE(FolderExists(folder));

    const test_support::ConsoleCapture capture;
    WriteFile(home / "file", "");
    // A file can't hold folders, so another folder must be found, with one line on the console.
    setenv("XDG_DATA_HOME", (home / "file").c_str(), 1);
    const std::string instead = DefaultDataFolder("maker", "game");
    // The variable belongs to the whole process and would point later tests at a folder that is
    // gone.
    unsetenv("XDG_DATA_HOME");
    EXPECT_TRUE(FolderExists(instead));
    EXPECT_EQ(capture.Lines().size(), 1u);
    EXPECT_FALSE(Remove(instead));
    EXPECT_TRUE(FolderExists(DefaultAssetsFolder()));
}

}  // namespace
}  // namespace engine
