/*
 * Checks the log file of a run and the switches for log categories. Init opens game.log with a
 * header and moves the former file to prev_game.log, and the shutdown event ends the writing. The
 * stream and the enabled categories outlive a test, so the fixture closes and clears them. The
 * later tests count the change events and pin the contents of the ready-made profiles.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/diagnostics/kw_log_stream.h"
#include "client/base/core/diagnostics/log_profiles.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "engine/culture/culture.h"
#include "engine/files/files.h"
#include "tests/support/console_capture.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

struct TestProject : IProjectSettings {
    std::string GetGameName() const override { return "Testers"; }
    std::vector<std::string> LogCategories() const override { return categories; }
    std::vector<std::string> categories;
};

class LogFileTest : public testing::Test {
protected:
    // The project is set before Init runs, because the header takes the game's name from it.
    LogFileTest() { IProjectSettings::SetCurrent(&project); }
    void TearDown() override {
        KWLogStream::CloseStream();
        KWLog::DisableAll();
    }
    // A missing file reads as none, which keeps it apart from an empty one.
    std::string Read(const std::string& name) const {
        return engine::ReadWholeFile(application.folder / ("data/logs/" + name)).value_or("none");
    }
    void ShutDown() { Events::GlobalEventManager::TriggerEvent(Events::AppLifeCycleShutdownEvent()); }

    test_support::ConsoleCapture console;
    test_support::TestApplication application;
    TestProject project;
};

TEST_F(LogFileTest, KeepsThisRunAndTheOneBefore) {
    const engine::Culture former = engine::Culture::Current();
    engine::Culture::SetCurrent(*engine::Culture::Find("es-ES"));
    KWLogStream::Init();
    EXPECT_EQ(Read("prev_game.log"), "none");
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(application.folder / "data/logs/game.log").permissions(),
              perms::owner_read | perms::owner_write)
        << "others on this machine must not read it";
    // The value behind token= is masked before the line reaches the file.
    engine::LogWarning("first token=abc");
    // Joining makes sure that the worker's line has been logged before the file is read.
    std::thread([] { engine::Log("from a worker"); }).join();
    const std::string first = Read("game.log");
    EXPECT_TRUE(first.starts_with(std::string(60, '=') + "\nStartup "));
    EXPECT_NE(first.find("\nGame:\n - Name: Testers\n"), std::string::npos);
    EXPECT_TRUE(first.ends_with("\n\n[Warning] first token=<hidden>\n[Log] from a worker\n"));

    KWLogStream::Init();
    EXPECT_EQ(Read("game.log"), first) << "it was open already";
    ShutDown();
    engine::Log("too late");
    EXPECT_EQ(Read("game.log"), first);

    // The shutdown closed the stream, so this Init starts a new file and the first run's text
    // moves to prev_game.log.
    KWLogStream::Init();
    EXPECT_EQ(Read("prev_game.log"), first);
    EXPECT_TRUE(Read("game.log").ends_with(" - Locale: es_ES\n\n"));
    engine::Culture::SetCurrent(former);
}

TEST_F(LogFileTest, StaysSmallWhateverIsSaid) {
    KWLogStream::Init();
    const std::string head = Read("game.log");
    engine::Log("the first word");
    // One text of twice the limit, then fifty of a twentieth each, make about four and a half
    // times the limit, so the file has to drop old text.
    engine::Log(std::string(KWLogStream::LongestFile * 2, 'x'));
    for (int i = 0; i < 50; ++i) engine::Log(std::string(KWLogStream::LongestFile / 20, 'x'));
    engine::Log("the last word");
    const std::string log = Read("game.log");
    EXPECT_LE(log.size(), KWLogStream::LongestFile);
    EXPECT_GE(log.size(), KWLogStream::LongestFile / 2) << "what led to the end is worth most";
    // The header survives the cutting, while the oldest line behind it is gone.
    EXPECT_TRUE(log.starts_with(head));
    EXPECT_EQ(log.find("the first word"), log.npos);
    EXPECT_TRUE(log.ends_with("x\n[Log] the last word\n"));
}

TEST_F(LogFileTest, TheGameGoesOnWithoutIt) {
    // A plain file named data keeps the log folder from being made, so Init has to report the
    // failure and return.
    test_support::WriteFile(application.folder / "data", "a file where the folder should be");
    KWLogStream::Init();
    const auto lines = console.Take();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_NE(lines[1].text.find("Failed to initialize log stream"), std::string::npos);

    // Outside play Init stays silent, although the folder still can't be made.
    engine::Application::SetPlaying(false);
    KWLogStream::Init();
    EXPECT_TRUE(console.Take().empty());
}

// Counts the announcements of changed categories. It is Tracked so that it can be the target of a
// listener.
class LogSwitchesTest : public LogFileTest, public virtual engine::Tracked {
protected:
    void SetUp() override { Events::GlobalEventManager::AddListener<&LogSwitchesTest::OnChange>(this); }
    void OnChange(const OnLogCategoriesChangeEvent&) { ++changes; }
    int changes = 0;
};

TEST_F(LogSwitchesTest, AnnounceWhatChanges) {
    KWLog::EnableLogCat("a");
    KWLog::EnableLogCat("a");
    KWLog::EnableLogCat("b", false);
    KWLog::EnableLogCat("");
    EXPECT_EQ(changes, 2);
    // c wasn't enabled, so suppressing it announces nothing; suppressing a makes the third
    // announcement.
    KWLog::SuppressLogCat("c");
    KWLog::SuppressLogCat("a");
    EXPECT_EQ(changes, 3);
    KWLog::EnableAll();
    EXPECT_EQ(changes, 3);
    // With an empty list EnableAll had nothing to announce. Two new categories now make a single
    // announcement and join b.
    project.categories = {"x", "y"};
    KWLog::EnableAll();
    EXPECT_EQ(changes, 4);
    EXPECT_EQ(KWLog::EnabledCategories(), (std::set<std::string>{"b", "x", "y"}));
}

TEST_F(LogSwitchesTest, StartWithTheGame) {
    struct Scene : ICurrentScene {
        void UnloadUnusedAssets() override { ++unloads; }
        int unloads = 0;
    } scene;
    ICurrentScene::SetCurrent(&scene);
    KWLog::EnableLogCat("a", false);
    // Init leaves no category enabled, opens the log file and makes low memory unload unused
    // assets until the shutdown event.
    KWLog::Init();
    EXPECT_TRUE(KWLog::EnabledCategories().empty());
    EXPECT_EQ(changes, 1);
    EXPECT_NE(Read("game.log"), "none");
    application->LowMemory();
    EXPECT_EQ(scene.unloads, 1);
    ShutDown();
    application->LowMemory();
    EXPECT_EQ(scene.unloads, 1);
}

TEST(LogProfiles, HoldTheCategoriesOfTheirSubject) {
    const auto profiles = CommonLogCatProvider().CreateProfiles();
    std::map<std::string, std::string> texts;
    std::map<std::string, std::size_t> sizes;
    for (const LogProfile& profile : profiles) {
        EXPECT_TRUE(profile.IsPreinstalled);
        sizes[profile.profileName] = profile.logItems.size();
        // Keeps the part after the last dot: kestrowlib.commonlogcategories.http would become
        // http. An id without a dot stays whole, since npos + 1 is 0.
        for (const std::string& id : profile.logItems) texts[profile.profileName] += id.substr(id.rfind('.') + 1) + " ";
    }
    // Maps are compared, so the order of the profiles doesn't matter, but a category added to a
    // profile changes its number here.
    EXPECT_EQ(sizes, (std::map<std::string, std::size_t>{{"Default", 30},
                                                         {"All", 103},
                                                         {"None", 0},
                                                         {"HTTP", 3},
                                                         {"Advertising", 5},
                                                         {"Auth", 13},
                                                         {"Settings", 3},
                                                         {"UI", 8},
                                                         {"UserSettings", 3},
                                                         {"GameServer", 2},
                                                         {"Campaigns", 8}}));
    EXPECT_EQ(texts["UI"],
              "builder artifactbuilder artifactbuildererror ui uitrackinput uiobjectwrapper "
              "uinotifications equipment ");
}

}  // namespace
}  // namespace KestrowLib
