#include <cstdio>
#include <set>

#include "client/shell/travel/traveler.h"
#include "tests/support/drawn_game.h"
#include "tests/support/led_guest.h"
#include "tests/support/touch_player.h"

// A new guest goes where the tutorial leads, from the lobby to the end of the first match; keeps a picture of each
// step:
//   tutorial_pictures <folder> [<width>x<height> [<locale>]]

namespace {

using test_support::LedGuest;

class FirstMatch {
public:
    FirstMatch(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run() {
        game_.server.Options().leadsNewGuests = true;
        game_.Start();
        game_.Until([this] { return game_.IsIn("LobbyScene") && game_.IsConnected(); }, 30);
        test_support::TouchPlayer player(1);
        for (int i = 0; i < 4000 && seen_.size() < 8; ++i) {
            game_.Run(0.5);
            if (LedGuest::Step())
                Follow();
            else if (player.isFinished && game_.IsIn("GameScene"))
                game_.Tap("Lobby");
            else if (++idle_ % 5 == 0)  // what the tutorial has taught already
                player.Tap();
        }
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
    void Follow() {
        idle_ = 0;
        const std::string words = LedGuest::Words();
        game_.Run(0.3);
        if (!LedGuest::Step()) return;
        if (seen_.insert(words).second) {
            std::printf("%s\n", words.c_str());
            game_.Picture().SavePng(folder_ + "/" + std::to_string(100 + seen_.size()).substr(1) + ".png");
        }
        if (!game_.Until([] { return LedGuest::TapOfHand().has_value(); }, 2)) return;
        auto& input = game_.app->Get<engine::Input>();
        const engine::Vec2 tip = *LedGuest::TapOfHand();
        input.Press(0, tip);
        game_.Run(0.1);
        input.Release(0, tip);
    }

    test_support::DrawnGame game_;
    std::string folder_;
    std::set<std::string> seen_;
    int idle_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::printf("tutorial_pictures <folder> [<width>x<height> [<locale>]]\n");
        return 2;
    }
    return FirstMatch(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
