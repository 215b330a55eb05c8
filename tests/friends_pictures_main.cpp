#include <cstdio>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/views/kit/scroll_view.h"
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
        for (const std::string& error : game_.app.errors) std::printf("%s\n", error.c_str());
        return game_.app.errors.empty() ? 0 : 1;
    }

private:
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
