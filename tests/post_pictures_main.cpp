#include <cstdio>

#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/servers/net/users/currency_type.h"
#include "engine/ui/scroll_area.h"
#include "tests/support/drawn_game.h"

// Goes through the post, the help desk and the cup, and keeps a picture of each station:
//   post_pictures <folder> [<width>x<height> [<locale>]]

namespace {

class PostStations {
public:
    PostStations(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run() {
        game_.server.Options().country = "es";
        game_.server.Options().friendsOfAll = 6;
        game_.Start();
        game_.Until([this] { return game_.IsIn("LobbyScene") && game_.IsConnected(); }, 30);
        game_.Run(1);
        Letters();
        Help();
        Cup();
        WebShop();
        Popups();
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
    void Letters() {
        Open("post", "no_letters");
        Back();
        Send({{"title", "A present for you!"}, {"body", "You won five matches this week."}, {"kwPromo", "week"}});
        Send({{"title", "The garden cup"},
              {"body",
               "It starts on Saturday at 18:00. Eight players, three rounds, and only one of them goes home with "
               "the golden cup and all of the coins."}});
        Send({{"title", "Spring"},
              {"body", "Flowers for your pawns."},
              {"kwPromo", "spring"},
              {"caption", "Pick them"}});
        Keep("lobby");
        Open("post", "letters");
        game_.Tap("Collect");
        game_.Run(1);
        Keep("letter_opened");
        Back();
    }
    void Help() {
        game_.Tap("Options");
        game_.Run(1);
        Keep("help_in_options");
        Back();
        Open("help", "help_topics");
        game_.Tap("HelpLine");
        game_.Run(1);
        game_.Tap("HelpLine");
        game_.Run(1);
        Keep("help_articles");
        game_.Tap("HelpLine");
        game_.Run(1);
        Keep("help_article");
        for (int i = 0; i < 4; ++i) Back();
        Open("support", "help_letter");
        game_.Tap("Send");
        game_.Run(0.5);
        Keep("help_letter_empty");
        Back();
        Keep("help_behind_letter");
        Back();
    }
    void Cup() {
        Open("cup", "cup_open");
        game_.Tap("Register");
        game_.Run(1);
        Keep("cup_joined");
        game_.Run(62);
        Keep("cup_round_1");
        game_.Tap("Winners");
        game_.Run(1.5);
        Keep("cup_matches");
        Back();
        game_.Run(8);
        Keep("cup_others_played");
        Back();
        for (const std::int32_t result : {0, 1, 2}) {
            KestrowLib::IPopups::Current().Open(
                {.popup = "PopupTournamentResult", .data = {{"result", result}, {"nextRound", std::int64_t(0)}}});
            game_.Run(1);
            Keep("cup_result");
            Back();
        }
    }
    void WebShop() {
        KestrowLib::IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Coins);
        game_.Run(3);
        for (auto* area : game_.app->Scenes().FindAll<engine::ScrollArea>())
            if (area->Object().FindDescendant("Extras")) area->SetNormalizedPosition({0, 0});
        game_.Run(1);
        Keep("shop_extras");
        game_.Tap("Buy");
        game_.Run(1);
        Keep("shop_choice");
        game_.Tap("Button2");
        game_.Run(4);
        Keep("shop_checkout");
        Back();
        Back();
        KestrowLib::IPopups::Current().Open({.popup = "PopupStoreWebview", .unique = true});
        game_.Run(4);
        Keep("shop_web");
        Back();
    }
    void Popups() {
        const auto table = [](const char* json) { return engine::ParseJsonTable(json).value(); };
        const std::pair<const char*, engine::Table> popups[] = {
            {"PopupInviteFriends", {}},
            {"PopupWelcome", {}},
            {"PopupPurchaseFeedback",
             table(R"({"pack": {"currencyType": 0, "be": [{"t": 2, "de": "lobby.coins", "int": 6000}]}})")},
            {"PopupNoAds", table(R"({"paymentUid": "rudivirod.coins.1", "paymentPlatform": "PLAYSTORE",
                                     "filterBenefits": [{"benefit": {"item": {"id": 1, "title": "No adverts"}}}]})")}};
        for (const auto& [popup, data] : popups) {
            KestrowLib::IPopups::Current().Open({.popup = popup, .data = data, .unique = true});
            game_.Run(1.5);
            if (!game_.player->question.empty()) game_.player->Answer(0);
            game_.Run(1);
            Keep("popup");
            if (game_.Tap("InviteChosen"))
                game_.Run(1), Keep("invited"), KestrowLib::Node::ClosePopup<KestrowLib::PopupError>();
            KestrowLib::IPopups::Current().Close(popup);
            game_.Run(1);
        }
    }
    void Send(engine::Table message) {
        const auto player = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        message.Set("idUser", std::to_string(player));
        message.Set("showOnOpen", "true");
        game_.server.Tell(
            *game_.server.People().Find(player), "sandbox.push",
            {{"id", "letter " + std::to_string(++letters_)}, {"data", *engine::WriteJson(message)}, {"opened", false}});
        game_.Run(0.5);
    }
    void Open(const char* door, const std::string& station) {
        KestrowLib::Doors::Current().Open(door);
        game_.Run(1.5);
        Keep(station);
    }
    void Back() {
        game_.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        game_.Run(1);
    }
    void Keep(const std::string& station) {
        const std::string number = std::to_string(++pictures_ + 100).substr(1);
        if (!game_.Picture().SavePng(folder_ + "/" + number + "_" + station + ".png"))
            std::printf("%s can't be kept\n", station.c_str());
    }

    test_support::DrawnGame game_;
    std::string folder_;
    int pictures_ = 0, letters_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::printf("post_pictures <folder> [<width>x<height> [<locale>]]\n");
        return 2;
    }
    return PostStations(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
