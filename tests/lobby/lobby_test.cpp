#include <gmock/gmock.h>

#include "client/features/game_client/game_client.h"
#include "client/features/lobby/balances.h"
#include "client/features/lobby/footer.h"
#include "client/features/lobby/info_popup.h"
#include "client/features/lobby/mode_selection.h"
#include "client/features/lobby/room_selection.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/screens/legacy_ui/popups/popup_services.h"
#include "client/screens/views/generic_popup.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_settings.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/scene_reader.h"
#include "tests/support/allocations.h"
#include "tests/support/started_game.h"

namespace TandrelRudivirod::Presentation {
namespace {

using sandbox::CallMishap;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* ModesCall = "*/game/modes";
constexpr const char* RoomsCall = "*/rooms/validate-user-access";

/// The whole game, from its start to its lobby.
class LobbyTest : public testing::Test {
protected:
    void Enter() {
        game.Start();
        ASSERT_TRUE(Returns());
    }
    /// To a lobby in which everything has settled.
    bool Returns() {
        return game.Until(
            [this] { return game.IsIn("LobbyScene") && game.IsConnected() && !KestrowLib::Traveler::IsTraveling(); },
            30);
    }
    bool ComesToTheTable() {
        return game.Until([this] { return game.IsIn("GameScene") && !KestrowLib::Traveler::IsTraveling(); }, 30);
    }
    void Wait(double seconds) { game.Run(seconds); }

    template <class T>
    T* Find() {
        return game.app->Scenes().FindFirst<T>(true);
    }
    std::size_t CountModes() {
        const auto* modes = Find<GameModeSelectionScroll>();
        return modes ? modes->Data().size() : 0;
    }
    std::vector<std::string> Rooms() {
        std::vector<std::string> tokens;
        if (const auto* rooms = Find<RoomSelectionScroll>())
            for (const auto& room : rooms->Data()) tokens.push_back(room.Token);
        return tokens;
    }
    /// By the button of its panel, once that is in the middle.
    bool Choose(const std::string& mode) {
        const auto bring = [&] {
            auto& modes = *Find<GameModeSelectionScroll>();
            for (int i = 0; modes.CurrentMode() != mode && i < int(CountModes()); ++i)
                if (modes.Data()[std::size_t(i)].ModeName == mode) modes.GoTo(i);
            return game.Tap(mode);
        };
        return game.Until([this] { return CountModes() == 3; }) && game.Until(bring) &&
               game.Until([this] { return !Rooms().empty(); });
    }
    bool IsShown(const char* name) {
        const SceneObject* object = game.app->Scenes().FindObject(name, true);
        return object && object->IsActiveInHierarchy();
    }
    template <class Signal>
    void Publish(const Signal& signal) {
        game.Get<ISignalBus>().Publish(signal);
    }
    /// From the middle of the screen to the left.
    void Swipe() {
        constexpr float Way = 300;
        const auto& screen = game.app->Get<engine::Screen>();
        const engine::Vec2 start{float(screen.Width()) / 2, float(screen.Height()) / 2};
        auto& input = game.app->Get<engine::Input>();
        input.Press(0, start);
        for (int i = 0; i <= 5; ++i) {
            Wait(0.02);
            input.Move(0, start - engine::Vec2{Way * float(i) / 5, 0});
        }
        input.Release(0, start - engine::Vec2{Way, 0});
        Wait(1);
    }
    int CountPlays() const { return plays_; }
    /// All requests of a table from now on.
    void AnswerPlays(sandbox::Mishap mishap) {
        game.server.Options().mishap = [this, mishap](const std::string& command) {
            if (command != "room.play") return sandbox::Mishap::None;
            ++plays_;
            return mishap;
        };
    }

    test_support::StartedGame game;

private:
    int plays_ = 0;
};

/// On tablets below each other, on phones that lie side by side: then each can be chosen at once.
TEST_F(LobbyTest, ShowsAllModesWhereThereIsRoom) {
    Enter();
    ASSERT_TRUE(game.Until([this] { return CountModes() == 3; }));
    const auto areaOf = [this](const char* name) {
        const auto& place = static_cast<engine::RectTransform&>(game.app->Scenes().FindObject(name)->Transform());
        return engine::Rect::FromCenter(place.TransformPoint(place.LocalRect().Center()).Xy(),
                                        place.Size() * place.WorldScale().x);
    };
    constexpr std::pair<int, int> Screens[] = {{1536, 2048}, {2340, 1080}, {1600, 720}};
    for (const auto& [width, height] : Screens) {
        SCOPED_TRACE(width);
        game.app->Get<engine::Screen>().Set(width, height, 0);
        Wait(0.3);
        const engine::Rect view = engine::Camera::Main()->WorldView();
        const char* const parts[] = {"TWO", "FOUR", "PAIRS", "Profile", "OpenGames", "NewGame", "Rules", "Coins"};
        for (const char* part : parts) {
            const engine::Rect area = areaOf(part);
            EXPECT_TRUE(area.x >= view.x && area.Max().x <= view.Max().x) << part;
            EXPECT_TRUE(area.y >= view.y && area.Max().y <= view.Max().y) << part;
            for (const char* other : parts)
                EXPECT_TRUE(part == other || !area.Overlaps(areaOf(other))) << part << " and " << other;
        }
        EXPECT_TRUE(areaOf("Selected").Overlaps(areaOf("Home"))) << "the highlight follows its tab";
        const float place = areaOf("FOUR").x;
        Swipe();
        EXPECT_NEAR(areaOf("FOUR").x, place, 1) << "there is nowhere to go";
        EXPECT_TRUE(game.Tap("PAIRS")) << "not only the first one";
        ASSERT_TRUE(game.Until([this] { return !Rooms().empty(); }));
        Wait(1);
        for (std::size_t i = 1; i < Rooms().size(); ++i) Swipe();
        for (std::size_t i = 0; IsShown("Profile") && i < Rooms().size(); ++i)
            EXPECT_FALSE(areaOf(("Room " + std::to_string(i)).c_str()).Overlaps(areaOf("Profile"))) << i;
        Publish(BackToModesSignal());
        Wait(1);
    }
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(LobbyTest, ShowsTheTabThatWasChosenLastHoweverFastTheyChange) {
    Enter();
    const auto shown = [this] {
        std::vector<std::string> tabs;
        for (const char* tab : {"ShopTab", "PetsTab", "HomeTab", "InventoryTab", "SocialTab"})
            if (IsShown(tab)) tabs.push_back(tab);
        return tabs;
    };
    Wait(0.5);
    EXPECT_THAT(shown(), ElementsAre("HomeTab"));
    for (const char* tab : {"Shop", "Social", "Shop", "Inventory", "Shop"}) {
        EXPECT_TRUE(game.Tap(tab));
        Wait(0.05);
    }
    Wait(0.5);
    EXPECT_THAT(shown(), ElementsAre("ShopTab"));
    using SceneTypes = Domain::ILobbyMode::SceneTypes;
    EXPECT_EQ(Domain::ILobbyMode::Current().CurrentSceneType, SceneTypes::Shop);
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    Wait(0.5);
    EXPECT_THAT(shown(), ElementsAre("HomeTab"));
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(LobbyTest, GivesTheBackKeyToWhatLiesOnTop) {
    Enter();
    ASSERT_TRUE(game.Tap("Shop"));
    auto& views = game.Get<Kestrow::SDK::Views::IUIViewService>();
    const auto openPopup = [](const char* popup) {
        return [popup] { KestrowLib::IPopups::Current().Open({.popup = popup, .unique = true}); };
    };
    const auto openDialog = [&views](bool hasClose) {
        return [&views, hasClose] {
            Kestrow::SDK::Views::GenericPopup::GenericPopupParams dialog;
            dialog.HasClose = hasClose;
            const auto request = views.CreateViewRequest<Kestrow::SDK::Views::GenericPopup>();
            request->AddViewParameter(Kestrow::SDK::Views::GenericPopup::PARAMS_KEY, dialog).Execute(views);
        };
    };
    const struct {
        const char* name;
        std::function<void()> open;
    } windows[] = {
        {"PopupMatchListing", openPopup("PopupMatchListing")},
        {"PopupCreateGame", openPopup("PopupCreateGame")},
        {"InfoPopup", [&] { views.CreateViewRequest<InfoPopup>()->Execute(views); }},
        {"GenericPopup", openDialog(true)},
        {"GenericPopup", openDialog(false)},
        {"options", [&] { game.Tap("Options"); }},
    };
    const auto isOpen = [this](const char* name) { return game.app->Scenes().Find(name) || IsShown(name); };
    for (const auto& [name, open] : windows) {
        open();
        ASSERT_TRUE(game.Until([&] { return isOpen(name); })) << name;
        Wait(1);
        game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
        EXPECT_TRUE(game.Until([&] { return !isOpen(name); }, 3)) << name;
        EXPECT_TRUE(IsShown("ShopTab")) << "behind " << name;
    }
    KestrowLib::NativeDialogs().Ask("Pay now?", "", {"Yes", "No"}, engine::Delegate<void(int)>::Free([](int) {}));
    Wait(0.5);
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    Wait(0.5);
    EXPECT_TRUE(KestrowLib::NativeDialog::IsShowing()) << "the player has to answer";
    EXPECT_TRUE(IsShown("ShopTab"));
}

TEST_F(LobbyTest, LeadsFromTheModesToTheRoomsOfOneAndBack) {
    Enter();
    ASSERT_TRUE(Choose("PAIRS"));
    EXPECT_THAT(Rooms(), ElementsAre("PAIRS", "PAIRS_HARBOUR", "PAIRS_PALACE"));
    // Twice is as good as once.
    SelectModeSignal selected;
    selected.GameMode = "PAIRS";
    Publish(selected);
    Wait(1);
    EXPECT_TRUE(IsShown("Back"));
    EXPECT_FALSE(IsShown("Main"));
    EXPECT_FALSE(IsShown("Modes"));
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    Wait(1);
    Publish(BackToModesSignal());
    Wait(1);
    EXPECT_TRUE(IsShown("Main"));
    EXPECT_FALSE(IsShown("Back"));
    EXPECT_FALSE(IsShown("Rooms"));
    EXPECT_TRUE(IsShown("Modes"));
    // The same rooms are there still; others are asked for.
    game.backend.Faults().ForgetRequests();
    ASSERT_TRUE(Choose("PAIRS"));
    Wait(0.5);
    EXPECT_EQ(game.backend.Faults().Requests(RoomsCall), 0);
    Publish(BackToModesSignal());
    ASSERT_TRUE(Choose("FOUR"));
    EXPECT_TRUE(game.Until([this] { return Rooms().front() == "FOUR"; }));
    selected.GameMode = "TWO";
    Publish(selected);  // somebody else has chosen
    Wait(0.1);
    EXPECT_EQ(Find<GameModeSelectionScroll>()->CurrentMode(), "TWO");
}

TEST_F(LobbyTest, ArrangesItselfAnewWhenThePhoneIsTurned) {
    Enter();
    ASSERT_TRUE(game.Until([this] { return CountModes() == 3; }));
    struct Part {
        std::string name;
        engine::Vec3 low, high;  ///< in the world
    };
    const auto turn = [this](int width, int height) {
        game.app->Get<engine::Screen>().Set(width, height, 0);
        Wait(0.5);
        std::vector<Part> parts;
        for (const char* name : {"Profile", "Rules", "OpenGames", "NewGame", "TWO", "Main"}) {
            const auto& place = game.app->Scenes().FindObject(name, true)->Transform();
            const auto rectangle = dynamic_cast<const engine::RectTransform&>(place).LocalRect();
            const engine::Vec2 corner = rectangle.Center() + rectangle.Size() / 2;
            parts.push_back(
                {name, place.TransformPoint(rectangle.Center() * 2 - corner), place.TransformPoint(corner)});
        }
        return parts;
    };
    const auto before = turn(720, 1280);
    for (const auto& parts : {turn(1280, 720), turn(2048, 1536), turn(720, 1280)})
        for (const Part& one : parts)
            for (const Part& other : parts)
                EXPECT_TRUE(&one == &other || one.high.x <= other.low.x || other.high.x <= one.low.x ||
                            one.high.y <= other.low.y || other.high.y <= one.low.y)
                    << one.name << " covers " << other.name;
    const auto after = turn(720, 1280);
    for (std::size_t i = 0; i < before.size(); ++i) {
        EXPECT_NEAR(after[i].low.x, before[i].low.x, 0.1) << after[i].name;
        EXPECT_NEAR(after[i].high.y, before[i].high.y, 0.1) << after[i].name;
    }
}

TEST_F(LobbyTest, OffersToAskAgainWhenTheModesDontCome) {
    game.backend.Faults().Set(ModesCall, {.kind = CallMishap::Kind::Refused, .status = 503}, 1);
    Enter();
    ASSERT_TRUE(game.Until([this] { return IsShown("Problem"); }));
    game.backend.Faults().Set(ModesCall, {.delay = std::chrono::seconds(40)}, 1);
    EXPECT_TRUE(game.Tap("Retry"));
    EXPECT_FALSE(IsShown("Problem"));
    ASSERT_TRUE(game.Until([this] { return IsShown("Problem"); }, 15)) << "nobody waits for a silent backend";
    EXPECT_TRUE(game.Tap("Retry"));
    EXPECT_TRUE(game.Until([this] { return CountModes() == 3; }));
    EXPECT_FALSE(IsShown("Problem"));
}

TEST_F(LobbyTest, GoesBackToTheModesWhenTheRoomsDontCome) {
    Enter();
    ASSERT_TRUE(game.Until([this] { return CountModes() == 3; }));
    game.backend.Faults().Set(RoomsCall, {.kind = CallMishap::Kind::Refused, .status = 503}, 1);
    SelectModeSignal two;
    two.GameMode = "TWO";
    Publish(two);
    EXPECT_TRUE(game.Until([this] { return IsShown("Main") && IsShown("Modes") && !IsShown("Rooms"); }));
    Publish(two);
    EXPECT_TRUE(game.Until([this] { return !Rooms().empty(); })) << "the next choice asks again";
}

/// The answer to an earlier choice comes after that to the later one.
TEST_F(LobbyTest, ShowsTheRoomsOfTheLastChoiceWhateverComesLate) {
    Enter();
    ASSERT_TRUE(game.Until([this] { return CountModes() == 3; }));
    game.backend.Faults().Set(RoomsCall, {.delay = std::chrono::seconds(2)}, 1);
    SelectModeSignal selected;
    selected.GameMode = "TWO";
    Publish(selected);
    Wait(0.3);
    Publish(BackToModesSignal());
    selected.GameMode = "FOUR";
    Publish(selected);
    ASSERT_TRUE(game.Until([this] { return !Rooms().empty(); }));
    EXPECT_EQ(Rooms().front(), "FOUR");
    Wait(3);
    EXPECT_EQ(Rooms().size(), 4u);
    EXPECT_EQ(Rooms().front(), "FOUR");
}

/// A room opens with what the player owns, and never for one for whom it is locked.
TEST_F(LobbyTest, OpensRoomsToThoseWhoCanPay) {
    Enter();
    ASSERT_TRUE(Choose("TWO"));
    const auto canPlay = [this](int room) {
        Find<RoomSelectionScroll>()->GoTo(room);
        Wait(1);
        const SceneObject* panel = game.app->Scenes().FindObject("Room " + std::to_string(room));
        return panel->FindChild("Play")->Get<Kestrow::SDK::UI::Button>()->IsInteractable();
    };
    auto& player = *KestrowLib::IGameClient::Current().PlayerVariables();
    const auto look = [this](int room) {
        const SceneObject* panel = game.app->Scenes().FindObject("Room " + std::to_string(room));
        return panel->FindChild("Play")->Get<engine::SpriteRenderer>()->Sprite();
    };
    EXPECT_TRUE(canPlay(0));
    EXPECT_EQ(look(1), look(0)) << "it is only further away";
    EXPECT_NE(look(2), look(0));
    EXPECT_FALSE(canPlay(2)) << "locked";
    EXPECT_FALSE(canPlay(3)) << "50,000 coins";
    player.IncrementCurrency(KestrowLib::CurrencyType::Coins, 50'000);
    EXPECT_TRUE(canPlay(3));
    EXPECT_FALSE(canPlay(2));
    player.IncrementCurrency(KestrowLib::CurrencyType::Coins, -59'950);
    EXPECT_FALSE(canPlay(0)) << "50 coins";
    const SceneObject* room = game.app->Scenes().FindObject("Room 0");
    EXPECT_EQ(room->FindChild("Prize/Amount")->Get<engine::TextRenderer>()->Text(), "200");
    EXPECT_EQ(game.app->Scenes().FindObject("Coins")->FindChild("Amount")->Get<engine::TextRenderer>()->Text(), "50");
}

/// Its button looks as if it could be pressed: whoever does so sees the room first.
TEST_F(LobbyTest, BringsTheNeighbourWhosePlayButtonIsTouched) {
    Enter();
    ASSERT_TRUE(Choose("TWO"));
    Wait(1);
    AnswerPlays(sandbox::Mishap::Refused);
    const auto& button = static_cast<engine::RectTransform&>(game.app->Scenes().FindObject("Room 1/Play")->Transform());
    const engine::Vec2 corner{button.LocalRect().x + 5, 0};
    const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(button.TransformPoint(corner));
    ASSERT_LT(place.x, float(game.app->Get<engine::Screen>().Width()));
    auto& input = game.app->Get<engine::Input>();
    input.Press(0, place);
    Wait(0.1);
    input.Release(0, place);
    Wait(1);
    EXPECT_EQ(CountPlays(), 0);
    EXPECT_EQ(Find<RoomSelectionScroll>()->Panel(), 1);
}

TEST_F(LobbyTest, TellsWhatLevelOpensATable) {
    Enter();
    game.server.Options().levelReached = {};  // without a celebration
    auto& account = *game.server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    account.experience = 100;
    Wait(0.5);
    EXPECT_EQ(Find<PlayerProfile>()->Object().FindChild("Portrait/Level/Text")->Get<engine::TextRenderer>()->Text(),
              "2");
    ASSERT_TRUE(Choose("TWO"));
    const auto* const note = game.app->Scenes().FindObject("Room 2")->FindChild("Lock/Text");
    EXPECT_EQ(note->Get<engine::TextRenderer>()->Text(), "Opens at level 3.\nYou are at level 2.");
}

/// Also from among the rooms: the way back leads to the modes then.
TEST_F(LobbyTest, LeadsWhoIsShortOfCoinsToTheShop) {
    Enter();
    ASSERT_TRUE(Choose("TWO"));
    Wait(0.5);
    Find<RoomSelectionScroll>()->GoTo(3);
    Wait(1);
    const SceneObject* const room = game.app->Scenes().FindObject("Room 3");
    EXPECT_FALSE(room->FindChild("Play")->IsActive());
    room->FindChild("GetCoins")->Get<Kestrow::SDK::UI::Button>()->Click();
    Wait(1);
    EXPECT_TRUE(IsShown("ShopTab") && IsShown("Main"));
    EXPECT_TRUE(game.Tap("Home"));
    Wait(0.5);
    EXPECT_TRUE(IsShown("Modes") && IsShown("Rules") && !IsShown("Rooms"));
    EXPECT_THAT(game.app.errors, IsEmpty());
}

TEST_F(LobbyTest, TellsWhatTheServerHasToSay) {
    Enter();
    const auto& player = *game.server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
    const KestrowLib::UserVariables& balances = *KestrowLib::IGameClient::Current().PlayerVariables();
    const std::int64_t coins = balances.Coins;
    const std::string words = "250 coins for the evening when nothing worked";
    game.server.Tell(player, "lobby.window",
                     {{"t", "LOGIN.extracoins"}, {"x", std::vector<std::string>{words, "250"}}});
    using Kestrow::SDK::Views::GenericPopup;
    ASSERT_TRUE(game.Until([this] { return Find<GenericPopup>() != nullptr; }));
    EXPECT_EQ(balances.Coins, coins - 250) << "the server has counted them already";
    const auto labels = Find<GenericPopup>()->Object().GetAllInTree<engine::TextRenderer>();
    EXPECT_TRUE(std::ranges::any_of(labels, [&](const auto* label) { return label->Text() == words; }));
    Wait(0.5);
    EXPECT_TRUE(Find<GenericPopup>()->OnBackKey());
    EXPECT_TRUE(game.Until([&] { return balances.Coins == coins; })) << "they come when the player has read it";
}

TEST_F(LobbyTest, TellsHowTheTablesWork) {
    Enter();
    ASSERT_TRUE(Choose("TWO"));
    ASSERT_TRUE(game.Press("Info"));
    const auto isOpen = [this] { return game.Get<Kestrow::SDK::Views::IUIViewService>().IsViewOpen<InfoPopup>(); };
    ASSERT_TRUE(game.Until(isOpen));
    EXPECT_TRUE(game.Tap("Close"));
    EXPECT_TRUE(game.Until([&] { return !isOpen(); }));
}

/// Parts that other screens put together.
TEST_F(LobbyTest, ShowsCreditsAndConfiguredModesElsewhere) {
    test_support::WriteFile(game.app.folder / "assets/mode_row.json", R"({"objects": [{"name": "Mode", "components": [
        {"class": "TextRenderer"}, {"class": "ModeViewItem", "text": ".", "background": "."}],
        "rect": {"size": [200, 60]}}]})");
    test_support::WriteFile(game.app.folder / "assets/elsewhere.json", R"({"objects": [{"name": "Elsewhere",
        "children": [{"name": "Credits", "components": [{"class": "TextRenderer"},
            {"class": "HeaderCommonController", "hardCurrencyText": "."}]},
        {"name": "List", "rect": {"size": [600, 60]}, "components": [{"class": "ScrollArea"},
            {"class": "ScrollView", "vertical": false},
            {"class": "ModeSelectionScroll", "modeTemplate": "mode_row"}]}]}]})");
    Enter();
    auto& player = KestrowLib::GameClient::Get()->Player();
    player.UserVariables.IncrementCurrency(KestrowLib::CurrencyType::Credits, 12'345 - player.UserVariables.Credits);
    const auto& screen = KestrowLib::IOC::ActiveContainer::Instantiate(engine::LoadTemplate("elsewhere").get());
    Wait(0.5);
    const auto* const credits = screen.FindChild("Credits")->Get<engine::TextRenderer>();
    EXPECT_EQ(credits->Text(), "12.35k");
    player.DisableNotifications();
    player.UserVariables.IncrementCurrency(KestrowLib::CurrencyType::Credits, 10'000);
    EXPECT_EQ(credits->Text(), "12.35k") << "an animation still tells of it";
    player.EnableNotifications(false, false, false);
    EXPECT_EQ(credits->Text(), "22.35k");

    const auto* const list = screen.FindChild("List")->Get<Kestrow::SDK::UI::ScrollView>();
    ASSERT_EQ(list->Count(), int(KestrowLib::GameClient::Get()->Modes().All().size()));
    EXPECT_EQ(list->VisibleViewItems().size(), 2u);
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// The server refuses, says nothing, or lets the player in and then leaves them in the lobby.
TEST_F(LobbyTest, LetsThePlayerTryAgainWhenNoTableFollows) {
    Enter();
    game.Get<KestrowLib::Settings::IFeatureService>().Enable("pets.enabled", false);  // nobody is to be chosen first
    ASSERT_TRUE(Choose("TWO"));
    using sandbox::Mishap;
    for (const Mishap mishap : {Mishap::Refused, Mishap::Ignored, Mishap::TableIsGone}) {
        const int before = CountPlays();
        AnswerPlays(mishap);
        ASSERT_TRUE(game.Press("Play"));
        EXPECT_FALSE(game.Tap("Play")) << "one table at a time";
        Wait(1);
        EXPECT_EQ(CountPlays(), before + 1);
    }
    AnswerPlays(Mishap::None);
    ASSERT_TRUE(game.Press("Play"));
    EXPECT_TRUE(ComesToTheTable());
}

TEST_F(LobbyTest, LooksEachTimeWhichSoundsTheServerWants) {
    using namespace Application::Shouter;
    Enter();
    auto& sounds = dynamic_cast<SoundManager&>(game.Get<ISoundManager>());
    EXPECT_TRUE(sounds.IsSoundAvailable(ZuruvevShouterKeys::DiceRoll));
    for (auto& sound : Domain::TandrelRudivirodGameSettings::Instance()->Sounds) sound.Enabled = false;
    game.SitDown();
    ASSERT_TRUE(ComesToTheTable());
    game.Get<Domain::Requests::IExitGameRequest>().SendAsync(false);
    ASSERT_TRUE(Returns());
    EXPECT_FALSE(sounds.IsSoundAvailable(ZuruvevShouterKeys::DiceRoll));
}

TEST_F(LobbyTest, BeginsWithTheGameThatTheServerWantsUntilThePlayerChooses) {
    using Domain::GameFramework::GameMode;
    const auto chosen = [this] { return game.Get<Domain::GameFramework::IGameModeLoader>().SelectedGameMode(); };
    game.ChangeServerProperties(R"("game_modes": {)", R"("default_mode": [{"locale": "en_GB", "game_mode_id": 1}],)");
    Enter();
    EXPECT_EQ(chosen(), GameMode::Ludo);
    ASSERT_TRUE(game.Tap("Rudivirod"));
    KestrowLib::Prefs::Save();
    game.Kill();
    Enter();
    EXPECT_EQ(chosen(), GameMode::Rudivirod);
}

/// At changing tables, with the line cut now and then. Each visit to the lobby is like the first.
TEST_F(LobbyTest, LeavesNothingOfAMatchForTheNextOne) {
    using Domain::GameFramework::GameMode;
    Enter();
    auto& account = game.backend.Players().AccountOf(game.backend.Players().Find("guest of the test"));
    account.energy = 100;
    account.energyTime = game.server.Options().UnixTime();
    constexpr const char* Modes[] = {"TWO", "FOUR", "PAIRS"};
    for (int match = 0; match < 20; ++match) {
        SCOPED_TRACE(match);
        ASSERT_TRUE(game.Tap(match % 2 ? "Ludo" : "Rudivirod"));
        ASSERT_TRUE(Choose(Modes[match % 3]));
        EXPECT_EQ(Rooms().front(), Modes[match % 3]);
        ASSERT_TRUE(game.Press("Play"));
        ASSERT_TRUE(game.Press("Confirm"));  // with the pet of last time
        ASSERT_TRUE(ComesToTheTable());
        EXPECT_EQ(game.Get<Domain::GameFramework::IGameModeLoader>().SelectedGameMode(),
                  match % 2 ? GameMode::Ludo : GameMode::Rudivirod);
        if (match % 5 == 4) {
            auto& network = game.server.Network();
            network.Cut(*network.FindUser(KestrowLib::IGameClient::Current().MySelf()->name));
            ASSERT_TRUE(game.Until([this] { return !game.IsConnected(); }));
            ASSERT_TRUE(game.ComesBack());
            ASSERT_TRUE(ComesToTheTable());
        }
        game.Get<Domain::Requests::IExitGameRequest>().SendAsync(false);
        ASSERT_TRUE(Returns());
        Wait(0.5);
        EXPECT_TRUE(IsShown("Main") && IsShown("Modes") && !IsShown("Rooms"));
    }
    EXPECT_THAT(game.app.errors, IsEmpty());
}

/// What costs memory each frame costs the battery all day. The clock of the missions ticks once a second, and servers
/// are heard now and then.
TEST_F(LobbyTest, AsksForMemoryOnlyWhenSomethingIsNew) {
    Enter();
    ASSERT_TRUE(game.Until([this] { return CountModes() == 3; }));
    Wait(5);
    constexpr int Frames = 600, FramesOfOneMode = 30;
    const auto countBusy = [this](bool isBrowsing) {
        auto& modes = *Find<GameModeSelectionScroll>();
        int busy = 0;
        for (int i = 0; i < Frames; ++i) {
            if (isBrowsing && i % FramesOfOneMode == 0) modes.GoTo(i / FramesOfOneMode % 3);
            game.ServeAll();
            const std::uint64_t before = test_support::AllocationCount();
            game.app.Step(1, 0.02);
            busy += test_support::AllocationCount() != before;
        }
        return busy;
    };
    EXPECT_LT(countBusy(false), Frames / 10);
    EXPECT_LT(countBusy(true), Frames / 5) << "panels and pictures move without";
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
