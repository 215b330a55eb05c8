#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_store.h"
#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/servers/net/users/currency_type.h"
#include "engine/culture/culture.h"
#include "engine/data/json.h"
#include "engine/ui/scroll_area.h"
#include "sandbox/backend/json_reading.h"
#include "tests/support/picture_game.h"

// Goes through the post, the help desk and the cup, and keeps a picture of each station:
//   post_pictures <folder> [<width>x<height> [<locale>]]

namespace {

class PostStations : test_support::PictureGame {
public:
    explicit PostStations(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run() {
        server.Options().country = "es";
        server.Options().friendsOfAll = 6;
        Start();
        Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
        StartedGame::Run(1);
        Letters();
        Help();
        Cup();
        WebShop();
        Popups();
        return Finish();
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
        Tap("Collect");
        StartedGame::Run(1);
        Keep("letter_opened");
        Back();
    }
    void Help() {
        Tap("Options");
        StartedGame::Run(1);
        Keep("help_in_options");
        Back();
        Open("help", "help_topics");
        Tap("HelpLine");
        StartedGame::Run(1);
        Tap("HelpLine");
        StartedGame::Run(1);
        Keep("help_articles");
        Tap("HelpLine");
        StartedGame::Run(1);
        Keep("help_article");
        for (int i = 0; i < 4; ++i) Back();
        Open("support", "help_letter");
        Tap("Send");
        StartedGame::Run(0.5);
        Keep("help_letter_empty");
        Back();
        Keep("help_behind_letter");
        Back();
    }
    void Cup() {
        Open("cup", "cup_open");
        Tap("Register");
        StartedGame::Run(1);
        Keep("cup_joined");
        StartedGame::Run(62);
        Keep("cup_round_1");
        Tap("Winners");
        StartedGame::Run(1.5);
        Keep("cup_matches");
        Back();
        StartedGame::Run(8);
        Keep("cup_others_played");
        Back();
        for (const std::int32_t result : {0, 1, 2}) {
            KestrowLib::IPopups::Current().Open(
                {.popup = "PopupTournamentResult", .data = {{"result", result}, {"nextRound", std::int64_t(0)}}});
            StartedGame::Run(1);
            Keep("cup_result");
            Back();
        }
    }
    void WebShop() {
        KestrowLib::IStore::Current().OpenWithCurrency(KestrowLib::CurrencyType::Coins);
        StartedGame::Run(3);
        for (auto* area : app->Scenes().FindAll<engine::ScrollArea>())
            if (area->Object().FindDescendant("Extras")) area->SetNormalizedPosition({0, 0});
        StartedGame::Run(1);
        Keep("shop_extras");
        Tap("Buy");
        StartedGame::Run(1);
        Keep("shop_choice");
        Tap("Button2");
        StartedGame::Run(4);
        Keep("shop_checkout");
        Back();
        Back();
        KestrowLib::IPopups::Current().Open({.popup = "PopupStoreWebview", .unique = true});
        StartedGame::Run(4);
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
            {"PopupNoAds", OfferWithoutAdverts()}};
        for (const auto& [popup, data] : popups) {
            KestrowLib::IPopups::Current().Open({.popup = popup, .data = data, .unique = true});
            StartedGame::Run(1.5);
            if (!player->question.empty()) player->Answer(0);
            StartedGame::Run(1);
            Keep("popup");
            if (Tap("InviteChosen"))
                StartedGame::Run(1), Keep("invited"), KestrowLib::Node::ClosePopup<KestrowLib::PopupError>();
            KestrowLib::IPopups::Current().Close(popup);
            StartedGame::Run(1);
        }
    }
    /// The backend words it in the player's language.
    engine::Table OfferWithoutAdverts() const {
        const engine::Table titles{{"en", "No adverts"},    {"es", "Sin anuncios"},     {"ar", "بدون إعلانات"},
                                   {"de", "Keine Werbung"}, {"fr", "Aucune publicité"}, {"nl", "Geen reclame"},
                                   {"pl", "Bez reklam"},    {"pt", "Sem anúncios"},     {"it", "Niente pubblicità"}};
        const std::string title = sandbox::InLanguage(titles, engine::Culture::Current().Name().substr(0, 2));
        const engine::Table item{{"id", 1}, {"title", title}};
        return {{"paymentUid", "rudivirod.coins.1"},
                {"paymentPlatform", "PLAYSTORE"},
                {"filterBenefits", engine::ValueList{engine::Table{{"benefit", engine::Table{{"item", item}}}}}}};
    }
    void Send(engine::Table message) {
        const auto player = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        message.Set("idUser", std::to_string(player));
        message.Set("showOnOpen", "true");
        server.Tell(
            *server.People().Find(player), "sandbox.push",
            {{"id", "letter " + std::to_string(++letters_)}, {"data", *engine::WriteJson(message)}, {"opened", false}});
        StartedGame::Run(0.5);
    }
    void Open(const char* door, const std::string& station) {
        KestrowLib::Doors::Current().Open(door);
        StartedGame::Run(1.5);
        Keep(station);
    }
    void Back() {
        app->Get<engine::Input>().PressKey(engine::Key::Escape);
        StartedGame::Run(1);
    }

    int letters_ = 0;
};

}  // namespace

int main(int argc, char** argv) { return test_support::KeepPictures<PostStations>(argc, argv); }
