#include <cstdio>

#include "client/base/core/neighbours/i_store.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup_services.h"
#include "client/servers/net/users/currency_type.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/drawn_game.h"

// Buys in the lobby's shop by touch: cancels, pays later, pays; then finds the shop from a match. Keeps a picture of
// each step.

namespace {

class ShopPictures : test_support::DrawnGame {
public:
    ShopPictures(std::string folder, int width, int height, const std::string& locale)
        : DrawnGame(width, height, locale), folder_(std::move(folder)) {
        player->shown = std::make_shared<KestrowLib::NativeDialogs>();
    }

    int Run() {
        Start();
        if (!ComesToLobby()) return Fail("the lobby doesn't open");
        DrawnGame::Run(2);
        KestrowLib::IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Coins);
        Keep("coins", 3);
        Buy("asked");
        Answer(1);
        Keep("cancelled", 1);
        Buy(nullptr);
        Answer(2);
        Keep("later", 2);
        Read();
        Buy("asked_again");
        Answer(0);  // for the former one
        if (!Until([this] { return !player->question.empty(); })) Fail("the store doesn't ask for the new one");
        Answer(0);
        Keep("bought", 3);
        Read();  // of the former one
        Read();
        Keep("flying", 0.7);
        Keep("arrived", 4);
        KestrowLib::IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Credits);
        Keep("credits", 2);
        TapOnce("Pets");
        Keep("pets", 2);
        SeeWayFromMatch();
        for (const std::string& error : app.errors) Fail(error);
        return problems_ ? 1 : 0;
    }

private:
    /// It tells of the shop's presents.
    void SeeWayFromMatch() {
        SitDown();
        if (!Until([this] { return IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); }, 30))
            return void(Fail("there is no match"));
        Keep("match", 2);
        TapOnce("Open");
        Keep("match_menu", 1);
        TapOnce("Options");
        Keep("match_options", 1);
        TapOnce("ButtonMoreCoins");
        Keep("match_shop", 3);
    }
    /// The first pack.
    void Buy(const char* picture) {
        TapOnce("Buy");
        if (!Until([this] { return !player->question.empty(); })) Fail("the store doesn't ask");
        if (picture) Keep(picture, 1);
    }
    /// On the screen.
    void Answer(std::size_t button) {
        player->question.clear();
        for (auto* dialog : app->Scenes().FindAll<KestrowLib::NativeDialogLayout>())
            if (dialog->IsRunning()) return dialog->Buttons.at(button)->Tap();
        Fail("no dialog is on the screen");
    }
    void Read() {
        TapOnce("Confirm");
        DrawnGame::Run(0.5);  // It closes.
    }
    void TapOnce(const char* button) {
        bool isTapped = false;
        if (!Until([&] { return isTapped || (isTapped = Tap(button)); })) Fail(std::string("there is no ") + button);
    }
    void Keep(const std::string& name, double seconds) {
        DrawnGame::Run(seconds);
        if (!Picture().SavePng(folder_ + "/" + name + ".png")) Fail("the picture can't be written: " + name);
    }
    int Fail(const std::string& problem) {
        std::fprintf(stderr, "%s\n", problem.c_str());
        return ++problems_;
    }

    std::string folder_;
    int problems_ = 0;
};

}  // namespace

/// shop_pictures DIR [WIDTHxHEIGHT [LOCALE]]
int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::fprintf(stderr, "shop_pictures DIR [WIDTHxHEIGHT [LOCALE]]\n");
        return 2;
    }
    return ShopPictures(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
