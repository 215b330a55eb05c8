#include "tests/lost_answers/game.h"

#include <algorithm>

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/features/game_client/game_client.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/requests/requests.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/button.h"
#include "engine/input/input.h"
#include "engine/ports/video_ads.h"
#include "engine/render/text_renderer.h"
#include "tests/support/possessions.h"

namespace lost_answers {

using KestrowLib::IGameClient;
using KestrowLib::Traveler;

namespace {

/// Every video is seen to its end.
struct WatchedVideos : engine::VideoAds {
    void Start(const std::string&, bool) override {}
    State StateOf(const std::string&) const override { return State::Ready; }
    void Show(const std::string&, engine::Delegate<void()> began, engine::Delegate<void(Result)> ended) override {
        began();
        ended(Result::Finished);
    }
    std::string Version() const override { return "test"; }
};

bool IsMeant(const engine::SceneObject& object, const std::string& name) {
    return object.IsActiveInHierarchy() && (object.Name() == name || object.Path().ends_with("/" + name));
}

}  // namespace

Game::Game(bool isKnownGuest) : StartedGame(isKnownGuest) {
    engine::VideoAds::SetCurrent(std::make_shared<WatchedVideos>());
}
Game::~Game() { engine::VideoAds::SetCurrent(nullptr); }

bool Game::Enters() {
    const auto isThere = [this] {
        return (IsIn("LobbyScene") || IsIn("OlderLobbyScene")) && IsConnected() && !Traveler::IsTraveling();
    };
    if (!Until(isThere, 30)) return false;
    me = IGameClient::Current().GetPlayerKestrowId();
    return me != 0;
}

void Game::LogOut() { KestrowLib::IConnectionStateService::Current().FullDisconnect(false); }

bool Game::LogsIn(const std::string& button) {
    if (!Watch(20, [this] { return IsIn("LoginScene"); })) return false;
    Watch(0.5);
    if (!Press(button, 10)) return false;
    const auto isBack = [this] { return !IsIn("LoginScene") && IsConnected() && !Traveler::IsTraveling(); };
    return Watch(30, isBack) && Leaves();
}

bool Game::Leaves() {
    if (IsIn("GameScene") || IsIn("OlderGameScene")) KestrowLib::GameRequests::RequestExitRoom(false);
    return Enters();
}

bool Game::Watch(double seconds, const std::function<bool()>& isOver) {
    constexpr double Glance = 0.1;
    const double end = app->Clock().PreciseTime() + seconds;
    while (!isOver()) {
        if (app->Clock().PreciseTime() >= end) return false;
        Run(Glance);
        messenger.Update();
        Count();
        Read();
        AnswerQuestions();
    }
    return true;
}

bool Game::Press(const std::string& button, double seconds) {
    return Watch(seconds, [&] { return TapSeen(button); });
}

bool Game::TapSeen(const std::string& name) {
    for (auto* const button : app->Scenes().FindAll<Kestrow::SDK::UI::Button>())
        if (IsMeant(button->Object(), name) && button->IsActiveAndInteractable()) return button->Click(), true;
    for (auto* const button : app->Scenes().FindAll<KestrowLib::Button>())
        if (IsMeant(button->Object(), name) && button->IsRunning() && !button->Disabled())
            return button->OnTouched(*button), true;
    for (auto* const button : app->Scenes().FindAll<engine::TapButton>())
        if (IsMeant(button->Object(), name) && button->Tap()) return true;
    return false;
}

void Game::TakeBackKey() { app->Get<engine::Input>().PressKey(engine::Key::Escape); }

std::vector<std::string> Game::TakeWords() {
    Read();
    read_.clear();
    return std::exchange(words_, {});
}

std::vector<Holdings> Game::TakeMoves() {
    Count();
    return std::exchange(moves_, {});
}

std::vector<std::string> Game::Disagreements(double patience) {
    test_support::Possessions possessions(*this);
    std::vector<std::string> found = possessions.FindDisagreements();
    for (double waited = 0; waited < patience && !found.empty(); waited += 2) {
        Watch(2);
        found = possessions.FindDisagreements();
    }
    return found;
}

/// Sentences: numbers and names on buttons come and go.
void Game::Read() {
    for (const auto* const label : app->Scenes().FindAll<engine::TextRenderer>()) {
        const std::string& text = label->Text();
        if (std::ranges::count(text, ' ') < 2 || !label->Object().IsActiveInHierarchy()) continue;
        if (read_.insert(text).second) words_.push_back(text);
    }
}

void Game::Count() {
    if (!me) return;
    const Holdings before = std::exchange(held_, Held());
    const Holdings change = Difference(before, held_);
    if (!change.empty()) moves_.push_back(change);
}

void Game::AnswerQuestions() {
    if (player->question.empty()) return;
    payments += player->question.find("Pay now") != std::string::npos;
    words_.push_back("[" + player->question + "]");
    player->Answer(0);
}

}  // namespace lost_answers
