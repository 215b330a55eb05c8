#include <cstdlib>

#include "client/base/core/neighbours/i_popups.h"
#include "client/features/lobby/doors.h"
#include "client/features/minigames/quiz/popup_quizz.h"
#include "client/servers/net/requests/i_room_requests.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/web_view.h"
#include "tests/support/picture_game.h"

// Plays every minigame by touch, and keeps a picture of each step.

namespace {

class MinigamePictures : test_support::PictureGame {
public:
    explicit MinigamePictures(const test_support::PictureOptions& options) : PictureGame(options) {}

    int Run() {
        Start();
        if (!ComesToLobby()) return Fail("the lobby doesn't open");
        StartedGame::Run(2);
        TrySamples();
        TakePresent();
        PlaySlots();
        ChooseMinigame();
        AnswerQuestions();
        TurnWheel();
        PlayInMatch();
        return Finish();
    }

private:
    void TrySamples() {
        KestrowLib::IPopups::Current().Open({.popup = "PopupMinigameSamples"});
        Keep("samples", 2);
        Touch("Tile.E");
        Keep("samples_turned", 9);
        Touch("ButtonRight");  // the next number
        Keep("samples_numbers", 9);
        Touch("ButtonClose");
        StartedGame::Run(1);
        KestrowLib::IPopups::Current().Open({.popup = "PopupSupplierSample"});
        Keep("supplier", 2);
        WaitForPages();
        Keep("supplier_ready", 1);
        Touch("ButtonReload");
        WaitForPages();
        Keep("supplier_reloaded", 1);
        Touch("ButtonClose");
        StartedGame::Run(1);
    }
    void TakePresent() {
        TapOnce("Shop");
        Keep("hourly", 2);
        TapOnce("HourlyCoins");
        Keep("hourly_taken", 3);
        TapOnce("Home");
        StartedGame::Run(1);
    }
    void PlaySlots() {
        Open("slots", "slots");
        Touch("ButtonHelp");
        Keep("slots_help", 1);
        Touch("ButtonHelp");
        Touch("ButtonSpinStop");
        Keep("slots_turning", 0.5);
        Keep("slots_shown", 3);
        Touch("ButtonClose");
        StartedGame::Run(1);
    }
    void AnswerQuestions() {
        Open("quiz", "quiz");
        Touch("Answer1");
        Keep("quiz_answered", 1);
        Touch("ButtonContinue");
        Keep("quiz_next", 16);
        Keep("quiz_time_over", 6);
        Touch("ButtonContinue");
        StartedGame::Run(1);
        Touch(RightAnswer());
        Keep("quiz_right", 1);
        Touch("ButtonClose");
        StartedGame::Run(1);
    }
    /// The server keeps the order in which it has given the answers: the first one of its data is right.
    std::string RightAnswer() {
        const auto* const guest =
            backend.Players().FindByAccount(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
        const engine::ValueList& order =
            *guest->more["quiz"].If<engine::Table>()->Find("order")->If<engine::ValueList>();
        for (const auto* const answer : app->Scenes().FindAll<KestrowLib::WidgetQuizzAnswer>())
            if (order.at(std::size_t(answer->Position())).ToInt64() == 0) return answer->Object().Name();
        return "";
    }
    void ChooseMinigame() {
        Open("games", "games");
        Touch("RightButton");
        Touch("RightButton");
        Keep("games_last", 1);
        Touch("MinigameButton");
        const float button = PlaceOfTheThrow();
        Keep("games_page");
        TouchAt({0.5f, button});
        PlaceOfTheThrow();
        Keep("games_thrown");
        RunInPages("document.querySelector('.close').click()");
        WaitForPages();
        if (!Until([this] { return !Find("PopupMiniGameWebview"); })) Fail("the page doesn't close");
        Touch("ButtonClose");
        StartedGame::Run(1);
    }
    void RunInPages(const std::string& script, engine::Delegate<void(bool, const std::string&)> done = {}) {
        for (engine::WebView* const page : app->Scenes().FindAll<engine::WebView>()) page->Run(script, done);
    }
    /// How high the button lies that throws the die, in parts of the screen, once it can be pressed. The page takes as
    /// long as it takes, whatever the game's time is.
    float PlaceOfTheThrow() {
        constexpr int MostTries = 30;
        constexpr char Place[] =
            "(b => b.disabled ? 0 : 1 - (b.getBoundingClientRect().top + b.offsetHeight / 2) / "
            "innerHeight)(document.querySelector('#throw'))";
        float place = 0;
        const engine::Tracked wait;
        for (int i = 0; i < MostTries && place <= 0; ++i) {
            if (!WaitForPages()) StartedGame::Run(0.2);  // it is still to open
            RunInPages(Place, {wait, [&](bool success, const std::string& json) {
                                   if (success) place = std::strtof(json.c_str(), nullptr);
                               }});
        }
        if (place <= 0) Fail("the die can't be thrown");
        return place;
    }
    void TurnWheel() {
        Open("rewards", "rewards");
        Touch("Wheel");
        Keep("wheel", 3);
        Touch("SpinButton");
        Keep("wheel_turning", 2.5);
        if (!Until([this] { return Find("ButtonCollect"); }, 30)) Fail("the wheel doesn't stop");
        Keep("wheel_prize", 1);
        Touch("ButtonCollect");
        Keep("wheel_collected", 4);
        Touch("Wheel");
        Keep("wheel_sold", 4);
        Touch("SpinButton");
        if (!Until([this] { return !player->question.empty(); })) Fail("the store doesn't ask");
        player->Answer(0);
        TapOnce("Confirm");
        Keep("wheel_paid", 3);
        if (!Until([this] { return Find("ButtonCollect"); }, 30)) Fail("the paid wheel doesn't stop");
        Keep("wheel_paid_prize", 1);
        Touch("ButtonCollect");
        Keep("wheel_paid_again", 3);
    }

    /// The match goes on below it.
    void PlayInMatch() {
        using namespace TandrelRudivirod::Domain;
        Get<Requests::IPlayGameRequest>().SendAsync({"FOUR", GameFramework::GameMode::Rudivirod});
        if (!Until([this] { return IsIn("GameScene"); }, 30)) Fail("there is no match");
        Keep("match", 5);
        Open("slots", "match_slots");
        Touch("Hint");  // what the match asks can be answered in front of the machine
        Keep("match_slots_rolled", 1);
        Touch("ButtonSpinStop");
        Keep("match_slots_shown", 20);
        Touch("ButtonClose");
        Keep("match_again", 2);
    }

    const engine::SceneObject* Find(const std::string& name) {
        const engine::SceneObject* const object = app->Scenes().FindObject(name);
        return object && object->IsActiveInHierarchy() ? object : nullptr;
    }
    void Open(const std::string& door, const std::string& picture) {
        if (!KestrowLib::Doors::Current().Open(door)) Fail("there is no door " + door);
        Keep(picture, 2);
    }
    /// Its middle, with a finger.
    void Touch(const std::string& name) {
        if (!Until([&] { return Find(name); })) return void(Fail("there is no " + name));
        Picture();  // older screens take touches once they are seen
        const engine::Transform& place = Find(name)->Transform();
        const auto* const rectangle = dynamic_cast<const engine::RectTransform*>(&place);
        const engine::Vec2 middle = rectangle ? rectangle->LocalRect().Center() : engine::Vec2();
        Press(engine::Camera::Main()->WorldToScreen(place.TransformPoint(middle)));
    }
    /// A place in a page of the web, in parts of the screen.
    void TouchAt(engine::Vec2 part) {
        const auto& screen = app->Get<engine::Screen>();
        Press({part.x * float(screen.Width()), part.y * float(screen.Height())});
    }
    void Press(engine::Vec2 point) {
        auto& input = app->Get<engine::Input>();
        input.Press(0, point);
        StartedGame::Run(0.1);
        input.Release(0, point);
        StartedGame::Run(0.2);
    }
};

}  // namespace

/// minigame_pictures DIR [WIDTHxHEIGHT [LOCALE]]
int main(int argc, char** argv) { return test_support::KeepPictures<MinigamePictures>(argc, argv); }
