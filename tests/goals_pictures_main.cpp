#include <cstdio>

#include "client/shell/travel/traveler.h"
#include "sandbox/battle_pass/battle_pass.h"
#include "tests/support/drawn_game.h"

// Sets the player goals, moves them on, and keeps a picture of each station:
//   goals_pictures <folder> [<width>x<height> [<locale>]]

namespace {

class Goals {
public:
    Goals(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run() {
        game_.Start();
        game_.Until([this] { return game_.IsIn("LobbyScene") && game_.IsConnected(); }, 30);
        game_.Run(2);
        Keep("lobby");
        const auto& account = *game_.server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
        for (const auto& hear : game_.server.Options().matchEnded) hear(account, false);
        game_.Run(1.4);
        Keep("one_match");
        game_.SitDown();
        game_.Until([this] { return game_.IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); }, 30);
        game_.Run(3);
        for (const auto& hear : game_.server.Options().pawnCaptured) hear(account);
        game_.Run(1.4);
        Keep("captured");
        KestrowLib::GameClient::Get()->RequestExitRoom(true);
        game_.Until([this] { return game_.IsIn("LobbyScene") && !KestrowLib::Traveler::IsTraveling(); }, 30);
        for (int i = 0; i < 2; ++i) {
            game_.Run(2.3);
            Keep("bubble");
        }
        game_.Run(5);
        Open("Missions");
        Keep("missions");
        for (const auto& hear : game_.server.Options().matchEnded) hear(account, true);
        game_.Run(2);
        Keep("two_matches");
        game_.Tap("Change");
        game_.Run(2);
        Keep("changed");
        game_.Tap("Collect");
        game_.Run(0.3);
        Keep("paying");
        game_.Run(2);
        Keep("paid");
        game_.Tap("Close");
        game_.Run(1);
        Keep("lobby_again");
        for (int i = 0; i < 7; ++i)
            for (const auto& hear : game_.server.Options().matchEnded) hear(account, true);
        game_.Run(2);
        Keep("season_button");
        Open("SeasonPass");
        game_.Run(1);
        Keep("season");
        game_.Tap("Collect");
        game_.Run(2);
        Keep("reward");
        game_.Tap("View/Collect");
        game_.Run(1);
        Keep("collected");
        game_.Tap("Unlock");
        for (const double seconds : {1.2, 1., 1.2}) {
            game_.Run(seconds);
            Keep("skipped");
        }
        game_.Run(2);
        game_.backend.Options().campaigns = "campaigns.json";
        Open("GetPremium");
        for (int i = 0; i < 5 && !game_.WaitForPages(); ++i) game_.Run(0.5);
        game_.Run(0.5);
        game_.WaitForPages();
        Keep("offer");
        game_.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        game_.Run(1);
        game_.backend.Season().MakePremium(*game_.backend.Players().FindByAccount(account.id));
        for (const double seconds : {1.2, 1., 2.}) {
            game_.Run(seconds);
            Keep("premium");
        }
        game_.Tap("Close");
        game_.Run(1);
        Keep("lobby_after_season");
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
    void Open(const char* door) {
        std::printf("%s: %d\n", door, int(game_.Tap(door)));
        game_.Run(1);
    }
    void Keep(const std::string& station) {
        game_.Picture().SavePng(folder_ + "/" + std::to_string(++pictures_ + 100).substr(1) + "_" + station + ".png");
    }

    test_support::DrawnGame game_;
    std::string folder_;
    int pictures_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::printf("goals_pictures <folder> [<width>x<height> [<locale>]]\n");
        return 2;
    }
    return Goals(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
