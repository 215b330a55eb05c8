#include <gmock/gmock.h>

#include <set>

#include "client/servers/connection/device_identification.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

/// A device that lost its power may find the file filled with zeros, as others do: they aren't one player.
TEST(Device, HasAnIdOfItsOwnWhateverIsInTheFile) {
    test_support::TestApplication app;
    std::filesystem::create_directories(app->Settings().data);
    const std::string file = app->Settings().data + "/device_id", copy = file + ".copy";
    std::set<std::string> ids;
    const std::string contents[] = {std::string(32, '\0'), std::string(16, '\0'), "", "0123456789",
                                    std::string(32, ' ')};
    for (const std::string& content : contents) {
        for (const std::string& each : {file, copy}) test_support::WriteFile(each, content);
        const std::string id = DeviceIdentification().NativeId();
        EXPECT_THAT(id, testing::MatchesRegex("[0-9A-F]{32}"));
        EXPECT_TRUE(ids.insert(id).second);
        EXPECT_EQ(DeviceIdentification().NativeId(), id) << "and keeps it";
        for (const std::string& damaged : {file, copy}) {
            test_support::WriteFile(damaged, content);
            EXPECT_EQ(DeviceIdentification().NativeId(), id) << "the other file has it";
        }
    }
}

/// Once: a start with nothing new to tell says nothing.
TEST(Device, IsMadeKnownToTheBackendUnderAllItsNames) {
    test_support::StartedGame game;
    const auto count = [&] {
        return std::ranges::count_if(game.backend.Calls(), [](const sandbox::BackendCall& call) {
            return call.path == "/web/device/refresh" && call.body.find("firebaseAppInstanceId") != std::string::npos;
        });
    };
    const auto start = [&] {
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        game.Run(1);
    };
    start();
    const auto told = count();
    EXPECT_GT(told, 0);
    game.Kill();
    start();
    EXPECT_EQ(count(), told);
}

}  // namespace
}  // namespace KestrowLib
