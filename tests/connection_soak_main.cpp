/*
 * Plays a number of games, each with its own seed, and reports those that don't recover. A game
 * makes forty steps of waiting, answering and one random act, then lifts its faults and has a
 * limited time to get in. One generator per game drives the waits, the acts and the mishaps of the
 * backend calls, so the printed seed tells which game it was.
 */
#include <cstdio>

#include "client/servers/connection/connection_helpers.h"
#include "engine/base/random.h"
#include "tests/support/program_options.h"
#include "tests/support/started_game.h"

// Breaks, at random and in stepped time, whatever can break between the game and its servers, while the player logs in
// and out, links an account, plays and leaves the game in the background. Then all works again, and the player has to
// get in by saying yes and by tapping "Guest":
//     connection_soak [--seed 1] [--games 10]
// The exit code is 0 when nobody was left standing anywhere.

namespace {

using KestrowLib::IConnectionStateService;
using KestrowLib::IGameClient;
using KestrowLib::ConnectionHelpers::ForceDisconnect;
using sandbox::CallMishap;
using test_support::StartedGame;

constexpr int Steps = 40;
// In seconds, counted from the moment when all works again.
constexpr double LongestWayIn = 300;

class Soak : StartedGame {
public:
    // Even and odd seeds start the base differently, so two games in a row cover both ways. The
    // second draw fixes for the whole game how often calls fail: one in 2 to one in 7.
    explicit Soak(std::uint64_t seed) : StartedGame(seed % 2 == 0), random_(seed), oneCallIn_(2 + random_.Below(6)) {
        backend.Options().mishap = [this](const sandbox::BackendCall&) { return MakeMishap(); };
    }

    bool Run() {
        Start();
        for (int i = 0; i < Steps; ++i) {
            // Mostly 0.2 to 4 seconds (0.2 + 19 * 0.2), but one time in four the step is 1.5 and
            // the wait can reach 28.7.
            Wait(0.2 + random_.Below(20) * (random_.Below(4) == 0 ? 1.5 : 0.2));
            if (!player->question.empty()) player->Answer(random_.Below(int(player->answers.size())));
            random_.Below(2) == 0 ? BreakSomething() : DoSomething();
        }
        // Comes before the way in, since a mishap drawn during it could fail the game without any
        // fault of the client.
        isHealthy_ = true;
        server.Network().faults = {};
        return GetsIn();
    }
    std::string Place() { return app->Scenes().Active().Name() + " " + player->question; }

private:
    // Named in full, because the Run without arguments above hides the one of the base.
    void Wait(double seconds) { StartedGame::Run(seconds); }
    CallMishap MakeMishap() {
        // With oneCallIn_ at 4, the draw is 0 one time in four, and only then does the call go
        // wrong.
        if (isHealthy_ || random_.Below(oneCallIn_) > 0) return {};
        constexpr int Statuses[] = {400, 401, 403, 404, 500, 503};
        // Counts on Redirected being the last kind: one added behind it would never be drawn. The
        // delay is 0, 700, 1400 or 2100 milliseconds.
        return {.kind = CallMishap::Kind(random_.Below(int(CallMishap::Kind::Redirected) + 1)),
                .status = Statuses[random_.Below(int(std::size(Statuses)))],
                .url = "http://127.0.0.1:1/",
                .delay = std::chrono::milliseconds(random_.Below(4) * 700)};
    }
    void BreakSomething() {
        auto& network = server.Network();
        const auto me = IGameClient::Current().MySelf();
        // Before the login there is nobody to find, and the cut below is then left out.
        const auto user = me ? network.FindUser(me->name) : nullptr;
        switch (random_.Below(5)) {
            case 0:
                // A toggle: the fault stays over the following steps until it is drawn again or
                // the game is made healthy.
                network.faults.refusesConnections = !network.faults.refusesConnections;
                return;
            case 1:
                network.faults.isStalled = !network.faults.isStalled;
                return;
            case 2:
                return IConnectionStateService::Current().CheckMaintenance();
            default:
                if (user) network.Cut(*user);
        }
    }
    void DoSomething() {
        switch (random_.Below(9)) {
            case 0:
                app->Pause(true);
                // Stays away for 0, 3 or 6 seconds, and always comes back before the next step.
                Wait(random_.Below(3) * 3);
                return app->Pause(false);
            case 1:
                return ForceDisconnect(random_.Below(2) == 0);
            case 2:
                return KestrowLib::ConnectionHelpers::MergeToFacebook();
            case 3:
                return KestrowLib::ConnectionHelpers::ReloginToGameServer();
            case 4:
                return IConnectionStateService::Current().MigrateHost(random_.Below(3), {});
            case 5:
                if (IsIn("LobbyScene")) SitDown();
                return;
            case 6:
                Tap("Facebook");
                return;
            default:
                Tap("Guest");
        }
    }
    /// Wherever it stands, a tap leads on.
    bool GetsIn() {
        // Both taps can happen in one pass, the question first. Being in the right scene isn't
        // enough, as the connection may be lost there, so it is checked as well.
        return Until(
            [this] {
                if (!player->question.empty()) player->Answer(0);
                if (IsIn("LoginScene")) Tap("Guest");
                return (IsIn("LobbyScene") || IsIn("GameScene")) && IsConnected();
            },
            LongestWayIn);
    }

    // Must be declared before oneCallIn_, which is drawn from it: members are initialised in the
    // order of their declaration.
    engine::Random random_;
    int oneCallIn_;
    bool isHealthy_ = false;
};

}  // namespace

int main(int argc, char** argv) {
    std::uint64_t seed = 1;
    int games = 10, lost = 0;
    // 2 stands for options that can't be read, to be told apart from 1, a lost game.
    if (!test_support::ReadOptions(argc, argv, "connection_soak [--seed 1] [--games 10]",
                                   {{"--seed", &seed}, {"--games", &games}}))
        return 2;
    for (int i = 0; i < games; ++i, ++seed) {
        Soak soak(seed);
        const bool isIn = soak.Run();
        lost += !isIn;
        std::printf("seed %d: %s\n", int(seed), isIn ? "gets in" : ("stands in " + soak.Place()).c_str());
        // Keeps the finished results visible even if a later game hangs or crashes.
        std::fflush(stdout);
    }
    return lost == 0 ? 0 : 1;
}
