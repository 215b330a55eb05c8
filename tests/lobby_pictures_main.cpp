#include <cstdio>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/views/kit/scroll_view.h"
#include "tests/support/drawn_game.h"

// Goes through the lobby and the ways into a match, also where they lead nowhere, and keeps a picture of each station:
//   lobby_pictures <folder> [<width>x<height> [<locale>]]

using namespace TandrelRudivirod::Presentation;
using sandbox::CallMishap;

namespace {

constexpr const char* ModesCall = "*/game/modes";
constexpr const char* RoomsCall = "*/rooms/validate-user-access";

class LobbyStations {
public:
    LobbyStations(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run() {
        game_.server.Options().openGames = 4;
        auto& faults = game_.backend.Faults();
        faults.Set(ModesCall, {.kind = CallMishap::Kind::Refused, .status = 503}, 1);
        game_.Start();
        game_.Until([this] { return game_.IsIn("LobbyScene") && game_.IsConnected(); }, 30);
        game_.Run(0.5);
        Keep("no_modes");
        game_.Run(2);
        faults.Set(ModesCall, {.delay = std::chrono::seconds(2)}, 1);
        game_.Tap("Retry");
        game_.Run(1);
        Keep("late_modes");
        game_.Run(2);
        Keep("home");
        Swipe(-300);
        Keep("home_four");
        ShowRooms("TWO");
        Keep("rooms");
        game_.Tap("Info");
        game_.Run(1);
        Keep("info");
        game_.Tap("Close");
        game_.Run(1);
        Swipe(-300);
        Swipe(-300);
        Keep("room_locked");
        Swipe(-300);
        Keep("room_too_dear");
        Publish(BackToModesSignal());
        game_.Run(0.5);
        faults.Set(RoomsCall, {.delay = std::chrono::seconds(2)}, 1);
        SelectModeSignal four;
        four.GameMode = "FOUR";
        Publish(four);
        game_.Run(1);
        Keep("late_rooms");
        game_.Run(2);
        Keep("rooms_four");
        Publish(BackToModesSignal());
        faults.Set(RoomsCall, {.kind = CallMishap::Kind::Refused, .status = 503}, 1);
        ShowRooms("PAIRS");
        Keep("no_rooms");
        game_.Run(4);
        ShowRooms("NONE");
        Keep("empty_rooms");
        Publish(BackToModesSignal());
        for (const char* popup : {"PopupMatchListing", "PopupCreateGame", "PopupPlayNow"}) {
            KestrowLib::IPopups::Current().Open({.popup = popup, .unique = true});
            game_.Run(2);
            Keep(popup);
            KestrowLib::IPopups::Current().Close(popup);
            game_.Run(1);
        }
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
    template <class Signal>
    void Publish(const Signal& signal) {
        game_.Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
    }
    void ShowRooms(const char* mode) {
        SelectModeSignal signal;
        signal.GameMode = mode;
        Publish(signal);
        game_.Run(1.5);
    }
    void Swipe(float way) {
        const auto& screen = game_.app->Get<engine::Screen>();
        const engine::Vec2 middle{float(screen.Width()) / 2, float(screen.Height()) / 2};
        auto& input = game_.app->Get<engine::Input>();
        input.Press(0, middle);
        game_.Run(0.02);
        for (int i = 1; i <= 5; ++i) {
            input.Move(0, {middle.x + way * float(i) / 5, middle.y});
            game_.Run(0.02);
        }
        input.Release(0, {middle.x + way, middle.y});
        game_.Run(1);
    }
    void Keep(const std::string& station) {
        if (!game_.Picture().SavePng(folder_ + "/" + std::to_string(++pictures_ + 100).substr(1) + "_" + station +
                                     ".png"))
            std::printf("%s can't be kept\n", station.c_str());
    }

    test_support::DrawnGame game_;
    std::string folder_;
    int pictures_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::printf("lobby_pictures <folder> [<width>x<height> [<locale>]]\n");
        return 2;
    }
    return LobbyStations(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
