/*
 * Starts the game against servers that are silent, late, half-spoken or wrongly addressed, and
 * checks that the player is asked something within a bounded time instead of being left standing.
 * The faults are set before the game starts, and the game then runs until a question stands or the
 * lobby is reached. Where a test lifts the fault, it does so before it answers 0, because the new
 * attempt begins with that answer and would otherwise meet the old trouble.
 */
#include <gmock/gmock.h>

#include "client/shell/travel/traveler.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

using sandbox::BackendCall;
using sandbox::CallMishap;
using test_support::StartedGame;
using testing::HasSubstr;
using testing::IsEmpty;

// In seconds. It bounds the wait for a question as well as the way into the lobby, and is doubled
// where more has to fit in.
constexpr double LongestWait = 11;

// A text alone doesn't count: the answer that belongs to it must still be alive.
bool IsAsked(const StartedGame& game) { return !game.player->question.empty() && game.player->answer.IsAlive(); }
bool Arrives(StartedGame& game, double seconds = LongestWait) {
    // The lobby scene can be there while the traveler is still busy, so both conditions must hold
    // at the same moment.
    return game.Until([&] { return game.IsIn("LobbyScene") && !Traveler::IsTraveling(); }, seconds);
}

/// Each server on the way in can take a call and say nothing, for hours.
struct SilentPath {
    const char* path;
    const char* isMissed;  ///< what the screen says; nothing for what the game can be played without
};
class SilentServer : public testing::TestWithParam<SilentPath> {
protected:
    SilentServer() {
        // The flag and the path are read anew at each call, so a test can end the silence midway.
        // A call that was already caught keeps its hour of delay.
        game.backend.Options().mishap = [this](const BackendCall& call) {
            // Compares only the beginning: "/web/login/session" also catches
            // "/web/login/session/new".
            const bool isMeant = isSilent && call.path.starts_with(GetParam().path);
            return isMeant ? CallMishap{.delay = std::chrono::hours(1)} : CallMishap();
        };
        game.Start();
    }
    StartedGame game;
    bool isSilent = true;
};

TEST_P(SilentServer, KeepsNobodyWaitingWithoutAWord) {
    // Without these answers the game has to reach the lobby while the silence still lasts, and
    // without a question.
    if (!GetParam().isMissed) {
        EXPECT_TRUE(Arrives(game));
        EXPECT_FALSE(IsAsked(game));
        return;
    }
    ASSERT_TRUE(game.Until([&] { return IsAsked(game); }, LongestWait));
    EXPECT_THAT(game.player->question, HasSubstr(GetParam().isMissed));
    game.player->Answer(1);  // keeps waiting, and is told again
    EXPECT_FALSE(IsAsked(game));
    ASSERT_TRUE(game.Until([&] { return IsAsked(game); }, LongestWait));
    isSilent = false;
    game.player->Answer(0);
    EXPECT_TRUE(Arrives(game)) << "though the first call is still without an answer";
    // Long enough for a timer left over from the abandoned call to ask once more, which it must
    // not.
    game.Run(2 * LongestWait);
    EXPECT_FALSE(IsAsked(game)) << "that is over: " << game.player->question;
}

INSTANTIATE_TEST_SUITE_P(OnTheWayIn, SilentServer,
                         testing::Values(SilentPath{"/api/globalProperties", "the game's servers"},
                                         SilentPath{"/web/device/refresh", "the login"},
                                         SilentPath{"/web/login/session", "the login"},
                                         SilentPath{"/web/game/server", "a game server"},
                                         SilentPath{"/country", nullptr}, SilentPath{"/web/user/config", nullptr},
                                         SilentPath{"/content/bundle_inventory.json", nullptr}));

/// The notice is no end: what comes late still counts.
TEST(Waiting, EndsByItselfWhenTheServerAnswersLate) {
    StartedGame game;
    game.backend.Options().mishap = [](const BackendCall& call) {
        // 15 seconds outlast the 11 in which the question must come. Nobody answers it here, so
        // the late reply alone has to lead into the lobby and take the question away.
        const bool isLate = call.path == "/web/login/session/new";
        return isLate ? CallMishap{.delay = std::chrono::seconds(15)} : CallMishap();
    };
    game.Start();
    ASSERT_TRUE(game.Until([&] { return IsAsked(game); }, LongestWait));
    EXPECT_TRUE(Arrives(game));
    EXPECT_FALSE(IsAsked(game));
}

/// The game server lets somebody in, and then doesn't say who they are or where.
TEST(Waiting, IsToldAlsoWhenTheGameServerSaysOnlyHalf) {
    for (const bool hidesRooms : {false, true}) {
        SCOPED_TRACE(hidesRooms);
        StartedGame game;
        // A reference into the running server, so that clearing it below takes effect without a
        // restart.
        auto& faults = game.server.Network().faults;
        (hidesRooms ? faults.hidesRooms : faults.hidesVariables) = true;
        game.Start();
        ASSERT_TRUE(game.Until([&] { return IsAsked(game); }, LongestWait));
        faults = {};
        game.player->Answer(0);
        EXPECT_TRUE(Arrives(game, 2 * LongestWait)) << game.player->question;
    }
}

/// One answer of the global properties was wrong. The next one can be right, and is asked for.
TEST(Waiting, EndsWithTheRightAddressOfAServer) {
    // One address is well formed, the other has neither scheme nor host. Both must end in a
    // question.
    for (const char* const address : {"http://127.0.0.1:9/web", "web"}) {
        SCOPED_TRACE(address);
        StartedGame game;
        const std::string whole = game.backend.Options().data;
        const std::string data = game.app.folder / "server";
        std::filesystem::create_directories(data);
        test_support::WriteFile(data + "/global_properties.json",
                                R"({"endpoints": {"web": ")" + std::string(address) + R"("}})");
        game.backend.Options().data = data;
        game.Start();
        ASSERT_TRUE(game.Until([&] { return IsAsked(game); }, LongestWait));
        // The right folder is back before the yes, so that the properties read next name the right
        // address.
        game.backend.Options().data = whole;
        game.player->Answer(0);
        EXPECT_TRUE(Arrives(game, 2 * LongestWait)) << game.player->question;
    }
}

}  // namespace
}  // namespace KestrowLib
