#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/random.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/sprite_atlas.h"
#include "engine/render/render_system.h"
#include "tests/life_soak/calendar.h"
#include "tests/life_soak/troubles.h"
#include "tests/support/easy_pages.h"
#include "tests/support/ledger.h"
#include "tests/support/player_hands.h"
#include "tests/support/started_game.h"
#include "tests/support/touch_player.h"

namespace life_soak {

struct Settings {
    int lives = 10, days = 2;
    std::uint64_t seed = 1;
    bool isCalm = false, isVerbose = false;
};

/// The screen and the pictures of all lives.
struct Display {
    static constexpr int Width = 270, Height = 480;
    /// Nobody looks at the picture; what is drawn only tells where touches are taken.
    engine::GraphicsDevice device{{.title = "Life", .width = Width / 9, .height = Height / 9, .headless = true}};
    std::optional<engine::SpriteAtlas> atlas;
};

/// Days of one player, by touch and by chance.
class Life : public test_support::StartedGame {
public:
    Life(Display& display, const Settings& settings, std::uint64_t seed);
    ~Life() override;

    /// Answers what went wrong.
    std::vector<std::string> Live();

    const std::vector<std::string>& BeforeProblems() const { return before_; }
    /// What the player has done and met; 0 for what could have been.
    std::map<std::string, int> Counts() const;

private:
    // The program on the device
    void Start();
    void End();
    void TakeScreenAway();
    double Now() { return timeBefore + app->Clock().PreciseTime(); }
    void Step();
    void Run(double seconds);

    // The player
    void Play();
    /// One deed, and so many seconds.
    void Act(double seconds);
    void Look();
    bool IsInMatch();
    bool IsAtHome();
    /// Half of the times somebody who would stay away for so long comes back shortly before something ends.
    double TimeAway(double usual);

    void BringTrouble();
    void EndTrouble();

    // Once everything works again
    void Check();
    void CheckMatch();
    bool ReachesLobby();
    bool Reaches(const std::string& what, double seconds, std::vector<std::string> words,
                 const std::function<bool()>& isThere);

    void HearError(const std::string& error);
    void Complain(const std::string& what);
    void Note(const std::string& what);

    Display& display_;
    const Settings settings_;
    engine::Random random_;
    test_support::PlayerHands hands_;
    test_support::Ledger ledger_;
    Troubles troubles_;
    Calendar calendar_;
    const std::shared_ptr<test_support::EasyPages> pages_ = std::make_shared<test_support::EasyPages>();
    std::optional<engine::RenderSystem> renderer_;
    std::optional<test_support::TouchPlayer> player_;
    bool isLooking_ = false;
    bool isOnTheWay_ = false;  ///< somewhere else, so the match isn't played
    static constexpr double TimeToRecover = 60;
    double troubleEnds_ = -TimeToRecover;
    std::vector<std::string> problems_;
    std::deque<std::string> notes_;    ///< the latest
    std::vector<std::string> before_;  ///< what came before the first problem
    std::map<std::string, int> counts_;
};

}  // namespace life_soak
