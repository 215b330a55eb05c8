// The servers that the game plays against when the real ones are out of reach. They listen on this computer only.

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <exception>
#include <iostream>
#include <random>

#include "engine/data/json.h"
#include "sandbox/backend/backend.h"
#include "sandbox/backend/orders.h"
#include "sandbox/backend/random_call_mishaps.h"
#include "sandbox/device/admin_peer.h"
#include "sandbox/game_server/game_server.h"
#include "sandbox/game_server/random_mishaps.h"

namespace {

volatile std::sig_atomic_t isStopped = 0;

struct Setting {
    const char* name;
    const char* help;
    std::function<void(const std::string& value)> set;
};

std::vector<Setting> SettingsOf(sandbox::GameServerOptions& options, sandbox::BackendOptions& backend,
                                double& mishaps) {
    const auto milliseconds = [](std::chrono::milliseconds& time) {
        return
            [&time](const std::string& seconds) { time = std::chrono::milliseconds(int(std::stod(seconds) * 1000)); };
    };
    return {
        {"--port", "port of the game server, 0 for any free one",
         [&](auto& value) { options.port = std::stoi(value); }},
        {"--backend-port", "port of the backend, 0 for any free one",
         [&](auto& value) { backend.port = std::stoi(value); }},
        {"--data", "folder of what the backend answers", [&](auto& value) { backend.data = value; }},
        {"--players", "file that keeps the players for the next start",
         [&](auto& value) { backend.playersFile = value; }},
        {"--admin", "number or name of a player who may do what others may not; once for each",
         [&](auto& value) { options.admins.push_back(value); }},
        {"--seed", "the same seed gives the same matches",
         [&](auto& value) { options.seed = static_cast<std::uint32_t>(std::stoul(value)); }},
        {"--turn-time", "seconds a player has for a decision", milliseconds(options.turnTime)},
        {"--reroll-time", "seconds a player has to buy a re-roll", milliseconds(options.rerollTime)},
        {"--bot-delay", "seconds before a bot takes an empty seat", milliseconds(options.botDelay)},
        {"--bot-pace", "how long bots wait: 1 as people like it, 0 not at all",
         [&](auto& value) { options.botPace = std::stod(value); }},
        {"--friends", "how many friends everybody has from the start",
         [&](auto& value) { options.friendsOfAll = std::stoi(value); }},
        {"--lead", "whether new guests are led through their first match: 1 or 0",
         [&](auto& value) { options.leadsNewGuests = std::stoi(value) != 0; }},
        {"--faults", "share of the requests that something happens to, from 0 to 1",
         [&](auto& value) { mishaps = std::stod(value); }},
    };
}

void ReadArguments(int count, char** arguments, const std::vector<Setting>& settings) {
    for (int i = 1; i < count; i += 2) {
        const std::string name = arguments[i];
        const auto setting =
            std::find_if(settings.begin(), settings.end(), [&name](const Setting& s) { return s.name == name; });
        if (setting == settings.end()) throw std::runtime_error("There is no option '" + name + "'.");
        if (i + 1 == count) throw std::runtime_error("The option " + name + " needs a value.");
        try {
            setting->set(arguments[i + 1]);
        } catch (const std::logic_error&) {
            throw std::runtime_error(std::string("'") + arguments[i + 1] + "' doesn't fit the option " + name + ".");
        }
    }
}

/// What can be made to happen to a player of the servers that run already.
constexpr std::pair<const char*, const char*> Orders[] = {
    {"gift", "ACCOUNT ['{\"value\": 900}']   a present, of coins unless told otherwise"},
    {"levelup", "ACCOUNT                   the next level, and what comes with it"},
    {"premium", "ACCOUNT                   the other side of the season's path"},
    {"season", "ACCOUNT '{\"seconds\": 20}'     the end of the season, for everybody"},
    {"tutorial", "ACCOUNT                  the first match by the hand once more, from the next login on"},
    {"push", "ACCOUNT '{\"title\": \"Hello\"}'  a push message"},
    {"open", "ACCOUNT '{\"title\": \"Hello\"}'  the same, and the player comes by its notification"}};

bool IsOrder(std::string_view word) {
    return std::ranges::any_of(Orders, [word](const auto& order) { return word == order.first; });
}

int Carry(const std::string& order, std::vector<std::string> words) {
    constexpr int UsualPort = 9340;
    int port = UsualPort;
    if (words.size() >= 2 && words[words.size() - 2] == "--backend-port") {
        port = std::atoi(words.back().c_str());
        words.resize(words.size() - 2);
    }
    const auto content = words.size() == 2 ? engine::ParseJsonTable(words[1]) : engine::Table();
    std::string problem = "Please say to whom, and what as one JSON object.";
    if (!words.empty() && words.size() <= 2 && content) problem = sandbox::SendOrder(port, order, words[0], *content);
    if (!problem.empty()) std::cerr << problem << "\n";
    return problem.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}

void PrintHelp(std::ostream& out, const std::vector<Setting>& settings) {
    for (const Setting& setting : settings) out << "  " << setting.name << " VALUE  " << setting.help << "\n";
    out << "While the servers run (--backend-port VALUE at the end when it isn't the usual one):\n";
    for (const auto& [name, help] : Orders) out << "  " << name << " " << help << "\n";
    out << "For the remote tools of administrators:\n  admin log [PORT]             what a game writes\n"
        << "  admin command NUMBER [PORT]  0 drops its line to the game server\n";
}

}  // namespace

int main(int argc, char** argv) {
    if (argc > 1 && IsOrder(argv[1])) return Carry(argv[1], {argv + 2, argv + argc});
    if (argc > 1 && std::string_view(argv[1]) == "admin") {
        const std::string problem = sandbox::TalkToGame({argv + 2, argv + argc});
        std::cerr << problem << (problem.empty() ? "" : "\n");
        return problem.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
    }
    sandbox::GameServerOptions options;
    options.seed = std::random_device()();  // else each start would bring the same prizes and throws
    options.resumeTime = std::chrono::seconds(10);
    options.openGames = 6;
    options.hasTalkativeGuests = true;
    options.country = "es";
    options.friendsOfAll = 6;
    options.hasLivelyFriends = true;
    options.leadsNewGuests = true;
    options.greetsNewPlayers = true;
    for (auto& [token, table] : options.tables) table.rerollPrices = {10, 20, 30};
    sandbox::BackendOptions backendOptions;
    double mishaps = 0;
    const auto settings = SettingsOf(options, backendOptions, mishaps);
    if (argc == 2 && std::string_view(argv[1]) == "--help") {
        PrintHelp(std::cout, settings);
        return EXIT_SUCCESS;
    }
    try {
        ReadArguments(argc, argv, settings);
    } catch (const std::runtime_error& problem) {
        std::cerr << problem.what() << "\n";
        PrintHelp(std::cerr, settings);
        return EXIT_FAILURE;
    }
    if (mishaps > 0) {
        options.mishap = sandbox::RandomMishaps(mishaps, options.seed);
        backendOptions.mishap = sandbox::RandomCallMishaps(mishaps, options.seed);
    }
    backendOptions.log = options.log = [](const std::string& line) { std::cout << line << std::endl; };

    try {
        sandbox::GameServer server(options);
        sandbox::Backend backend(server, backendOptions);
        server.Options().newsPicture = backend.Url("/content/stickers/default/party/mobilehd/image.png");
        std::cout << "Game server on 127.0.0.1:" << server.Network().Port() << std::endl;
        std::cout << "Backend on " << backend.Url("") << std::endl;
        std::signal(SIGINT, [](int) { isStopped = 1; });
        std::signal(SIGTERM, [](int) { isStopped = 1; });
        while (!isStopped) {
            server.Network().WaitForActivity(std::chrono::milliseconds(5));  // it doesn't hear the backend's calls
            server.Options().CatchUp();
            server.Update();
            backend.Update();
        }
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return EXIT_FAILURE;
    }
    return EXIT_SUCCESS;
}
