#include <cstdio>

#include "client/features/game_client/game_client.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/input.h"
#include "sandbox/battle_pass/battle_pass.h"
#include "tests/support/picture_game.h"

// Sets the player goals, moves them on, and keeps a picture of each station:
//   goals_pictures <folder> [<width>x<height> [<locale>]]

namespace {

class Goals : test_support::PictureGame {
public:
    explicit Goals(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run() {
        Start();
        Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
        StartedGame::Run(2);
        Keep("lobby");
        const auto& account = *server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
        for (const auto& hear : server.Options().matchEnded) hear(account, false);
        StartedGame::Run(1.4);
        Keep("one_match");
        SitDown();
        Until([this] { return IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); }, 30);
        StartedGame::Run(3);
        for (const auto& hear : server.Options().pawnCaptured) hear(account);
        StartedGame::Run(1.4);
        Keep("captured");
        KestrowLib::GameClient::Get()->RequestExitRoom(true);
        Until([this] { return IsIn("LobbyScene") && !KestrowLib::Traveler::IsTraveling(); }, 30);
        for (int i = 0; i < 2; ++i) {
            StartedGame::Run(2.3);
            Keep("bubble");
        }
        StartedGame::Run(5);
        Open("Missions");
        Keep("missions");
        for (const auto& hear : server.Options().matchEnded) hear(account, true);
        StartedGame::Run(2);
        Keep("two_matches");
        Tap("Change");
        StartedGame::Run(2);
        Keep("changed");
        Tap("Collect");
        StartedGame::Run(0.3);
        Keep("paying");
        StartedGame::Run(2);
        Keep("paid");
        Tap("Close");
        StartedGame::Run(1);
        Keep("new_pawn");
        Tap("View/Collect");
        StartedGame::Run(1);
        Keep("lobby_again");
        for (int i = 0; i < 7; ++i)
            for (const auto& hear : server.Options().matchEnded) hear(account, true);
        StartedGame::Run(2);
        Tap("View/Collect");
        StartedGame::Run(1);
        Keep("season_button");
        Open("SeasonPass");
        StartedGame::Run(1);
        Keep("season");
        Tap("Collect");
        StartedGame::Run(2);
        Keep("reward");
        Tap("View/Collect");
        StartedGame::Run(1);
        Keep("collected");
        Tap("Unlock");
        for (const double seconds : {1.2, 1., 1.2}) {
            StartedGame::Run(seconds);
            Keep("skipped");
        }
        StartedGame::Run(2);
        backend.Options().campaigns = "campaigns.json";
        Open("GetPremium");
        for (int i = 0; i < 5 && !WaitForPages(); ++i) StartedGame::Run(0.5);
        StartedGame::Run(0.5);
        WaitForPages();
        Keep("offer");
        app->Get<engine::Input>().PressKey(engine::Key::Escape);
        StartedGame::Run(1);
        backend.Season().MakePremium(*backend.Players().FindByAccount(account.id));
        for (const double seconds : {1.2, 1., 2.}) {
            StartedGame::Run(seconds);
            Keep("premium");
        }
        Tap("Close");
        StartedGame::Run(1);
        Keep("lobby_after_season");
        // The stars for the last step are taken a moment after it, and the game has asked for one more.
        std::erase_if(app.errors, [](const std::string& error) { return error.find("path/advance") != error.npos; });
        return Finish();
    }

private:
    void Open(const char* door) {
        std::printf("%s: %d\n", door, int(Tap(door)));
        StartedGame::Run(1);
    }
};

}  // namespace

int main(int argc, char** argv) { return test_support::KeepPictures<Goals>(argc, argv); }
