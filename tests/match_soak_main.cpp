// Plays whole matches against the sandbox server, in this program and without a screen, through the requests that the
// game itself sends:
//     match_soak [--mode rudivirod|ludo] [--seats 2|3|4] [--pairs] [--count 1000] [--seed 1] [--faults]
// With faults answers get lost or come late, lines break, the server falls silent, opponents leave. Prints a line for
// each match. The exit code is 0 when all ended rightly, every request was answered and no memory was lost.

#include <malloc.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "client/match/model/composition/i_game_mode_loader.h"
#include "engine/console/console.h"
#include "sandbox/game_server/random_mishaps.h"
#include "tests/support/client_without_screen.h"
#include "tests/support/match_player.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;

/// In seconds of game time. The bots don't think, so that a match takes some ten seconds when nothing goes wrong.
constexpr double LongestMatch = 600;
constexpr double LongestAnswer = 6;
/// Before this match caches may still fill. Afterwards the memory in use goes up and down by some 2 MB, with what the
/// last commands of broken connections hold.
constexpr int SettledMatch = 100;
constexpr std::size_t MostGrowthBytes = 4 << 20;

struct Settings {
    GameMode mode = GameMode::Rudivirod;
    int seats = 2;
    bool arePairs = false;
    int count = 1000;
    std::uint32_t seed = 1;
    bool hasFaults = false;

    /// Throws a std::logic_error for words that it doesn't know.
    Settings(int count, char** words) {
        for (int i = 1; i < count; ++i) {
            const std::string name = words[i];
            if (name == "--pairs") {
                arePairs = true;
            } else if (name == "--faults") {
                hasFaults = true;
            } else if (++i < count) {
                Set(name, words[i]);
            } else {
                throw std::invalid_argument(name);
            }
        }
        if (seats < 2 || seats > 4) throw std::invalid_argument("--seats");
    }

    /// Of the sort of table, as players choose it.
    std::string Table() const {
        static constexpr const char* Tables[] = {"TWO", "THREE", "FOUR"};
        return arePairs ? "PAIRS" : Tables[seats - 2];
    }
    std::size_t Players() const { return arePairs ? 4 : std::size_t(seats); }

private:
    void Set(const std::string& name, const std::string& value) {
        if (name == "--mode" && value == "ludo") {
            mode = GameMode::Ludo;
        } else if (name == "--mode" && value == "rudivirod") {
            mode = GameMode::Rudivirod;
        } else if (name == "--seats") {
            seats = std::stoi(value);
        } else if (name == "--count") {
            count = std::stoi(value);
        } else if (name == "--seed") {
            seed = std::uint32_t(std::stoul(value));
        } else {
            throw std::invalid_argument(name + " " + value);
        }
    }
};

class Soak {
public:
    explicit Soak(const Settings& settings)
        : settings_(settings),
          client_({.seed = settings.seed, .botDelay = {}, .botPace = 0}, {&Subsystems::Match}),
          random_(settings.seed) {
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(
            std::make_shared<test_support::FixedConnectionData>());
        player_ = std::make_unique<MatchPlayer>(settings.seed);
        client_.LogIn();
        client_.comesBack = true;
        for (auto& [token, table] : client_.server.Options().tables) table.bet = 0;  // a bad player can't go broke
        if (settings.hasFaults) client_.server.Options().mishap = sandbox::RandomMishaps(0.03, settings.seed);
    }

    /// What went wrong with the match, or nothing.
    std::string Play() {
        started_ = answered_ = Now();
        hasMissedEnd_ = false;
        std::string problem = PlayToTheEnd();
        EndMatch();
        if (problem.empty()) problem = LeaveRoom();
        if (!settings_.hasFaults && !client_.app.errors.empty()) problem = client_.app.errors.front();
        client_.app.errors.clear();
        return problem;
    }

    /// The line broke near the end, and the server did not wait.
    bool HasMissedEnd() const { return hasMissedEnd_; }
    double Seconds() const { return Now() - started_; }
    const MatchPlayer& Player() const { return *player_; }

private:
    static double Now() { return engine::Application::Current().Clock().PreciseTime(); }

    std::string PlayToTheEnd() {
        player_->SitDown(settings_.Table(), settings_.mode);
        while (!player_->GetResults()) {
            if (Seconds() > LongestMatch) return "stuck";
            if (!Step()) return "a request was not answered";
            if (player_->IsInMatch()) {
                TakePart();
            } else if (IsInLobby() && player_->IsAnswered()) {
                // The line broke. Before the start that costs the seat; later the match may have ended without us.
                hasMissedEnd_ = HasStarted();
                if (hasMissedEnd_) return {};
                EndMatch();
                player_->SitDown(settings_.Table(), settings_.mode);
            }
        }
        return CheckResults();
    }

    bool HasStarted() const {
        const auto status = client_.Get<Providers::IStatusProvider>().Status();
        return match_ && status && !status->IsNewGame();
    }
    void EndMatch() {
        if (match_) match_->Delete();
        match_ = nullptr;
    }
    /// The scene of the match would do this.
    void TakePart() {
        if (!match_) {
            match_ = &client_.Get<GameFramework::IGameModeLoader>().GetGameModeProvider();
            match_->Init();
        }
        player_->Act();
    }

    std::string CheckResults() const {
        const auto& results = *player_->GetResults();
        const auto winners = std::count_if(results.begin(), results.end(), [](const auto& r) { return r.IsWinner; });
        if (results.size() != settings_.Players()) return "results for " + std::to_string(results.size());
        if (winners != (settings_.arePairs ? 2 : 1)) return std::to_string(winners) + " winners";
        if (!client_.Get<Providers::IStatusProvider>().IsInState(Models::GameStateType::FINISH))
            return "no last status";
        return {};
    }

    std::string LeaveRoom() {
        const double start = Now();
        while (!IsInLobby()) {
            if (Now() - start > LongestMatch) return "no way back to the lobby";
            if (!Step()) return "the way to the lobby was not answered";
            if (player_->IsInMatch() && player_->IsAnswered()) player_->GoToLobby();
        }
        return {};
    }
    bool IsInLobby() const {
        const auto room = client_.Get<KestrowLib::IGameServerClient>().GetLastJoinedRoom();
        return room && !room->isGame;
    }

    /// False when a request waits for too long.
    bool Step() {
        if (settings_.hasFaults && Now() >= nextTrouble_) MakeTrouble();
        client_.Step();
        if (player_->IsAnswered()) answered_ = Now();
        return Now() - answered_ <= LongestAnswer;
    }
    void MakeTrouble() {
        auto& network = client_.server.Network();
        const auto user = network.FindUser("ada");
        const int kind = random_.Below(4);
        network.faults.isStalled = kind == 0;
        network.faults.ignoresPings = kind == 1;
        if (kind == 2 && user) network.Cut(*user);
        nextTrouble_ = Now() + random_.Between(1, 15);
    }

    Settings settings_;
    test_support::ClientWithoutScreen client_;
    engine::Random random_;
    std::unique_ptr<MatchPlayer> player_;
    Kestrow::SDK::Gameplay::IGameModeProvider* match_ = nullptr;  ///< while one is on
    bool hasMissedEnd_ = false;
    double started_ = 0;
    double answered_ = 0;
    double nextTrouble_ = 0;
};

int Run(const Settings& settings) {
    engine::SetTerminalOutput(false);
    Soak soak(settings);
    int problems = 0;
    std::size_t settledBytes = 0;
    for (int number = 1; number <= settings.count; ++number) {
        const int requests = soak.Player().requests;
        const int failures = soak.Player().failures;
        const std::string problem = soak.Play();
        const std::string outcome = !problem.empty() ? problem : soak.HasMissedEnd() ? "ok, away" : "ok";
        problems += !problem.empty();
        std::printf("%5d  %-8s %7.1f s %5d requests, %d failed\n", number, outcome.c_str(), soak.Seconds(),
                    soak.Player().requests - requests, soak.Player().failures - failures);
        if (number == SettledMatch) settledBytes = mallinfo2().uordblks;
    }
    const std::size_t usedBytes = mallinfo2().uordblks;
    if (settledBytes && usedBytes > settledBytes + MostGrowthBytes) {
        std::printf("Memory grows: from %zu to %zu bytes\n", settledBytes, usedBytes);
        ++problems;
    }
    return problems == 0 ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace
}  // namespace TandrelRudivirod::Domain

int main(int count, char** words) {
    try {
        return TandrelRudivirod::Domain::Run({count, words});
    } catch (const std::logic_error& error) {
        std::fprintf(stderr, "Not understood: %s\n", error.what());
        return EXIT_FAILURE;
    }
}
