// What a travel between the lobby and a match costs where nothing has to be downloaded: all that the game does from the
// server's word to the scene that the player can use, without the time in which the screen only fades. It has to stay
// under half a second.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "client/features/game_client/game_client.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/started_game.h"

namespace {

using WorkClock = std::chrono::steady_clock;

/// The whole game, whose steps on the way to another scene are timed.
class TimedTravels : public test_support::StartedGame {
public:
    /// False when the scene doesn't open in a minute.
    bool TravelTo(const std::string& scene) {
        constexpr double LongestTravel = 60;
        work = 0;
        const double start = app->Clock().PreciseTime();
        const auto shown = [&] { return app->Clock().PreciseTime() - start; };
        while (!IsIn(scene) || KestrowLib::Traveler::IsTraveling()) {
            if (shown() > LongestTravel) return false;
            ServeAll();
            const auto frame = WorkClock::now();
            app.Step(1, 1.0 / 60);
            const double seconds = std::chrono::duration<double>(WorkClock::now() - frame).count();
            longestFrame = std::max(longestFrame, seconds);
            work += seconds;
        }
        longestTravel = std::max(longestTravel, shown());
        return true;
    }

    double work = 0;  ///< of the last travel, in seconds like the others
    double longestFrame = 0, longestTravel = 0;
};

void Travel(benchmark::State& state) {
    using TandrelRudivirod::Domain::GameFramework::GameMode;
    TimedTravels game;
    game.Start();
    if (!game.TravelTo("LobbyScene")) return state.SkipWithError("The lobby doesn't open");
    game.Until([] { return false; }, 2);
    game.longestFrame = game.longestTravel = 0;
    for (auto _ : state) {
        // What the lobby has chosen: another game would be remembered anew in each direction.
        KestrowLib::GameClient::Get()->Rooms().PlayAtTable({"TWO", GameMode::Rudivirod});
        const bool isThere = game.TravelTo("GameScene");
        const double there = game.work;
        game.Get<TandrelRudivirod::Domain::Requests::IExitGameRequest>().SendAsync(false);
        if (!isThere || !game.TravelTo("LobbyScene")) return state.SkipWithError("A scene doesn't open");
        state.SetIterationTime(std::max(there, game.work));
    }
    state.counters["longest frame ms"] = game.longestFrame * 1000;
    state.counters["seconds with fades"] = game.longestTravel;
}
BENCHMARK(Travel)->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
