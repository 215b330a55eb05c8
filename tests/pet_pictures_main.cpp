#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/servers/settings/server/feature_service.h"
#include "tests/support/picture_game.h"

// Goes through all that there is of pets, levels and rankings by touch, and keeps a picture of each step.

namespace {

using TandrelRudivirod::Presentation::SelectModeSignal;

class PetPictures : test_support::PictureGame {
public:
    explicit PetPictures(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run() {
        server.Options().friendsOfAll = 6;
        Account().petExperience = 30;
        Start();
        if (!ComesToLobby()) return Fail("the lobby doesn't open");
        Get<KestrowLib::Settings::IFeatureService>().Enable("pets.enabled", true);
        StartedGame::Run(2);
        TapOnce("Pets");
        Keep("pets", 3);
        Account().experience = 130;
        Keep("points", 2);
        Keep("level_up", 3);
        TapOnce("Claim");
        OpenChest();
        Keep("claimed", 1);
        Account().experience = 260;
        Keep("level_up_alone", 5);
        TapOnce("Claim");
        OpenChest();
        TapOnce("PetSelectorBox1");
        Keep("another", 1);
        TapOnce("Use");
        Keep("used", 1);
        TapOnce("Raise");
        Keep("raised", 1);
        KestrowLib::Doors::Current().Open("achievements");
        Keep("achievements", 1);
        TapOnce("Close");
        StartedGame::Run(1);
        KestrowLib::Doors::Current().Open("ranking");
        Until([] { return KestrowLib::IPopups::Current().IsOpen("PopupRankingCrowns"); });
        Keep("ranking_rises", 0.55);
        Keep("ranking", 2);
        TapOnce("FriendsTab");
        Keep("ranking_friends", 4);
        TapOnce("Back");
        TapOnce("Home");
        StartedGame::Run(1);
        SelectModeSignal four;
        four.GameMode = "FOUR";
        Get<Kestrow::SDK::React::ISignalBus>().Publish(four);
        StartedGame::Run(2);
        TapOnce("Play");
        Keep("choice", 1);
        Keep("silent", 2);
        TapOnce("Confirm");
        Keep("match", 6);
        return Finish();
    }

private:
    sandbox::Account& Account() { return backend.Players().AccountOf(backend.Players().Find("guest of the test")); }
    /// That every new level brings.
    void OpenChest() {
        constexpr int MostPresents = 6;
        TapOnce("ButtonOpen");
        for (int i = 0; i < MostPresents; ++i) {
            StartedGame::Run(1.5);
            Tap("Collect");
        }
        KestrowLib::IPopups::Current().Close("PopupPromo");  // it offers a video
        StartedGame::Run(1);
    }
};

}  // namespace

/// pet_pictures DIR [WIDTHxHEIGHT [LOCALE]]
int main(int argc, char** argv) { return test_support::KeepPictures<PetPictures>(argc, argv); }
