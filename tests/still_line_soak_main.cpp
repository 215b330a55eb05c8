// Plays whole matches by touch, in the whole game with its local servers, over a line that stands still now and then:
//     still_line_soak [--count 60] [--seed 1] [--longest 7] [--jobs 8]
// The line stands still for up to so many seconds. A turn lasts much longer, so nobody who taps whatever the screen
// offers may be taken for absent. Match after match has the next seed, so that one that failed can be played again
// alone: --count 1 --seed 123. Prints a line for each, and what came before each absence. The exit code is 0 when there
// was none and all matches ended.

#include <algorithm>
#include <cstdio>
#include <deque>
#include <thread>

#include "client/features/game_client/game_client.h"
#include "engine/base/random.h"
#include "engine/console/console.h"
#include "tests/support/forked_runs.h"
#include "tests/support/program_options.h"
#include "tests/support/started_game.h"
#include "tests/support/touch_player.h"

namespace {

using TandrelRudivirod::Domain::GameFramework::GameMode;

/// Of game time.
constexpr double LongestMatch = 3600;
constexpr std::size_t NotesBeforeAbsence = 14;

class Soak : test_support::StartedGame {
public:
    Soak(std::uint64_t seed, double longest) : seed_(seed), longest_(longest), random_(seed) {
        server.Options().botPace = 1;  // else they would outrun what the board still shows
        for (auto& [token, table] : server.Options().tables) table.rerollPrices = {10, 20, 30};
    }

    /// True when the match ended and the player never was taken for absent.
    bool Play(std::string& report) {
        const bool hasEnded = SitsDown() && PlaysToTheEnd();
        report = "seed " + std::to_string(seed_) + ": " + std::to_string(stalls_) + " times still, " +
                 std::to_string(absences_) + " absences" + (hasEnded ? "\n" : ", no end\n") + absenceStories_;
        return hasEnded && absences_ == 0;
    }

private:
    bool SitsDown() {
        Start();
        if (!ComesToLobby()) return false;
        player_.emplace(seed_);
        const GameMode mode = random_.Below(2) ? GameMode::Ludo : GameMode::Rudivirod;
        KestrowLib::GameClient::Get()->Rooms().PlayAtTable({random_.Below(3) ? "TWO" : "FOUR", mode});
        return Until([this] { return player_->isPlaying; }, 120);
    }

    bool PlaysToTheEnd() {
        changesAt_ = Now() + random_.Between(5, 15);
        for (const double end = Now() + LongestMatch; !player_->isFinished && Now() < end;) {
            if (Now() >= changesAt_) ChangeLine();
            Act();
        }
        return player_->isFinished;
    }
    void ChangeLine() {
        bool& isStill = server.Network().faults.isStalled;
        isStill = !isStill;
        const double seconds = isStill ? random_.Between(0.5f, float(longest_)) : random_.Between(12, 27);
        changesAt_ = Now() + seconds;
        stalls_ += isStill;
        Note(isStill ? "stands still for " + std::to_string(seconds) : "goes on");
    }
    void Act() {
        if (!player->question.empty()) {
            Note("answers " + player->question);
            player->Answer(0);
        }
        if (Tap("Front/Safe/TakeBack")) Note("is back");
        const int turns = player_->turns, movements = player_->movements;
        player_->Tap();
        Run(random_.Between(0.2f, 0.9f));
        if (player_->turns != turns) Note("a turn begins");
        if (player_->movements != movements) Note("a pawn has moved");
        if (std::exchange(player_->absences, 0) > 0) Complain();
    }

    double Now() { return app->Clock().PreciseTime(); }
    void Note(const std::string& what) {
        char time[16];
        std::snprintf(time, sizeof time, "%10.1f ", Now());
        notes_.push_back(time + what + "\n");
        if (notes_.size() > NotesBeforeAbsence) notes_.pop_front();
    }
    void Complain() {
        Note("taken for absent");
        ++absences_;
        for (const std::string& note : std::exchange(notes_, {})) absenceStories_ += note;
    }

    const std::uint64_t seed_;
    const double longest_;
    engine::Random random_;
    std::optional<test_support::TouchPlayer> player_;
    double changesAt_ = 0;
    int stalls_ = 0, absences_ = 0;
    std::deque<std::string> notes_;
    std::string absenceStories_;
};

}  // namespace

int main(int argc, char** argv) {
    int count = 60, jobs = int(std::thread::hardware_concurrency());
    std::uint64_t seed = 1;
    double longest = 7;
    if (!test_support::ReadOptions(
            argc, argv, "still_line_soak [--count 60] [--seed 1] [--longest 7] [--jobs 8]",
            {{"--count", &count}, {"--seed", &seed}, {"--longest", &longest}, {"--jobs", &jobs}}))
        return 2;
    engine::SetTerminalOutput(false);
    test_support::ForkedRuns matches(jobs);
    for (const std::uint64_t end = seed + std::uint64_t(count); seed < end; ++seed)
        matches.Start("seed " + std::to_string(seed),
                      [&](std::string& report) { return Soak(seed, longest).Play(report); });
    const int failures = matches.CountFailures();
    std::printf("%d of %d matches went wrong\n", failures, count);
    return failures == 0 ? 0 : 1;
}
