// What a frame of the lobby costs while the player looks through it, without drawing it, and what the way to a table
// takes of our own time: that of the server, and the second in which the screen grows dark, aside.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "client/features/lobby/mode_selection.h"
#include "client/features/lobby/room_selection.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/allocations.h"
#include "tests/support/started_game.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace TandrelRudivirod::Presentation;

/// Seconds: as much as ServeAll() moves the wall clock. If they drift apart, the game asks its servers without end.
constexpr double Frame = 0.02;
constexpr int FramesOfTenMinutes = 10 * 60 * 50;

/// The game in its lobby, whose steps are timed.
class TimedLobby : public test_support::StartedGame {
public:
    TimedLobby() {
        Start();
        const auto isThere = [this] {
            const auto* const modes = app->Scenes().FindFirst<GameModeSelectionScroll>(true);
            return IsConnected() && modes && modes->Panel() == 0;
        };
        Until(isThere, 30);
        Until([] { return false; }, 2);
    }
    template <class T>
    T& Find() {
        return *app->Scenes().FindFirst<T>(true);
    }
    void ShowRooms(const char* mode) {
        SelectModeSignal signal;
        signal.GameMode = mode;
        Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
        Until([this] { return Find<RoomSelectionScroll>().Panel() == 0; });
        Until([] { return false; }, 1);
    }
    double Step() {
        const auto start = Clock::now();
        app.Step(1, Frame);
        return std::chrono::duration<double>(Clock::now() - start).count();
    }
};

/// Every half a second the next panel comes into the middle.
void LobbyScreen(benchmark::State& state) {
    TimedLobby lobby;
    if (state.range(0)) lobby.ShowRooms("TWO");
    ItemSelectionScroll& row = state.range(0) ? static_cast<ItemSelectionScroll&>(lobby.Find<RoomSelectionScroll>())
                                              : lobby.Find<GameModeSelectionScroll>();
    std::vector<double> frames;
    frames.reserve(FramesOfTenMinutes);
    std::uint64_t allocations = 0;  // the game's, not those of the servers beside it
    int way = 1;
    for (auto _ : state) {
        if (frames.size() % 30 == 0) {
            const int before = row.Panel();
            row.GoTo(before + way);
            if (frames.size() % 90 == 0) way = -way;
        }
        lobby.ServeAll();  // else its requests pile up
        const std::uint64_t before = test_support::AllocationCount();
        const double seconds = lobby.Step();
        allocations += test_support::AllocationCount() - before;
        frames.push_back(seconds);
        state.SetIterationTime(frames.back());
    }
    const auto at = [&frames](std::size_t perMille) {
        const auto place = frames.begin() + std::ptrdiff_t(frames.size() * perMille / 1000);
        std::nth_element(frames.begin(), place, frames.end());
        return *place * 1e6;
    };
    state.counters["median µs"] = at(500);  // what else the machine does is in the mean
    state.counters["slowest of 1000 µs"] = at(999);
    state.counters["allocations"] = double(allocations) / double(frames.size());
}
BENCHMARK(LobbyScreen)
    ->ArgName("rooms")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Iterations(FramesOfTenMinutes)
    ->Unit(benchmark::kMicrosecond);

void FromTheLobbyToTheTable(benchmark::State& state) {
    for (auto _ : state) {
        TimedLobby lobby;
        lobby.ShowRooms("TWO");
        const auto press = [&lobby](const char* button) {
            bool isPressed = false;
            return lobby.Until([&] { return isPressed = isPressed || lobby.Tap(button); });
        };
        if (!press("Play") || !press("Confirm")) return state.SkipWithError("No way leads to a table");
        double seconds = 0;
        while (!lobby.IsIn("GameScene") || KestrowLib::Traveler::IsTraveling()) {
            lobby.ServeAll();
            seconds += lobby.Step();
        }
        state.SetIterationTime(seconds);
    }
}
BENCHMARK(FromTheLobbyToTheTable)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
