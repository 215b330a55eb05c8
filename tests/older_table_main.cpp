#include <cstdio>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/older_table/manual_absent.h"
#include "client/features/older_table/popup_basic_end_game.h"
#include "client/features/older_table/popup_end_game.h"
#include "client/features/older_table/top_menus.h"
#include "client/screens/legacy_ui/node/node.h"
#include "client/screens/views/generic_popup.h"
#include "client/screens/views/legacy_popup_view.h"
#include "tests/support/drawn_game.h"
#include "tests/support/older_table.h"

// Goes through a match at an older table as a script of the game server tells it, and keeps a picture of each station.

using namespace KestrowLib;
using engine::GameServerArray;
using engine::GameServerObject;

namespace {

class TableStations {
public:
    TableStations(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run() {
        game_.server.Options().botPace = 1;
        if (!script_.SitDown("FOUR")) return Fail("the table doesn't open");
        script_.Run(1);
        Keep("introduction");
        script_.Run(4);
        Keep("table");
        Tap("ButtonMiniGameInfo");
        Tap("ButtonMiniGameRanking");
        Keep("panels");
        Tap("ButtonMiniGameInfo");
        Tap("ButtonMiniGameRanking");
        Tap("ButtonPhrases");
        Keep("phrases");
        Tap("Phrase");
        script_.Run(1);
        Keep("phrase_flies");
        Tap("ButtonRoll");
        Keep("chat");
        Back();
        Tap("ButtonChat");
        Keep("chat_of_the_room");
        Back();
        Tap("ButtonScreenshot");
        script_.Run(1.5);
        Keep("screenshot");
        Back();
        Tap("ButtonMenuMetro");
        Keep("menu");
        Tap("more_games");
        script_.Run(2);
        Keep("more_games");
        Back();
        Back();
        Tap("ButtonReady");  // the robot has taken over meanwhile
        script_.SetRoom({{"increaseBet", Proposal(true)}});
        Keep("raise");
        script_.SetRoom({{"increaseBet", Proposal(false)}});
        Keep("raise_refused");
        script_.Run(4);
        script_.ChangeGame({{"ro", 3}});
        Tap("ButtonInfo");
        Keep("info");
        Tap("ButtonRanking");
        Keep("ranking");
        Back();
        Back();
        Back();
        Keep("exit");
        Back();
        Tap("ButtonAway");
        const std::int64_t player = IGameClient::Current().GetPlayerKestrowId();
        script_.Tell("game.manualAbsent", {{"kwId", player}, {"manualAbsent", true}});
        Keep("away");
        Tap("ButtonReady");
        Tap("CornerMenu");
        Keep("corner_menu");
        Tap("ButtonFriends");
        Keep("friends");
        IPopups::Current().Close("WidgetFriendList");
        script_.Run(1);
        Tap("CornerMenu");
        Tap("ButtonInviteFriends");
        Keep("invite");
        Back();
        StackPopupsOverAView();
        script_.SetRoom({{"roundResults", Rounds({{120, 80, 45, 200}})}});
        Keep("round");
        script_.Run(10);
        script_.SetRoom({{"roundResults", Rounds({{120, 80, 45, 200}, {40, 10, 95, 60}, {30, 130, 0, 70}})}});
        Results();
        for (const std::string& error : game_.app.errors) Fail(error);
        return problems_ ? 1 : 0;
    }

private:
    /// The end of the match in its three forms, and that of pairs.
    void Results() {
        const auto seats = [] {
            PlayerBoxList boxes;
            for (int i = 0; i < 4; ++i)
                boxes.emplace_back(Node::GetWidget<WidgetPlayerBox>("PlayerBox" + std::to_string(i)));
            return boxes;
        };
        const EndOfTable won{.imWinner = true,
                             .points = 250,
                             .playerBoxes = seats(),
                             .finalPoints = {190, 220, 140, 330},
                             .bet = 5000,
                             .bag = 20000,
                             .inverseSort = true,
                             .hasPoints = true};
        EndOfTable pairs = won;
        pairs.imWinner = false;
        pairs.pairs = true;
        const PopupEndRound::Rounds rounds{{120, 80, 45, 200}, {40, 10, 95, 60}, {30, 130, 0, 70}};
        Show<PopupEndRound>(
            "end_rounds", [&](auto& popup) { popup.InitEndGame(won, rounds); }, "PopupEndOfRounds");
        Show<PopupEndRound>(
            "end_rounds_pairs", [&](auto& popup) { popup.InitEndGame(pairs, rounds); }, "PopupEndOfRounds");
        script_.ChangeGame({{"ro", 0}});
        Show<PopupEndGame>("end_points", [&](auto& popup) { popup.Init(won); });
        script_.Tell("winners", {{"matchResult", GameServerArray::Of(Result(true))}});
        script_.Run(1);
        std::vector<MatchResult> results(2);
        results[0].IdUser = IGameClient::Current().GetPlayerKestrowId();
        results[1].IdUser = 2;
        results[0].Coins = results[1].Coins = 20000;
        results[0].Points = 30;
        results[0].IsWinner = results[1].IsWinner = true;
        Show<PopupBasicEndGame>("end_won", [&](auto& popup) { popup.Init(results); });
        results[0].IsWinner = results[1].IsWinner = false;
        results[0].Coins = 0;
        script_.ChangeGame({{"pairs", true}});
        Show<PopupBasicEndGame>("end_lost_pairs", [&](auto& popup) { popup.Init(results); });
    }
    void StackPopupsOverAView() {
        using namespace Kestrow::SDK::Views;
        auto& views = game_.Get<IUIViewService>();
        GenericPopup::GenericPopupParams question;
        question.Title = "A newer view";
        question.Message = "Two older popups come over it.";
        views.CreateViewRequest<GenericPopup>()->AddViewParameter(GenericPopup::PARAMS_KEY, question).Execute(views);
        Keep("view");
        const auto info = [](Popup& popup) { dynamic_cast<PopupGameInfo&>(popup).Init(RoomInfo::Current()); };
        const auto exit = [](Popup& popup) { dynamic_cast<PopupExitGame&>(popup).Init(false); };
        views.CreateViewRequest<LegacySpritePopupView, PopupGameInfo>()
            ->AddViewParameter("InitAction", LegacyPopupAction::Free(info))
            .Execute(views);
        Keep("view_popup");
        views.CreateViewRequest<LegacySpritePopupView, PopupExitGame>()
            ->AddViewParameter("InitAction", LegacyPopupAction::Free(exit))
            .Execute(views);
        Keep("view_popups");
        for (int i = 0; i < 3; ++i) Back();
        Keep("view_closed");
        views.CloseView<GenericPopup>();
        script_.Run(1);
    }
    static GameServerObject Result(bool isWinner) {
        return {{"idUser", IGameClient::Current().GetPlayerKestrowId()}, {"isWinner", isWinner}};
    }
    template <class T>
    void Show(const char* name, const std::function<void(T&)>& init, const char* prefab = "") {
        Node::OpenPopup<T>(engine::Delegate<void(T&)>::Free(init), {}, {}, prefab);
        Keep(name);
        Node::ClosePopup<T>();
        script_.Run(1);
    }

    static GameServerObject Proposal(bool isOpen) {
        GameServerArray responses;
        responses.Add(GameServerObject{{"nickname", "Nerea"}, {"accepted", false}});
        return {{"creator", Node::GetWidget<WidgetPlayerBox>("PlayerBox1")->UserVars().KestrowId()},
                {"allowed", isOpen},
                {"waiting", isOpen},
                {"responses", responses}};
    }
    static GameServerArray Rounds(const std::vector<std::vector<std::int32_t>>& rounds) {
        GameServerArray made;
        for (const auto& round : rounds) made.Add(round);
        return made;
    }

    void Tap(const char* name) {
        Button* const button = Node::GetWidget<Button>(name);
        if (!button) return static_cast<void>(Fail(std::string("there is no ") + name));
        button->OnTouched(*button);
        script_.Run(1);
    }
    void Back() {
        WidgetContainer::OfferBackButton();
        script_.Run(1);
    }
    void Keep(const std::string& name) {
        script_.Run(1);
        if (!game_.Picture().SavePng(folder_ + "/" + name + ".png")) Fail("the picture can't be written: " + name);
    }
    int Fail(const std::string& problem) {
        std::fprintf(stderr, "%s\n", problem.c_str());
        return ++problems_;
    }

    test_support::DrawnGame game_;
    test_support::OlderTableScript script_{game_};
    std::string folder_;
    int problems_ = 0;
};

}  // namespace

/// older_table DIR [WIDTHxHEIGHT [LOCALE]]
int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::fprintf(stderr, "older_table DIR [WIDTHxHEIGHT [LOCALE]]\n");
        return 2;
    }
    return TableStations(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
