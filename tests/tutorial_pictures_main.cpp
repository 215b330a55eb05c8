#include <cstdio>
#include <set>

#include "client/shell/travel/traveler.h"
#include "tests/support/led_guest.h"
#include "tests/support/picture_game.h"
#include "tests/support/touch_player.h"

// A new guest goes where the tutorial leads, from the lobby to the end of the first match; keeps a picture of each
// step:
//   tutorial_pictures <folder> [<width>x<height> [<locale>]]

namespace {

using test_support::LedGuest;

class FirstMatch : test_support::PictureGame {
public:
    explicit FirstMatch(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run() {
        server.Options().leadsNewGuests = true;
        Start();
        Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
        test_support::TouchPlayer player(1);
        for (int i = 0; i < 4000 && seen_.size() < 8; ++i) {
            StartedGame::Run(0.5);
            if (LedGuest::Step())
                Follow();
            else if (player.isFinished && IsIn("GameScene"))
                Tap("Lobby");
            else if (++idle_ % 5 == 0)  // what the tutorial has taught already
                player.Tap();
        }
        return Finish();
    }

private:
    void Follow() {
        idle_ = 0;
        const std::string words = LedGuest::Words();
        StartedGame::Run(0.3);
        if (!LedGuest::Step()) return;
        if (seen_.insert(words).second) {
            std::printf("%s\n", words.c_str());
            Keep("step");
        }
        if (!Until([] { return LedGuest::TapOfHand().has_value(); }, 2)) return;
        auto& input = app->Get<engine::Input>();
        const engine::Vec2 tip = *LedGuest::TapOfHand();
        input.Press(0, tip);
        StartedGame::Run(0.1);
        input.Release(0, tip);
    }

    std::set<std::string> seen_;
    int idle_ = 0;
};

}  // namespace

int main(int argc, char** argv) { return test_support::KeepPictures<FirstMatch>(argc, argv); }
