// What becomes of a player's money, goods and progress when the answer to the very call that moves them gets lost? Each
// deed of tests/lost_answers is done by touch in the whole game with its local servers, once for each fate of its
// answer; then the player tries again:
//     lost_answers [--deeds all|costs|NAME,…] [--fates all|NAME,…] [--jobs 8]
// Prints what the servers moved and what the player read. The exit code is 0 when nothing was paid for or brought
// twice, and the game knows and says what is so; lines with "!!" tell what is wrong.

#include <cstdio>
#include <thread>

#include "engine/console/console.h"
#include "tests/lost_answers/trial.h"
#include "tests/support/forked_runs.h"
#include "tests/support/program_options.h"

namespace lost_answers {
namespace {

struct Settings {
    std::string deeds = "all", fates = "all";
    int jobs = int(std::thread::hardware_concurrency());
};

bool Lists(const std::string& names, const std::string& name) {
    return names == "all" || ("," + names + ",").find("," + name + ",") != names.npos;
}

std::vector<Deed> Choose(const std::string& names) {
    if (names == "costs") return DeedsThatCost();
    std::vector<Deed> chosen;
    for (const auto& deeds : {DeedsThatCost(), DeedsThatBring(), DeedsOfProgress()})
        for (const Deed& deed : deeds)
            if (Lists(names, deed.name)) chosen.push_back(deed);
    return chosen;
}

int Run(const Settings& settings) {
    int lives = 0;
    test_support::ForkedRuns games(settings.jobs);
    for (const Deed& deed : Choose(settings.deeds))
        for (std::size_t fate = 0; fate < std::size(FateNames); ++fate) {
            if (!Lists(settings.fates, FateNames[fate])) continue;
            games.Start(deed.name + ", " + FateNames[fate], [&](std::string& report) {
                Trial trial(deed, Fate(fate));
                const bool isGood = trial.Live();
                report = trial.Report();
                return isGood;
            });
            ++lives;
        }
    if (lives == 0) std::fprintf(stderr, "There is no such deed or fate\n");
    return lives > 0 ? games.CountFailures() : 1;
}

}  // namespace
}  // namespace lost_answers

int main(int argc, char** argv) {
    lost_answers::Settings settings;
    if (!test_support::ReadOptions(
            argc, argv, "lost_answers [--deeds all|costs|NAME,…] [--fates all|NAME,…] [--jobs 8]",
            {{"--deeds", &settings.deeds}, {"--fates", &settings.fates}, {"--jobs", &settings.jobs}}))
        return 2;
    engine::SetTerminalOutput(false);
    return lost_answers::Run(settings) ? 1 : 0;
}
