// What becomes of a player's money, goods and progress when the answer to the very call that moves them gets lost? Each
// deed of tests/lost_answers is done by touch in the whole game with its local servers, once for each fate of its
// answer; then the player tries again:
//     lost_answers [--deeds all|costs|NAME,…] [--fates all|NAME,…] [--jobs 8]
// Prints what the servers moved and what the player read. The exit code is 0 when nothing was paid for or brought
// twice, and the game knows and says what is so; lines with "!!" tell what is wrong.

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/console/console.h"
#include "tests/lost_answers/trial.h"

namespace lost_answers {
namespace {

struct Settings {
    std::string deeds = "all", fates = "all";
    unsigned jobs = std::max(1u, std::thread::hardware_concurrency());
};

bool Read(int argc, char** argv, Settings& settings) {
    for (int i = 1; i + 1 < argc; i += 2) {
        const std::string name = argv[i];
        if (name == "--deeds")
            settings.deeds = argv[i + 1];
        else if (name == "--fates")
            settings.fates = argv[i + 1];
        else if (name == "--jobs")
            settings.jobs = unsigned(std::max(1, std::atoi(argv[i + 1])));
        else
            return false;
    }
    return argc % 2 == 1;
}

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

/// In a program of its own, which ends with it.
[[noreturn]] void Live(const Deed& deed, Fate fate) {
    engine::SetTerminalOutput(false);
    Trial trial(deed, fate);
    const bool isGood = trial.Live();
    const std::string& report = trial.Report();
    const bool isWritten = ::write(STDOUT_FILENO, report.data(), report.size()) == ssize_t(report.size());
    std::_Exit(isGood && isWritten ? 0 : 1);
}

int Run(const Settings& settings) {
    int lives = 0, failures = 0;
    unsigned running = 0;
    const auto waitForOne = [&] {
        int end = 0;
        ::wait(&end);
        --running;
        failures += end != 0;
        if (WIFSIGNALED(end)) std::fprintf(stderr, "A game died of signal %d\n", WTERMSIG(end));
    };
    for (const Deed& deed : Choose(settings.deeds))
        for (std::size_t fate = 0; fate < std::size(FateNames); ++fate) {
            if (!Lists(settings.fates, FateNames[fate])) continue;
            if (running == settings.jobs) waitForOne();
            if (::fork() == 0) Live(deed, Fate(fate));
            ++running;
            ++lives;
        }
    while (running > 0) waitForOne();
    if (lives == 0) std::fprintf(stderr, "There is no such deed or fate\n");
    return lives > 0 ? failures : 1;
}

}  // namespace
}  // namespace lost_answers

int main(int argc, char** argv) {
    lost_answers::Settings settings;
    if (!lost_answers::Read(argc, argv, settings)) {
        std::fprintf(stderr, "lost_answers [--deeds all|costs|NAME,…] [--fates all|NAME,…] [--jobs 8]\n");
        return 2;
    }
    return lost_answers::Run(settings) ? 1 : 0;
}
