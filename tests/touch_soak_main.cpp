#include <cstdio>

#include "client/screens/legacy_ui/popups/popup.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/shell/scenes/current_scene.h"
#include "tests/support/drawn_game.h"
#include "tests/support/program_options.h"
#include "tests/support/random_fingers.h"

// Touches the whole game at random, in stepped time, and looks every half minute whether the player still gets back to
// the lobby:
//     touch_soak [--minutes 10] [--seed 1] [--older yes]
// The exit code is 0 when nothing went wrong.

namespace {

class Soak : test_support::DrawnGame {
public:
    Soak(std::uint64_t seed, bool isOlder) : DrawnGame(720, 1280, "en-GB"), fingers_(seed) {
        if (!isOlder) return;
        ChooseOlderLobby();
        ChooseOlderTable();
    }

    int Run(int minutes) {
        Start();
        if (!Until([this] { return IsAtHome(); }, 60)) return Complain("the lobby doesn't open");
        for (int round = 0; round < minutes * 2; ++round) {
            Until(
                [this] {
                    Touch();
                    return false;
                },
                30);
            fingers_.LetGo();
            if (!ComesHome()) return Complain("no way back from " + app->Scenes().Active().Name());
            std::printf("%3d  %zu errors\n", round + 1, app.errors.size());
            std::fflush(stdout);
        }
        for (const std::string& error : app.errors) Complain(error);
        return app.errors.empty() ? 0 : 1;
    }

private:
    bool IsAtHome() {
        return KestrowLib::CurrentScene::Is(Kestrow::SDK::Scenes::SceneType::Lobby) && IsConnected() &&
               KestrowLib::PopupStack::Current().popups.empty();
    }
    void Touch() {
        if (app->Clock().Frame() % 10 == 0) Picture();  // older widgets take touches where they are seen
        if (!player->question.empty() && app->Clock().Frame() % 50 == 0) player->Answer(0);
        fingers_.Step();
    }
    /// With the back key and by the buttons of whatever is asked, by turns: something else may lie over the buttons.
    bool ComesHome() {
        return Until(
            [this] {
                const std::uint64_t frame = app->Clock().Frame();
                if (frame % 10 == 0) Picture();
                if (!player->question.empty()) player->Answer(0);
                const bool isForButton = frame % 200 == 0 && TapButtonOfPopup();
                if (frame % 100 == 0 && !isForButton) app->Get<engine::Input>().PressKey(engine::Key::Escape);
                return IsAtHome();
            },
            300);
    }
    /// Each time another one.
    bool TapButtonOfPopup() {
        const auto& popups = KestrowLib::PopupStack::Current().popups;
        if (popups.empty() || !popups.back()) return false;
        const auto buttons = popups.back()->Object().GetAllInTree<KestrowLib::Button>();
        if (buttons.empty()) return false;
        const auto& button = *buttons[std::size_t(nextButton_++) % buttons.size()];
        const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(button.Transform().Position());
        app->Get<engine::Input>().Press(0, place);
        app->Get<engine::Input>().Release(0, place);
        return true;
    }
    static int Complain(const std::string& what) {
        std::printf("%s\n", what.c_str());
        return 1;
    }

    test_support::RandomFingers fingers_;
    int nextButton_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    int minutes = 10;
    std::uint64_t seed = 1;
    bool isOlder = false;
    if (!test_support::ReadOptions(argc, argv, "touch_soak [--minutes 10] [--seed 1] [--older yes]",
                                   {{"--minutes", &minutes}, {"--seed", &seed}, {"--older", &isOlder}}))
        return 2;
    return Soak(seed, isOlder).Run(minutes);
}
