#include <algorithm>

#include "client/features/game_client/game_client.h"
#include "client/shell/scenes/current_scene.h"
#include "client/shell/travel/traveler.h"
#include "tests/life_soak/life.h"
#include "tests/support/log_lines.h"
#include "tests/support/possessions.h"

namespace life_soak {
namespace {

std::vector<std::string> WaysOut(const std::string& to = "Lobby") {
    return {to,      "Close", "Back",    "ButtonHide", "Beside", "Accept",
            "Guest", "Skip",  "EndGame", "Exit",       "Leave",  "Menu/Open"};
}

/// It may be logged, and nothing is wrong: there is no such friend any more, the money has just been spent, the
/// player didn't want to log in, the keyboard comes when its field has gone, a screen closes before its answer
/// comes, a guest who gets an account plays on before its missions have come.
bool IsUsual(const std::string& error) {
    constexpr const char* Usual[] = {":HTTP: Error on",
                                     "status 402",
                                     "status 404",
                                     "status 409",
                                     "status 412",
                                     "Login Error",
                                     "Login probably cancelled",
                                     "LoginStatus.Error: Cancelled",
                                     "Error inviting friends",
                                     "No MobileInputReceiver",
                                     "The operation was canceled",
                                     "KeyNotFoundException in AddAtoms"};
    return std::ranges::any_of(Usual, [&](const char* text) { return error.find(text) != error.npos; });
}

}  // namespace

void Life::Check() {
    EndTrouble();
    if (!ReachesLobby()) return;
    for (const std::string tab : {"Shop", "Pets", "Inventory", "Social", "Home"})
        Reaches("the tab " + tab, 60, WaysOut("Footer/Main/" + tab),
                [&] { return hands_.Sees("Tabs/" + tab + "Screen"); });
    Run(5);
    // What has failed again and again in the trouble is tried again after two minutes.
    test_support::Possessions possessions(*this);
    for (const double end = Now() + 130; Now() < end && !possessions.FindDisagreements().empty();) Run(5);
    if (!ReachesLobby()) return;
    for (const std::string& disagreement : possessions.FindDisagreements()) Complain(disagreement);
}
bool Life::ReachesLobby() {
    return Reaches("the lobby", 300, WaysOut(), [this] { return IsAtHome() && hands_.Sees("Footer/Main"); });
}
/// At a table that everybody can pay. Nobody may come to one that the player has opened.
void Life::CheckMatch() {
    for (int i = 0; i < 3; ++i) {
        if (!ReachesLobby()) return;
        auto& coins = server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId())->coins;
        coins = std::max<std::int64_t>(coins, 1'000);
        if (!Reaches("a table", 300, {"Footer/Main/Home", "Modes/Scroll/Content/TWO", "Room 0/Play", "Confirm"},
                     [this] { return IsIn("GameScene"); }))
            return;
        for (const double end = Now() + 60; Now() < end && !IsInMatch();) Run(0.3);  // others take their seats
        const bool hasBegun = IsInMatch();
        if (!ReachesLobby() || hasBegun) return;
    }
    Complain("no match begins");
}
bool Life::Reaches(const std::string& what, double seconds, std::vector<std::string> words,
                   const std::function<bool()>& isThere) {
    hands_.SetWish({.name = what, .words = std::move(words), .goesBackOneIn = 4});
    const double end = Now() + seconds;
    isOnTheWay_ = true;
    while (Now() < end && !isThere()) Act(0.3);
    isOnTheWay_ = false;
    if (isThere()) return true;
    Note("can be tapped:" + hands_.Choice());
    Complain("no way to " + what + " from " + app->Scenes().Active().Name());
    return false;
}
/// What goes wrong in troubles may be logged, also when the answer comes later.
void Life::HearError(const std::string& error) {
    const std::string text(test_support::WithoutCalls(error));
    const bool isForgotten = text.find("A routine of") != text.npos ||
                             (text.find("nobody awaited") != text.npos && text.find("get ready") == text.npos);
    if (!isForgotten && (Now() < troubleEnds_ + TimeToRecover || IsUsual(text)))
        Note("expected error: " + text);
    else
        Complain("log: " + text);
}
void Life::Complain(const std::string& what) {
    if (problems_.empty()) before_ = {notes_.begin(), notes_.end()};
    Note("WRONG " + what);
    if (std::ranges::find(problems_, what) == problems_.end()) problems_.push_back(what);
}

}  // namespace life_soak
