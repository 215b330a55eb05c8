// Lives days of a player's life in minutes, by touch: starts, matches, presents, purchases, pets, talks, settings,
// other accounts and languages; over broken lines, silent and broken servers, pauses and sudden ends of the program.
//     life_soak [--lives 10] [--seed 1] [--days 2] [--calm yes] [--verbose yes]
// Life after life has the next seed, so that one that failed can be lived again alone: --lives 1 --seed 123. Calm lives
// have no faults. After each the game and the servers have to agree on what the player has, and every tab and a match
// have to be within reach. The exit code is 0 when nothing went wrong and every sort of thing has been done.

#include <malloc.h>

#include <cstdio>
#include <cstdlib>

#include "engine/console/console.h"
#include "tests/life_soak/life.h"
#include "tests/support/program_options.h"

int main(int argc, char** argv) {
    using namespace life_soak;
    Settings settings;
    if (!test_support::ReadOptions(argc, argv,
                                   "life_soak [--lives 10] [--seed 1] [--days 2] [--calm yes] [--verbose yes]",
                                   {{"--lives", &settings.lives},
                                    {"--seed", &settings.seed},
                                    {"--days", &settings.days},
                                    {"--calm", &settings.isCalm},
                                    {"--verbose", &settings.isVerbose}}))
        return 2;
    engine::SetTerminalOutput(false);
    setenv("LP_NUM_THREADS", "0", 0);  // several of these programs share the processor
    Display display;
    std::map<std::string, int> counts;
    int failures = 0;
    for (int i = 0; i < settings.lives; ++i) {
        const std::uint64_t seed = settings.seed + std::uint64_t(i);
        Life life(display, settings, seed);
        const std::vector<std::string> problems = life.Live();
        failures += !problems.empty();
        std::printf("life %llu: %s, %zu MB\n", static_cast<unsigned long long>(seed), problems.empty() ? "good" : "BAD",
                    mallinfo2().uordblks >> 20);
        for (const std::string& problem : problems) std::printf("    %s\n", problem.c_str());
        for (const std::string& note : life.BeforeProblems()) std::printf("        %s\n", note.c_str());
        std::fflush(stdout);
        for (const auto& [what, count] : life.Counts()) counts[what] += count;
    }
    constexpr int EnoughForAll = 100;
    for (const auto& [what, count] : counts) {
        std::printf("%6d %s\n", count, what.c_str());
        if (count == 0 && settings.lives >= EnoughForAll) ++failures;
    }
    return failures ? 1 : 0;
}
