#include <cstdio>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/panel/match_list_element_widget.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/views/kit/scroll_view.h"
#include "sandbox/lobby/friends.h"
#include "tests/support/drawn_game.h"

// Goes through what the player does with friends, and keeps a picture of each station:
//   friends_pictures <folder> [<width>x<height> [<locale>]]

using namespace TandrelRudivirod::Presentation;

namespace {

class FriendsStations {
public:
    FriendsStations(std::string folder, int width, int height, const std::string& locale)
        : game_(width, height, locale), folder_(std::move(folder)) {}

    int Run() {
        game_.server.Options().friendsOfAll = 10'000;
        game_.Start();
        game_.Until([this] { return game_.IsIn("LobbyScene") && game_.IsConnected(); }, 30);
        game_.Run(1);
        OpenTabSignal signal;
        signal.TabType = LobbyTab::Social;
        game_.Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
        game_.Until([] { return KestrowLib::FriendListManager::Get().IsListKnown(); }, 60);
        game_.Run(2);
        Keep("friends");
        game_.Tap("More");
        game_.Run(1);
        Keep("menu");
        game_.Tap("Remove");
        game_.Run(1);
        Keep("question");
        game_.Tap("Dim");
        game_.Run(1);
        MeasureArrival();
        Measure();
        Keep("far");
        const std::int64_t me = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        const std::int64_t ada = KestrowLib::FriendListManager::Get().FriendList()[0].Id;
        KeepCard(ada, "friend");
        KeepCard(game_.backend.Players().Find("somebody else").account, "stranger");
        KeepCard(me, "own");
        KeepPanel(me);
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
    void KeepPanel(std::int64_t me) {
        auto& friends = game_.backend.Friends();
        for (const char* name : {"Carla", "Dario", "Elif"})
            friends.LetAsk(game_.backend.Players().Find(name).account, me);
        friends.Ties().Ask(me, game_.backend.Players().Find("Farid").account, game_.server.Options().UnixTime());
        KestrowLib::FriendListManager::Get().HandleBlockFriend(game_.backend.Players().Find("Greta").account, true);
        Play();
        for (const char* door : {"requests", "matches"}) {
            KestrowLib::Doors::Current().Open(door);
            game_.Run(2);
            Keep(door);
            if (auto* const row = game_.app->Scenes().FindFirst<KestrowLib::UI::Friends::MatchListElementWidget>()) {
                row->MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
                game_.Run(1);
                Keep("details");
            }
            KestrowLib::IPopups::Current().Close("WidgetFriendList");
            game_.Run(1);
        }
    }
    /// Some matches to remember.
    void Play() {
        const auto player = [this](std::int64_t account, std::int64_t won) {
            return sandbox::MatchReport::Player{account, game_.server.People().Find(account)->nickname, won, true};
        };
        const std::int64_t me = KestrowLib::IGameClient::Current().GetPlayerKestrowId(), ada = 900'001;
        for (const bool isPair : {false, true, false}) {
            sandbox::MatchReport match{
                .id = 7, .table = {.seats = isPair ? 4 : 2, .pairs = isPair, .bet = 500}, .players = {}};
            match.players = {player(me, isPair ? 1'000 : 0), player(ada, isPair ? 0 : 1'000)};
            if (isPair) match.players.insert(match.players.end(), {player(ada + 1, 1'000), player(ada + 2, 0)});
            game_.server.Options().matchReported(match);
            game_.Run(0.1);
        }
    }
    void KeepCard(std::int64_t account, const std::string& station) {
        KestrowLib::IGameClient::Current().RequestUserProfile(account);
        game_.Run(2);
        Keep(station);
        KestrowLib::IPopups::Current().Close("PopupUserProfile");
        game_.Run(1);
    }
    /// The longest moment in which the game stands still while the list comes.
    void MeasureArrival() {
        KestrowLib::FriendListManager::Get().OnFriendsChanged.AddListener({game_, [this] { hasArrived_ = true; }});
        KestrowLib::FriendListManager::Get().RequestFriendList();
        double longest = 0;
        while (!hasArrived_) {
            game_.ServeAll();
            longest = std::max(longest, SecondsOfAFrame());
        }
        std::printf("%.0f ms to take in the list\n", longest * 1'000);
    }
    double SecondsOfAFrame() {
        const auto before = std::chrono::steady_clock::now();
        game_.app.Step(1, 1 / 60.0);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - before).count();
    }
    /// A list of thousands moves like one of ten.
    void Measure() {
        auto& list = *game_.app->Scenes().FindObject("Rows")->Get<Kestrow::SDK::UI::ScrollView>();
        double longest = 0, all = 0;
        for (int i = 0; i < 600; ++i) {
            list.SetLinearVelocity(9'000);
            const double seconds = SecondsOfAFrame();
            all += seconds;
            longest = std::max(longest, seconds);
        }
        std::printf("%d lines, %zu rows, %.2f ms a frame, %.2f ms the longest\n", list.Count(),
                    list.VisibleViewItems().size(), all / 0.6, longest * 1'000);
        game_.Run(5);
    }
    void Keep(const std::string& station) {
        if (!game_.Picture().SavePng(folder_ + "/" + std::to_string(++pictures_ + 100).substr(1) + "_" + station +
                                     ".png"))
            std::printf("%s can't be kept\n", station.c_str());
    }

    test_support::DrawnGame game_;
    std::string folder_;
    int pictures_ = 0;
    bool hasArrived_ = false;
};

}  // namespace

int main(int argc, char** argv) {
    int width = 720, height = 1280;
    if (argc < 2 || (argc > 2 && std::sscanf(argv[2], "%dx%d", &width, &height) != 2)) {
        std::printf("friends_pictures <folder> [<width>x<height> [<locale>]]\n");
        return 2;
    }
    return FriendsStations(argv[1], width, height, argc > 3 ? argv[3] : "en-GB").Run();
}
