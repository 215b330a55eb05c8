/*
 * Plays through the friends screens of the game against a sandbox server, keeps a picture at each
 * station, and prints how long frames take with a very long list. Run fixes the order: it waits
 * for the lobby, opens the social tab, waits until the list is known, and then taps, measures and
 * opens cards and panels. After each action the game runs on for a while so that the screen has
 * settled before its picture is kept. The panels come last, because preparing them sends requests,
 * blocks a player and reports matches. `main` leaves the command line to the shared picture tool,
 * which is given this class.
 */
#include <cstdio>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/community/friends/daily_gifts.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/community/panel/match_list_element_widget.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/views/kit/scroll_view.h"
#include "sandbox/community/friends.h"
#include "tests/support/picture_game.h"

// Goes through what the player does with friends, and keeps a picture of each station:
//   friends_pictures <folder> [<width>x<height> [<locale>]]

using namespace TandrelRudivirod::Presentation;

namespace {

class FriendsStations : test_support::PictureGame {
public:
    explicit FriendsStations(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run() {
        // Set before the start, so the list is this long when the game first asks for it; both
        // measurements depend on that.
        server.Options().friendsOfAll = 10'000;
        Start();
        Until([this] { return IsIn("LobbyScene") && IsConnected(); }, 30);
        StartedGame::Run(1);
        OpenTabSignal signal;
        signal.TabType = LobbyTab::Social;
        Get<Kestrow::SDK::React::ISignalBus>().Publish(signal);
        // The next steps read the first friend by index, which needs a list that has arrived and
        // isn't empty.
        Until([] { return KestrowLib::FriendListManager::Get().IsListKnown(); }, 60);
        StartedGame::Run(2);
        KestrowLib::DailyGifts::Get().PostSendGift({KestrowLib::FriendListManager::Get().FriendList()[0].Id});
        StartedGame::Run(0.5);
        Keep("friends");
        Tap("More");
        StartedGame::Run(1);
        Keep("menu");
        Tap("Remove");
        StartedGame::Run(1);
        Keep("question");
        Tap("Dim");
        StartedGame::Run(1);
        MeasureArrival();
        // Leaves the list scrolled a long way down, which is what the picture "far" shows.
        Measure();
        Keep("far");
        const std::int64_t me = KestrowLib::IGameClient::Current().GetPlayerKestrowId();
        const std::int64_t ada = KestrowLib::FriendListManager::Get().FriendList()[0].Id;
        KeepCard(ada, "friend");
        KeepCard(backend.Players().Find("somebody else").account, "stranger");
        KeepCard(me, "own");
        KeepPanel(me);
        return Finish();
    }

private:
    void KeepPanel(std::int64_t me) {
        auto& friends = backend.Friends();
        for (const char* name : {"Carla", "Dario", "Elif"}) friends.LetAsk(backend.Players().Find(name).account, me);
        friends.Ties().Ask(me, backend.Players().Find("Farid").account, server.Options().UnixTime());
        KestrowLib::FriendListManager::Get().HandleBlockFriend(backend.Players().Find("Greta").account, true);
        Play();
        for (const char* door : {"requests", "matches"}) {
            KestrowLib::Doors::Current().Open(door);
            StartedGame::Run(2);
            Keep(door);
            // There may be no match row behind a door, and the search then gives null. The picture
            // of the details is kept only where a row was found.
            if (auto* const row = app->Scenes().FindFirst<KestrowLib::UI::Friends::MatchListElementWidget>()) {
                row->MoreButton().Get<Kestrow::SDK::UI::Button>()->Click();
                StartedGame::Run(1);
                Keep("details");
            }
            // Closed before the next door opens, so each picture starts from the same state.
            KestrowLib::IPopups::Current().Close("WidgetFriendList");
            StartedGame::Run(1);
        }
    }
    /// Some matches to remember.
    void Play() {
        // The nickname is read through the result of Find without a check, so each account used
        // below must be known to the server.
        const auto player = [this](std::int64_t account, std::int64_t won) {
            return sandbox::MatchReport::Player{account, server.People().Find(account)->nickname, won, true};
        };
        const std::int64_t me = KestrowLib::IGameClient::Current().GetPlayerKestrowId(), ada = 900'001;
        for (const bool isPair : {false, true, false}) {
            sandbox::MatchReport match{
                .id = 7, .table = {.seats = isPair ? 4 : 2, .pairs = isPair, .bet = 500}, .players = {}};
            match.players = {player(me, isPair ? 1'000 : 0), player(ada, isPair ? 0 : 1'000)};
            if (isPair) match.players.insert(match.players.end(), {player(ada + 1, 1'000), player(ada + 2, 0)});
            server.Options().matchReported(match);
            StartedGame::Run(0.1);
        }
    }
    void KeepCard(std::int64_t account, const std::string& station) {
        KestrowLib::IGameClient::Current().RequestUserProfile(account);
        StartedGame::Run(2);
        Keep(station);
        KestrowLib::IPopups::Current().Close("PopupUserProfile");
        StartedGame::Run(1);
    }
    /// The longest moment in which the game stands still while the list comes.
    void MeasureArrival() {
        // The listener is added before the list is requested, so that its arrival can't be missed.
        // The flag is never reset, so this measures once for each object.
        KestrowLib::FriendListManager::Get().OnFriendsChanged.AddListener({*this, [this] { hasArrived_ = true; }});
        KestrowLib::FriendListManager::Get().RequestFriendList();
        double longest = 0;
        while (!hasArrived_) {
            // The server's work is done outside the measured frame; only the game's own time
            // counts.
            ServeAll();
            longest = std::max(longest, SecondsOfAFrame());
        }
        std::printf("%.0f ms to take in the list\n", longest * 1'000);
    }
    // Advances the game by a fixed sixtieth of a second but measures real time, on a clock that
    // never jumps back.
    double SecondsOfAFrame() {
        const auto before = std::chrono::steady_clock::now();
        app.Step(1, 1 / 60.0);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - before).count();
    }
    /// A list of thousands moves like one of ten.
    void Measure() {
        auto& list = *app->Scenes().FindObject("Rows")->Get<Kestrow::SDK::UI::ScrollView>();
        double longest = 0, all = 0;
        for (int i = 0; i < 600; ++i) {
            // Set anew before each frame, so that the list doesn't slow down during the
            // measurement.
            list.SetLinearVelocity(9'000);
            const double seconds = SecondsOfAFrame();
            all += seconds;
            longest = std::max(longest, seconds);
        }
        // Dividing by 0.6 turns the seconds of 600 frames into milliseconds a frame: 1.2 seconds
        // in all make 2 ms.
        std::printf("%d lines, %zu rows, %.2f ms a frame, %.2f ms the longest\n", list.Count(),
                    list.VisibleViewItems().size(), all / 0.6, longest * 1'000);
        // Gives the list time to come to rest before the next picture.
        StartedGame::Run(5);
    }

    bool hasArrived_ = false;
};

}  // namespace

int main(int argc, char** argv) { return test_support::KeepPictures<FriendsStations>(argc, argv); }
