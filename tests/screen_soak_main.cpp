// Plays whole matches against the sandbox server on the game's own screen, by touch:
//     screen_soak [--mode rudivirod|ludo] [--seats 2|3|4] [--pairs] [--mixed] [--count 100] [--seed 1]
//                 [--faults] [--pictures FOLDER] [--every 5] [--size 720x1280]
// The player's own seat changes from match to match, and with --mixed so do game and table.
// Prints a line for each match. With faults requests fail, the connection breaks, the app pauses and the player sleeps.
// With pictures one is saved every so many seconds and at the end. The exit code is 0 when all matches ended and every
// pawn was where the server had it at every end of a turn.

#include <cstdio>
#include <filesystem>

#include "engine/assets/packaged_files.h"
#include "engine/console/console.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/image.h"
#include "engine/gfx/picture_detail.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/render/render_system.h"
#include "engine/render/screen.h"
#include "tests/support/match_on_screen.h"
#include "tests/support/troubles.h"

namespace TandrelRudivirod::Domain {
namespace {

using GameFramework::GameMode;

/// Of game time.
constexpr double LongestMatch = 7200;
constexpr int FramesBetweenTaps = 20;
constexpr int FramesBetweenFaults = 2000;
/// Somebody looks at these matches.
constexpr int FramesBetweenSlowTaps = 90;

struct Settings {
    GameMode mode = GameMode::Rudivirod;
    int seats = 4;
    bool arePairs = false;
    bool hasFaults = false;
    bool isMixed = false;
    int count = 100;
    std::uint32_t seed = 1;
    std::string pictures;
    double every = 5;
    int width = 720, height = 1280;

    /// Throws a std::logic_error for words that it doesn't know.
    Settings(int count, char** words) {
        for (int i = 1; i < count; ++i) {
            const std::string name = words[i];
            if (name == "--pairs")
                arePairs = true;
            else if (name == "--mixed")
                isMixed = true;
            else if (name == "--faults")
                hasFaults = true;
            else if (++i < count)
                Set(name, words[i]);
            else
                throw std::invalid_argument(name);
        }
        if (seats < 2 || seats > 4) throw std::invalid_argument("--seats");
    }
    std::string Table(int match) const {
        static constexpr const char* Tables[] = {"TWO", "THREE", "FOUR", "PAIRS"};
        if (isMixed) return Tables[match % 4];
        return Tables[arePairs ? 3 : seats - 2];
    }
    GameMode Mode(int match) const { return isMixed && match / 2 % 2 ? GameMode::Ludo : mode; }

private:
    void Set(const std::string& name, const std::string& value) {
        if (name == "--mode" && value == "ludo")
            mode = GameMode::Ludo;
        else if (name == "--mode" && value == "rudivirod")
            mode = GameMode::Rudivirod;
        else if (name == "--seats")
            seats = std::stoi(value);
        else if (name == "--count")
            count = std::stoi(value);
        else if (name == "--seed")
            seed = std::uint32_t(std::stoul(value));
        else if (name == "--pictures")
            pictures = value;
        else if (name == "--every")
            every = std::stod(value);
        else if (name != "--size" || std::sscanf(value.c_str(), "%dx%d", &width, &height) != 2)
            throw std::invalid_argument(name + " " + value);
    }
};

/// Draws the game into memory, when it is asked to.
class Photographer {
public:
    Photographer(engine::Application& game, const Settings& settings)
        : game_(game),
          settings_(settings),
          device_({.width = settings.width, .height = settings.height, .headless = true}),
          renderer_(device_),
          atlas_(engine::PackagedFilePath("art"),
                 {.scale = engine::PictureDetail::OfScreen(settings.width, settings.height)}) {
        std::filesystem::create_directories(settings.pictures);
        game_.Get<engine::Screen>().Set(device_.Width(), device_.Height(), device_.Density());
        game_.Assets().SetLoader<const engine::Sprite>([this](const std::string& name) { return atlas_.Find(name); });
        game_.SetDraw([this] { Draw(); });
    }
    /// Of the next frame, too.
    void TakeNext() { next_ = 0; }

private:
    void Draw() {
        if (game_.Clock().PreciseTime() < next_) return;
        next_ = game_.Clock().PreciseTime() + settings_.every;
        renderer_.DrawFrame();
        char name[32];
        std::snprintf(name, sizeof name, "/%04d.png", number_++);
        if (!device_.Capture().SavePng(settings_.pictures + name)) std::printf("%s can't be saved.\n", name);
    }

    engine::Application& game_;
    const Settings& settings_;
    engine::GraphicsDevice device_;
    engine::RenderSystem renderer_;
    engine::SpriteAtlas atlas_;
    double next_ = settings_.every;
    int number_ = 0;
};

class Soak {
public:
    explicit Soak(const Settings& settings) : settings_(settings), match_(OptionsFor(settings)) {
        if (!settings.pictures.empty()) photographer_ = std::make_unique<Photographer>(*match_.client.app, settings_);
        if (settings.hasFaults) troubles_.RefuseRequests(20);
    }

    /// What went wrong with the match, or nothing.
    std::string Play(int match) {
        match_.client.server.Options().firstSeat = match * 3 % 4;
        match_.SitDown(settings_.Table(match), settings_.Mode(match));
        const bool hasEnded = match_.client.Until(
            [&] {
                if (settings_.hasFaults) Disturb();
                if (Player().isPlaying && match_.IsInFront()) return true;  // it ended while the connection was lost
                match_.TapEvery(photographer_ ? FramesBetweenSlowTaps : FramesBetweenTaps);
                return Player().isFinished;
            },
            LongestMatch);
        if (!hasEnded) return "stuck";
        match_.client.Run(3);  // the results come in
        if (photographer_) photographer_->TakeNext();
        match_.client.Step();
        if (!match_.Leave()) return "no way out";
        if (!Player().misplaced.empty()) return "a pawn stood elsewhere than on " + Player().misplaced.front();
        if (!settings_.hasFaults && Player().absences > 0) return "the player had nothing to tap in time";
        if (!match_.client.app.errors.empty()) return std::exchange(match_.client.app.errors, {}).front();
        return {};
    }
    const test_support::TouchPlayer& Player() const { return match_.player; }

private:
    void Disturb() {
        if (!Player().isPlaying || !troubles_.IsTime(FramesBetweenFaults)) return;
        if (troubles_.IsTime(3)) return troubles_.Pause(5);
        if (troubles_.IsTime(2)) return troubles_.LoseConnection(5);
        troubles_.Sleep(60);
    }
    static sandbox::GameServerOptions OptionsFor(const Settings& settings) {
        sandbox::GameServerOptions options{.seed = settings.seed};
        options.botDelay = {};  // but they think: else they would outrun what the board still shows
        for (auto& [token, table] : options.tables) {
            table.bet = 0;  // a bad player can't go broke
            table.rerollPrices = {10, 20, 30};
        }
        return options;
    }

    const Settings settings_;
    test_support::MatchOnScreen match_;
    std::unique_ptr<Photographer> photographer_;
    test_support::Troubles troubles_{match_.client, settings_.seed};
};

int Run(const Settings& settings) {
    engine::SetTerminalOutput(false);
    Soak soak(settings);
    int failures = 0;
    for (int i = 0; i < settings.count; ++i) {
        const std::string problem = soak.Play(i);
        failures += !problem.empty();
        const auto& player = soak.Player();
        std::printf("%4d  %4d turns  %4d movements  %3d kills  %s\n", i + 1, player.turns, player.movements,
                    player.kills, problem.empty() ? "ended rightly" : problem.c_str());
        std::fflush(stdout);
        if (problem == "stuck" || problem == "no way out") break;
    }
    return failures ? 1 : 0;
}

}  // namespace
}  // namespace TandrelRudivirod::Domain

int main(int argc, char** argv) {
    try {
        return TandrelRudivirod::Domain::Run({argc, argv});
    } catch (const std::logic_error& e) {
        std::fprintf(stderr, "This is not understood: %s\n", e.what());
        return 2;
    }
}
