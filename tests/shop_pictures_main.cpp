#include "client/base/core/neighbours/i_store.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup_services.h"
#include "client/servers/net/users/currency_type.h"
#include "client/shell/travel/traveler.h"
#include "tests/support/picture_game.h"

// Buys in the lobby's shop by touch: cancels, pays later, pays; then finds the shop from a match. Keeps a picture of
// each step.

namespace {

class ShopPictures : test_support::PictureGame {
public:
    explicit ShopPictures(const test_support::PictureOptions& options) : PictureGame(options) {
        player->shown = std::make_shared<KestrowLib::NativeDialogs>();
    }

    int Run() {
        Start();
        if (!ComesToLobby()) return Fail("the lobby doesn't open");
        StartedGame::Run(2);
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
        return Finish();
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
        TapOnce("ButtonCreditStore");
        Keep("match_shop_credits", 2);
        Buy(nullptr);
        Answer(0);
        Keep("match_bought", 3);
        Read();
        Keep("match_arrived", 3);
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
            if (dialog->IsRunning() && dialog->Buttons.at(button)->Tap()) return;
        Fail("no dialog is on the screen");
    }
    void Read() {
        TapOnce("Confirm");
        StartedGame::Run(0.5);  // It closes.
    }
};

}  // namespace

/// shop_pictures DIR [WIDTHxHEIGHT [LOCALE]]
int main(int argc, char** argv) { return test_support::KeepPictures<ShopPictures>(argc, argv); }
