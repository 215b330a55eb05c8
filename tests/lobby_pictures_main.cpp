#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/views/kit/scroll_view.h"
#include "engine/render/screen.h"
#include "sandbox/game_server/match_room.h"
#include "tests/support/picture_game.h"

// Goes through the lobby and the ways into a match, also where they lead nowhere, and keeps a picture of each station:
//   lobby_pictures <folder> [<width>x<height> [<locale>]]

using namespace TandrelRudivirod::Presentation;
using sandbox::CallMishap;

namespace {

constexpr const char* ModesCall = "*/game/modes";
constexpr const char* RoomsCall = "*/rooms/validate-user-access";

class LobbyStations : test_support::PictureGame {
public:
    explicit LobbyStations(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run() {
        server.Options().openGames = 4;
        server.Options().friendsOfAll = 12;
        auto& faults = backend.Faults();
        faults.Set(ModesCall, {.kind = CallMishap::Kind::Refused, .status = 503}, 1);
        Start();
        Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
        StartedGame::Run(0.5);
        Keep("no_modes");
        app.errors.clear();  // the server has refused
        StartedGame::Run(2);
        faults.Set(ModesCall, {.delay = std::chrono::seconds(2)}, 1);
        Tap("Retry");
        StartedGame::Run(1);
        Keep("late_modes");
        StartedGame::Run(2);
        Keep("home");
        Swipe(-300);
        Keep("home_four");
        ShowRooms("TWO");
        Keep("rooms");
        Tap("Info");
        StartedGame::Run(1);
        Keep("info");
        Tap("Close");
        StartedGame::Run(1);
        Swipe(-300);
        Swipe(-300);
        Keep("room_locked");
        Swipe(-300);
        Keep("room_too_dear");
        Publish(BackToModesSignal());
        StartedGame::Run(0.5);
        faults.Set(RoomsCall, {.delay = std::chrono::seconds(2)}, 1);
        SelectModeSignal four;
        four.GameMode = "FOUR";
        Publish(four);
        StartedGame::Run(1);
        Keep("late_rooms");
        StartedGame::Run(2);
        Keep("rooms_four");
        Publish(BackToModesSignal());
        faults.Set(RoomsCall, {.kind = CallMishap::Kind::Refused, .status = 503}, 1);
        ShowRooms("PAIRS");
        Keep("no_rooms");
        app.errors.clear();
        StartedGame::Run(4);
        ShowRooms("NONE");
        Keep("empty_rooms");
        Publish(BackToModesSignal());
        for (const char* popup : {"PopupMatchListing", "PopupCreateGame", "PopupInviteToTable", "PopupPlayNow"}) {
            KestrowLib::IPopups::Current().Open({.popup = popup, .unique = true});
            StartedGame::Run(2);
            Keep(popup);
            KestrowLib::IPopups::Current().Close(popup);
            StartedGame::Run(1);
        }
        Win();
        return Finish();
    }

private:
    /// The other one leaves.
    void Win() {
        SitDown();
        if (!Until([this] { return IsIn("GameScene"); }, 30)) return void(Fail("there is no match"));
        StartedGame::Run(8);
        const auto guest = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        server.FindMatch(*server.People().Find(guest))->LetBotLeave();
        if (!Until([this] { return app->Scenes().Find("EndGamePopup") != nullptr; }, 30)) Fail("there are no results");
        Keep("won", 18);
    }
    template <class Signal>
    void Publish(const Signal& signal) {
        Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
    }
    void ShowRooms(const char* mode) {
        SelectModeSignal signal;
        signal.GameMode = mode;
        Publish(signal);
        StartedGame::Run(1.5);
    }
    void Swipe(float way) {
        const auto& screen = app->Get<engine::Screen>();
        const engine::Vec2 middle{float(screen.Width()) / 2, float(screen.Height()) / 2};
        auto& input = app->Get<engine::Input>();
        input.Press(0, middle);
        StartedGame::Run(0.02);
        for (int i = 1; i <= 5; ++i) {
            input.Move(0, {middle.x + way * float(i) / 5, middle.y});
            StartedGame::Run(0.02);
        }
        input.Release(0, {middle.x + way, middle.y});
        StartedGame::Run(1);
    }
};

}  // namespace

int main(int argc, char** argv) { return test_support::KeepPictures<LobbyStations>(argc, argv); }
