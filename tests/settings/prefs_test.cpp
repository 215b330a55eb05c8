#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "client/servers/settings/cipher.h"
#include "client/servers/settings/prefs_keeper.h"
#include "engine/data/json.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "tests/settings/settings_test.h"
#include "tests/support/console_capture.h"
#include "tests/support/unsafe_disk.h"

namespace KestrowLib {
namespace {

using engine::Table;

/// Written by an earlier build, with another library.
constexpr const char* OldFile =
    "AQIDBAUGBwiBG3jd1/++xWZIwCejKV7VPgA62q3RkK3qCmlb4xUGHAqjm0ad2PDUjlSXfHVslRj7S+G6DHLqkQ==";

class PrefsTest : public test_support::SettingsTest {
protected:
    std::string File() const { return storage.folder + "/.prefs_" + storage.backOffice; }
    std::string FileText() const { return Cipher::Decrypt(test_support::ReadFile(File()), storage.passPhrase); }
    static std::string KnownKeys() { return Prefs::Get("_internal.known_keys", ""); }
    test_support::ConsoleCapture console;
};

TEST_F(PrefsTest, ReadsFilesOfEarlierBuilds) {
    test_support::WriteFile(File(), OldFile);
    Restart();
    EXPECT_EQ(Prefs::Get("deviceId", "", false, true), "Zoë-7");
    EXPECT_EQ(test_support::ReadFile(File()), OldFile) << "nothing has changed, nothing is written";

    const char* const versionAsText = R"({"_internal.version_number":"1","deviceId":"Ada-3"})";
    test_support::WriteFile(File(), Cipher::Encrypt(versionAsText, storage.passPhrase));
    Restart();
    EXPECT_EQ(Prefs::Get("deviceId", "", false, true), "Ada-3");
}

TEST_F(PrefsTest, EnciphersEachTextAnew) {
    const std::string once = Cipher::Encrypt("x", "phrase");
    EXPECT_EQ(once.size(), 24u);
    EXPECT_NE(once, Cipher::Encrypt("x", "phrase"));
    EXPECT_EQ(Cipher::Decrypt(once, "phrase"), "x");

    std::string text = "before";
    EXPECT_TRUE(Cipher::TryDecrypt("", "phrase", text));
    EXPECT_EQ(text, "");
    for (const char* broken : {"no Base64", "AQIDBAUG", "AQIDBAUGBwiBG3jd"})
        EXPECT_FALSE(Cipher::TryDecrypt(broken, "phrase", text)) << broken;
}

TEST_F(PrefsTest, KeepsValuesOfEveryKindInEveryPlace) {
    const auto set = [](bool secure, bool persistent) {
        Prefs::Set("flag", true, secure, true, persistent);
        Prefs::Set("number", std::int64_t(1) << 40, secure, true, persistent);
        Prefs::Set("share", 0.25f, secure, true, persistent);
        Prefs::Set("text", "Zoë {0} # .", secure, true, persistent);
        Prefs::Set("table", Table{{"a", "b"}}, secure, true, persistent);
    };
    const auto check = [](bool secure, bool persistent) {
        EXPECT_EQ(Prefs::Get("flag", false, secure, persistent), true);
        EXPECT_EQ(Prefs::Get("number", std::int64_t(0), secure, persistent), std::int64_t(1) << 40);
        EXPECT_EQ(Prefs::Get("share", 0.f, secure, persistent), 0.25f);
        EXPECT_EQ(Prefs::Get("text", "", secure, persistent), "Zoë {0} # .");
        EXPECT_EQ(Prefs::Get("table", Table(), secure, persistent), (Table{{"a", "b"}}));
        EXPECT_EQ(Prefs::Get("missing", 7, secure, persistent), 7);
        const auto service = IOC::ActiveContainer::Resolve<IPrefsService>();
        EXPECT_EQ(service->Get("share", 0.f, secure, persistent), 0.25f);
    };
    for (const bool secure : {false, true})
        for (const bool persistent : {false, true}) {
            SCOPED_TRACE(testing::Message() << "secure " << secure << ", persistent " << persistent);
            set(secure, persistent);
            check(secure, persistent);
            Prefs::Save();
            Restart();
            check(secure, persistent);
            Prefs::DeleteKey("text", secure, true, persistent);
            EXPECT_FALSE(Prefs::HasKey("text", secure, persistent));
        }
    EXPECT_TRUE(console.Lines().empty()) << "nothing to complain about";
}

TEST_F(PrefsTest, GivesTheDefaultForWhatMakesNoSense) {
    Prefs::Set("answer", "1");
    EXPECT_TRUE(Prefs::Get("answer", true)) << "only True and False are truths";
    Prefs::Set("pin", "hunter2", true);
    EXPECT_EQ(Prefs::Get("pin", 5, true), 5);
    for (const auto& line : console.Lines()) EXPECT_THAT(line.text, testing::Not(testing::HasSubstr("hunter2")));

    auto& entries = application->Get<engine::Preferences>();
    entries.Set(Prefs::GenerateKey("pin", true), "damaged");
    EXPECT_EQ(Prefs::Get("pin", "none", true), "none");
}

TEST_F(PrefsTest, HidesSecretsOnTheDevice) {
    Prefs::Set("login", "hunter2", true);
    Prefs::Set("device", "tablet-17", false, true, true);
    const std::string plain = test_support::ReadFile(folder / "data/preferences.json");
    EXPECT_THAT(plain, testing::Not(testing::AnyOf(testing::HasSubstr("login"), testing::HasSubstr("hunter2"))));
    EXPECT_THAT(test_support::ReadFile(File()), testing::Not(testing::HasSubstr("tablet")));
    EXPECT_EQ(std::filesystem::status(File()).permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST_F(PrefsTest, RemembersItsKeysAndVersion) {
    EXPECT_EQ(FileText(), R"({"_internal.version_number":1})");
    EXPECT_EQ(Prefs::Get("_internal.version_number", 0, true), 1);

    Prefs::Set("a", "1");
    Prefs::Set("b", "1", true);
    Prefs::Save();
    EXPECT_THAT(KnownKeys(), testing::HasSubstr(R"("a")"));
    EXPECT_THAT(KnownKeys(), testing::HasSubstr(Prefs::GenerateKey("b", true)));
    Prefs::DeleteKey("b", true);
    Prefs::Save();
    EXPECT_THAT(KnownKeys(), testing::Not(testing::HasSubstr(Prefs::GenerateKey("b", true))));
    EXPECT_THAT(KnownKeys(), testing::HasSubstr("_internal.known_keys"));

    Prefs::DeleteAll();
    Prefs::Set("KWKochava_sent_login_3d", "True");
    Prefs::Save();
    Restart();
    EXPECT_FALSE(Prefs::HasKey("a"));
    EXPECT_FALSE(Prefs::HasKey("KWKochava_sent_login_3d")) << "cleaned up where there is no version";
    EXPECT_EQ(Prefs::Get("_internal.version_number", 0, true), 1);
}

TEST_F(PrefsTest, SetsAsideWhatItCanNotRead) {
    Prefs::Set("device", "tablet-17", false, true, true);
    const std::string written = test_support::ReadFile(File());
    storage.passPhrase = "another one";
    Restart();
    EXPECT_FALSE(Prefs::HasKey("device", false, true));
    EXPECT_EQ(FileText(), R"({"_internal.version_number":1})");
    EXPECT_EQ(test_support::ReadFile(File() + ".unreadable"), written);

    test_support::WriteFile(folder / "data/preferences.json", "{");
    Restart();
    EXPECT_EQ(test_support::ReadFile(folder / "data/preferences.json.unreadable"), "{");
}

TEST_F(PrefsTest, KeepsTheGoodOnesOfItsKeys) {
    const auto keysAfterReading = [this](const std::string& list) {
        auto& entries = application->Get<engine::Preferences>();
        entries.Set("_internal.known_keys", list);
        EXPECT_FALSE(entries.Save());
        Restart();
        Prefs::Save(true);
        return KnownKeys();
    };
    EXPECT_THAT(keysAfterReading(R"(["coins", null, 7])"), testing::HasSubstr(R"("coins")"));
    EXPECT_THAT(keysAfterReading("[coins"), testing::Not(testing::HasSubstr("coins")));
    const auto isLogged = [](const char* text) {
        return testing::Contains(testing::Field(&test_support::ConsoleCapture::Line::text, text));
    };
    EXPECT_THAT(console.Lines(), isLogged("[Core] Known key '7' is not a string"));
    EXPECT_THAT(console.Lines(), isLogged("[Core] Error parsing the known keys list"));
}

/// Takes a file away for a while, and leaves something there that can't be opened as one.
class UnreadableFile {
public:
    explicit UnreadableFile(std::string path) : path_(std::move(path)) {
        std::filesystem::rename(path_, path_ + ".away");
        std::filesystem::create_directory(path_);
    }
    ~UnreadableFile() {
        std::filesystem::remove_all(path_);
        std::filesystem::rename(path_ + ".away", path_);
    }

private:
    std::string path_;
};

TEST_F(PrefsTest, WaitForFilesThatCanNotBeReadNow) {
    Prefs::Set("coins", 5);
    Prefs::Set("gone", 1);
    Prefs::Set("device", "tablet-17", false, true, true);
    Prefs::Save(true);
    {
        const UnreadableFile plain(folder / "data/preferences.json"), persistent(File());
        Restart();
        EXPECT_EQ(Prefs::Get("coins", 0), 0);
        Prefs::Set("level", 2);
        Prefs::DeleteKey("gone");
        Prefs::Set("locale", "es", false, true, true);
        EXPECT_FALSE(Prefs::HasKey("device", false, true));
    }
    EXPECT_EQ(Prefs::Get("coins", 0), 5);
    Prefs::Save(true);
    Restart();
    EXPECT_EQ(Prefs::Get("coins", 0), 5);
    EXPECT_EQ(Prefs::Get("level", 0), 2);
    EXPECT_FALSE(Prefs::HasKey("gone"));
    EXPECT_EQ(Prefs::Get("device", "", false, true), "tablet-17");
    EXPECT_EQ(Prefs::Get("locale", "", false, true), "es");
}

TEST_F(PrefsTest, MakeTheirFolderWhenItCanBeMade) {
    std::filesystem::remove_all(storage.folder);
    test_support::WriteFile(storage.folder, "in the way");
    Restart();
    Prefs::Set("device", "tablet-17", false, true, true);
    std::filesystem::remove(storage.folder);
    Prefs::Save();
    Restart();
    EXPECT_EQ(Prefs::Get("device", "", false, true), "tablet-17");
}

TEST_F(PrefsTest, TakeTheirSecondCopyWhenTheFirstIsDamaged) {
    Prefs::Set("letters", "a present");
    Prefs::Save();
    const std::string file = folder / "data/preferences.json";
    for (int i = 0; i < 2; ++i) {
        test_support::WriteFile(file, "{\"letters\": \"a pre");
        Restart();
        EXPECT_EQ(Prefs::Get("letters", ""), "a present");
        Prefs::Save(true);  // both are whole again
    }
    std::filesystem::remove(file);
    Restart();
    EXPECT_EQ(Prefs::Get("letters", ""), "a present");
}

/// Every third number waits for the disk, as a login does. The others only have to survive a crash.
TEST_F(PrefsTest, KeepWhatWaitedForTheDiskWhenThePowerFails) {
    using test_support::UnsafeDisk;
    std::vector<std::pair<UnsafeDisk::Files, int>> cuts;
    int number = 0, safe = 0;
    for (int run = 0; run < 2; ++run) {
        Restart();
        EXPECT_EQ(Prefs::Get("login", 0, true), number) << "without a power cut nothing is lost";
        UnsafeDisk disk(folder / "data");
        disk.beforeWait = [&] {
            for (auto& files : disk.AfterPowerCut()) cuts.emplace_back(std::move(files), safe);
        };
        const auto save = [&](engine::FileSafety safety) {
            Prefs::Set("login", ++number, true);
            Prefs::Save(false, safety);
            if (safety == engine::FileSafety::PowerLoss) safe = number;
            disk.beforeWait();
        };
        save(engine::FileSafety::Crash);  // the second run finds no copy, as after an earlier build
        for (int i = 0; i < 3; ++i) {
            const int waits = UnsafeDisk::Waits();
            save(engine::FileSafety::Crash);
            save(engine::FileSafety::Crash);
            EXPECT_EQ(UnsafeDisk::Waits(), waits);
            save(engine::FileSafety::PowerLoss);
        }
        const std::string copy = folder / "data/preferences.json.copy";
        std::filesystem::create_directory(copy + ".new");  // it can't be written any more
        save(engine::FileSafety::PowerLoss);
        save(engine::FileSafety::Crash);
        std::filesystem::remove(copy + ".new");
        std::filesystem::remove(copy);
    }
    device = "after_power_cut";
    for (const auto& [files, least] : cuts) {
        End();
        std::filesystem::remove_all(folder / device);
        std::filesystem::create_directory(folder / device);
        for (const auto& [name, content] : files) test_support::WriteFile(folder / device + "/" + name, content);
        Start();
        ASSERT_GE(Prefs::Get("login", 0, true), least);
    }
}

TEST_F(PrefsTest, DoesNotOpenWithoutAPassPhrase) {
    storage.passPhrase.clear();
    EXPECT_THROW(Prefs::Open(storage), engine::EngineException);
}

TEST_F(PrefsTest, AreSavedBeforeTheSystemMayEndTheGame) {
    PrefsKeeper::Instance();
    Step();
    Prefs::Set("coins", 5);
    application->Pause(true);
    Restart();
    EXPECT_EQ(Prefs::Get("coins", 0), 5);
}

// What a program that is killed, or a disk that is full, leaves behind.

/// Saves the numbers from `first` on in every place, and tells of each through the pipe once it is saved.
[[noreturn]] void SaveForEver(int pipe, int first) {
    for (int i = first;; ++i) {
        Prefs::Set("plain", i);
        Prefs::Set("secret", i, true);
        Prefs::Set("id", i, false, false, true);
        Prefs::Save();
        if (::write(pipe, "x", 1) != 1) ::_exit(1);
    }
}

TEST_F(PrefsTest, KeepsOldOrNewValuesWhenKilled) {
    std::mt19937 random(7);
    int saved = 0;
    for (int round = 0; round < 100; ++round) {
        End();
        int pipe[2];
        ASSERT_EQ(::pipe(pipe), 0);
        const pid_t child = ::fork();
        if (child == 0) {
            Start();
            SaveForEver(pipe[1], saved + 1);
        }
        ::close(pipe[1]);
        char mark;
        for (int i = int(random() % 3); i >= 0; --i) saved += int(::read(pipe[0], &mark, 1));
        for (volatile unsigned wait = random() % 400'000; wait > 0;) wait = wait - 1;
        ::kill(child, SIGKILL);
        while (::read(pipe[0], &mark, 1) == 1) ++saved;
        ::close(pipe[0]);
        ::waitpid(child, nullptr, 0);

        Start();
        const int plain = Prefs::Get("plain", 0);
        ASSERT_THAT(plain, testing::AnyOf(saved, saved + 1));
        ASSERT_EQ(Prefs::Get("secret", 0, true), plain);
        ASSERT_THAT(Prefs::Get("id", 0, false, true), testing::AnyOf(saved, saved + 1));
        saved = plain;
    }
    EXPECT_TRUE(console.Lines().empty());
}

/// What fails in the child is its exit code.
TEST_F(PrefsTest, KeepsOldValuesOnAFullDisk) {
    Prefs::Set("plain", 1);
    Prefs::Set("id", 1, false, true, true);
    const pid_t child = ::fork();
    if (child == 0) {
        ::signal(SIGXFSZ, SIG_IGN);
        rlimit limit;
        ::getrlimit(RLIMIT_FSIZE, &limit);
        const rlimit full{.rlim_cur = 16, .rlim_max = limit.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &full);
        Prefs::Set("plain", 2);
        Prefs::Set("id", 2, false, true, true);
        const auto stored = [&](int number) {
            Restart();
            return Prefs::Get("plain", 0) == number && Prefs::Get("id", 0, false, true) == number;
        };
        if (Prefs::Get("plain", 0) != 2) ::_exit(1);
        if (::fork() == 0) ::_exit(stored(1) ? 0 : 2);
        int status = 0;
        ::wait(&status);
        if (status != 0) ::_exit(2);
        ::setrlimit(RLIMIT_FSIZE, &limit);
        Prefs::Save();  // still owed
        ::_exit(stored(2) ? 0 : 3);
    }
    int status = 0;
    ::waitpid(child, &status, 0);
    EXPECT_EQ(WEXITSTATUS(status), 0);
    EXPECT_TRUE(WIFEXITED(status));
}

}  // namespace
}  // namespace KestrowLib
