#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/base/core/neighbours/i_current_scene.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/screens/legacy_ui/menus/corner_menu.h"
#include "client/screens/legacy_ui/menus/menu_option_widget.h"
#include "client/screens/legacy_ui/menus/popup_menu_options.h"
#include "client/screens/legacy_ui/menus/toast_manager.h"
#include "client/screens/legacy_ui/popups/native_dialog.h"
#include "client/servers/net/users/user_variables.h"
#include "client/servers/settings/project/scene_settings.h"
#include "client/servers/settings/records/audio_user_settings.h"
#include "client/servers/settings/server/server_settings_manager.h"
#include "client/servers/settings/user_settings_manager.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "tests/support/game_screen.h"
#include "tests/support/picture_downloads.h"
#include "tests/support/services.h"

namespace KestrowLib {
namespace {

using engine::Vec2;
using testing::ElementsAre;
using testing::IsEmpty;

// Toasts

class Toasts : public testing::Test {
protected:
    Toasts() {
        screen.Step();
        ToastManager::InitializeToastManager();
        screen.Step(2);
    }

    std::vector<WidgetToast*> Shown() const {
        std::vector<WidgetToast*> shown = Children::GetAll<WidgetToast>(ToastManager::Instance()->Object());
        std::ranges::sort(shown, {}, [](const WidgetToast* toast) { return toast->Position; });
        return shown;
    }
    std::vector<std::string> Titles() const {
        std::vector<std::string> titles;
        for (const WidgetToast* toast : Shown())
            titles.push_back(dynamic_cast<const MessageToastData&>(toast->Data()).Title);
        return titles;
    }
    void Fire(const std::string& title, float seconds = 3) {
        ToastManager::FireToast(MessageType::Info, title, "Something that you should know", seconds);
        screen.Step(2);
    }

    struct Place : ICurrentScene {
        bool IsLobby() const override { return isLobby; }
        bool isLobby = true;
    } scene;
    test_support::GameScreen screen;
};

TEST_F(Toasts, ComeThreeAtATimeAndLeaveFromTheBottom) {
    Fire("first", 2);
    Fire("second", 1);
    Fire("third", 4);
    Fire("fourth");
    EXPECT_THAT(Titles(), ElementsAre("third", "second", "first"));
    screen.Run(1.5);  // the second waits for the first
    EXPECT_THAT(Titles(), ElementsAre("third", "second", "first"));
    screen.Run(1.2);
    EXPECT_THAT(Titles(), ElementsAre("fourth", "third"));
    screen.Run(6);
    EXPECT_THAT(Titles(), IsEmpty());
    EXPECT_THAT(screen.errors, IsEmpty());
}

TEST_F(Toasts, OnlyTheLowestCanBeTappedAway) {
    Fire("lower", 20);
    Fire("upper", 20);
    screen.Run(1);
    screen.Tap(Shown()[0]->Object());
    EXPECT_THAT(Titles(), ElementsAre("upper", "lower"));
    screen.Tap(Shown()[1]->Object());
    screen.Run(0.5);
    EXPECT_THAT(Titles(), ElementsAre("upper"));
}

/// Between others, and with a time of its own.
TEST_F(Toasts, ExplainOnlyWhatWasTouchedLast) {
    const auto explain = [this](const char* title) {
        ToastManager::Explain(title, "What it is good for");
        screen.Step(2);
    };
    explain("one");
    Fire("news", 20);
    screen.Run(2);
    explain("two");
    EXPECT_THAT(Titles(), ElementsAre("news", "two"));
    screen.Run(2);
    EXPECT_THAT(Titles(), ElementsAre("news", "two"));
    screen.Run(2);
    EXPECT_THAT(Titles(), ElementsAre("news"));
    explain("three");
    EXPECT_THAT(Titles(), ElementsAre("three", "news"));
}

TEST_F(Toasts, StayInTheCornerWhenThePhoneIsTurned) {
    Fire("one");
    Fire("two");
    screen.Run(1);
    const auto distances = [this] {
        std::vector<Vec2> all;
        for (const WidgetToast* toast : Shown())
            all.push_back((engine::Camera::Main()->WorldView().Max() - toast->Transform().Position().Xy()) /
                          toast->Transform().LocalScale().x);
        return all;
    };
    const auto before = distances();
    screen.app.Get<engine::Screen>().Set(1280, 720, 0);
    screen.Run(0.1);
    const auto turned = distances();
    ASSERT_EQ(turned.size(), 2u);
    for (std::size_t i = 0; i < 2; ++i) EXPECT_LT((turned[i] - before[i]).Length(), 1);
    const float pixelsOfUnit = 720 / engine::Camera::Main()->WorldView().height;
    EXPECT_NEAR(Shown()[0]->Transform().LocalScale().x * pixelsOfUnit, 1, 0.01) << "as large as it was";
}

/// A question of the device counts as much as a popup.
TEST_F(Toasts, ThatNobodyHasAskedForWaitUntilNothingLiesInFront) {
    ICurrentScene::SetCurrent(&scene);
    scene.isLobby = false;
    const auto tell = [this] {
        IToasts::Current().AddFriend(7, "Ada", 9);
        screen.Run(4);
        return Shown().size();
    };
    EXPECT_EQ(tell(), 0u) << "at the table";
    scene.isLobby = true;
    screen.Run(0.1);
    EXPECT_EQ(Shown().size(), 1u);
    auto turn = IToasts::Current().HoldNews();
    EXPECT_EQ(tell(), 0u) << "the lobby tells something itself";
    turn.reset();
    screen.Run(3);
    EXPECT_EQ(Shown().size(), 1u);
    NativeDialog::ShowDialog(NativeDialog::DialogLayouts::Horizontal, "A question", "", {}, {}, {"Yes"});
    screen.Run(1);
    EXPECT_EQ(Shown().size(), 0u);
    EXPECT_EQ(tell(), 0u);
    Fire("the answer to what the player does", 9);
    EXPECT_EQ(Shown().size(), 1u);
}

TEST_F(Toasts, ThatNobodyHasAskedForComeOneAtATime) {
    ICurrentScene::SetCurrent(&scene);
    for (const char* news : {"first", "second"}) IToasts::Current().AddNews(news, "has come online", 3);
    screen.Run(3);
    EXPECT_THAT(Titles(), ElementsAre("first"));
    Fire("the answer to what the player does", 1);
    EXPECT_EQ(Shown().size(), 2u);
    screen.Run(4);
    EXPECT_THAT(Titles(), ElementsAre("second"));
}

TEST_F(Toasts, AreNotToldToTheNextPlayer) {
    ToastManager::FireToast(MessageType::Error, "lost", "A wish of the player who logs out has failed", 3);
    SceneTravel::Transition("LobbyScene", Settings::SceneSettings::Current().LoginScene.SceneName);
    Fire("new");
    screen.Run(1);
    EXPECT_THAT(Titles(), ElementsAre("new"));
}

TEST_F(Toasts, CanBeRefused) {
    ToastManager::Instance()->OnValidateToast.push_back(engine::Delegate<bool(const ToastData&)>::Free(
        [](const ToastData& data) { return dynamic_cast<const MessageToastData&>(data).Title != "chatter"; }));
    Fire("chatter");
    Fire("news");
    EXPECT_THAT(Titles(), ElementsAre("news"));
}

TEST_F(Toasts, WaitForAnAnswerOfThePlayer) {
    std::vector<bool> answers;
    IToasts::Current().AddDecision("Do you want to play for 200 coins?", 20,
                                   engine::Delegate<void(bool)>::Free([&](bool accept) { answers.push_back(accept); }));
    screen.Run(1);
    WidgetToast& toast = *Shown().at(0);
    screen.Tap(toast.Transform().Position().Xy() - Vec2{150, 0});
    EXPECT_THAT(answers, IsEmpty());
    screen.Tap(*toast.GetChildSceneObject("ButtonCancel"));
    screen.Run(0.5);
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(Toasts, TakeAQuestionBackWithWhoeverAsked) {
    std::optional<engine::Tracked> asker(std::in_place);
    const auto ask = [&] { IToasts::Current().AddDecision("Twice as much?", 180, {*asker, [](bool) {}}); };
    Fire("older");
    ask();
    Fire("newer");
    ask();
    screen.Run(1);
    EXPECT_EQ(Shown().size(), 3u);
    asker.reset();
    screen.Run(1);
    EXPECT_THAT(Titles(), ElementsAre("newer", "older")) << "also the one that waited";
}

TEST_F(Toasts, TakeAQuestionOfAFriendAlong) {
    engine::Tracked asker;
    IToasts::Current().AddDecision("Play with Ada?", 20, {asker, [](bool) {}});
    IToasts::Current().AddBetRaise("Twice as much?", 3, {asker, [](bool) {}});
    Fire("news", 1);
    screen.Run(1);
    ASSERT_EQ(Shown().size(), 3u);
    SceneTravel::Start("GameScene", "LobbyScene");
    screen.Run(5);
    ASSERT_EQ(Shown().size(), 1u);
    EXPECT_EQ(dynamic_cast<const DecisionToastData&>(Shown()[0]->Data()).Message, "Play with Ada?");
}

/// A match that is over doesn't keep poor players from the next one.
TEST_F(Toasts, AskForCoinsOnlyWhereThePlayerSits) {
    struct : IGameClient {
        mutable UserVariables player;
        UserVariables* PlayerVariables() const override { return &player; }
    } client;
    client.player.Coins = 100;
    client.player.LastBetCoins = 5'000;
    IGameClient::SetCurrent(&client);
    test_support::StartServices({&Subsystems::Net});
    int accepted = 0;
    IToasts::Current().AddDecision("Play with Ada?", 20,
                                   engine::Delegate<void(bool)>::Free([&](bool accept) { accepted += accept; }));
    screen.Run(1);
    screen.Tap(*Shown().at(0)->GetChildSceneObject("ButtonAccept"));
    EXPECT_EQ(accepted, 1);
}

TEST_F(Toasts, TellWhatThePlayerHasAchieved) {
    ICurrentScene::SetCurrent(&scene);
    using engine::GameServerArray;
    using engine::GameServerObject;
    IToasts::Current().AddAchievement({{"id", "nameless"}, {"points", 5}});
    const GameServerArray benefits =
        GameServerArray::Of(GameServerObject{{"t", 2}, {"de", "lobby.credits"}, {"int", 3}},
                            GameServerObject{{"t", 2}, {"de", "lobby.coins"}, {"int", 250}});
    IToasts::Current().AddAchievement({{"id", "first"}, {"title", "First victory"}, {"points", 10}, {"ben", benefits}});
    screen.Run(3);
    ASSERT_EQ(Shown().size(), 1u);
    const auto& told = dynamic_cast<const AchievementToastData&>(Shown()[0]->Data()).Achievement;
    EXPECT_EQ(told.Title, "First victory");
    EXPECT_EQ(told.Points, 10);
    EXPECT_EQ(told.Coins, 250);
    EXPECT_FALSE(told.IsSharedAtOnce);
}

// The menu in the corner

class CornerMenus : public testing::Test {
protected:
    CornerMenus() {
        screen.Step();
        engine::SceneObject& stage = engine::SceneObject::Create("Stage");
        stage.Add<WidgetContainer>().EnableInput(true);
        engine::SceneObject& object = engine::SceneObject::Create("Menu", stage);
        object.Transform().SetLocalPosition({-280, -560, 0});
        object.Add<engine::SpriteRenderer>().SetSprite(screen.app.Assets().Load<const engine::Sprite>("button_icon"));
        for (const char* name : {"ButtonFirst", "ButtonSecond", "ButtonFriends", "ButtonChat"})
            screen.Add("templates/widgets/button_close", {}, &object).SetName(name);
        menu = &object.Add<CornerMenu>();
        screen.Run(0.2);
    }

    test_support::GameScreen screen;
    engine::Ref<CornerMenu> menu;
};

TEST_F(CornerMenus, OpenWithTheirItemsAndCloseAtAnyTap) {
    int taps = 0;
    Button& item = *menu->GetChildButton("ButtonFirst");
    item.OnTouched += Button::Callback::Free([&](Button&) { ++taps; });
    screen.Tap(menu->Object());
    screen.Run(1);
    EXPECT_TRUE(menu->IsOpened());
    EXPECT_TRUE(menu->GetChildButton("ButtonSecond")->IsActive());
    EXPECT_TRUE(menu->GetChildButton("ButtonFriends")->IsActive());
    EXPECT_FALSE(menu->GetChildSceneObject("ButtonChat")->IsActiveInHierarchy());

    screen.Tap(item.Object());
    screen.Run(1);
    EXPECT_EQ(taps, 1);
    EXPECT_FALSE(menu->IsOpened());

    screen.Tap(menu->Object());
    screen.Run(1);
    EXPECT_TRUE(menu->IsOpened());
    screen.Tap(Vec2{100, 300});
    screen.Run(1);
    EXPECT_FALSE(menu->IsOpened());

    screen.Tap(menu->Object());
    EXPECT_TRUE(screen.app.Scenes().FindObject("DIM"));
    menu->Object().Destroy();
    screen.Step(2);
    EXPECT_FALSE(screen.app.Scenes().FindObject("DIM")) << "the game isn't left in the dark";
    EXPECT_THAT(screen.errors, IsEmpty());
}

TEST(CornerMenuPlaces, FanOutInRings) {
    const auto places = CornerMenu::PlacesFor(7, {.radius = 200, .buttonsInARow = 3, .isLeft = false});
    ASSERT_EQ(places.size(), 7u);
    for (std::size_t i = 0; i < places.size(); ++i) {
        EXPECT_NEAR(places[i].Length(), i < 3 ? 200 : i < 6 ? 300 : 400, 0.01);
        EXPECT_LT(places[i].x, 0);
        EXPECT_GT(places[i].y, 0);
    }
}

// The options menu

class OptionsMenu : public testing::Test {
protected:
    void Open() {
        screen.Step();
        test_support::StartServices({&Subsystems::Settings});
        IOC::ActiveContainer::Resolve<Settings::IServerSettingsManager>({}, false);
        IOC::ActiveContainer::Resolve<IUserSettingsManager>({}, false);
        Settings::MenuMetroServerSettings::Instance()->Rows = served;
        Node::OpenPopup<PopupMenuOptions>();
        screen.Run(1);
    }
    static Settings::MetroPropertiesRowHash Row(const std::vector<std::string>& titles) {
        Settings::MetroPropertiesRowHash row;
        for (const std::string& title : titles) {
            Settings::MetroPropertiesCellHash& cell = row.Elements.emplace_back();
            cell.Name = cell.Title = title;
            cell.Type = title == "Effects" || title == "Music" ? "checkbox" : "action";
        }
        return row;
    }

    test_support::GameScreen screen;
    test_support::PackagedTexts texts{"en_GB"};
    PopupMenuOptions::Rows served{Row({"Effects", "Music"}), Row({"Exit", "Quit", "ChangeRoom"})};
};

using OptionsMenuPlaces = OptionsMenu;

TEST_F(OptionsMenu, SwitchesWhatTheServerSays) {
    Open();
    auto* const menu = Node::FindPopup<PopupMenuOptions>();
    ASSERT_TRUE(menu);
    const auto& audio = Settings::AudioUserSettings::Current();
    const bool before = audio.IsMusicEnabled();
    screen.Tap(*menu->GetChildSceneObject("music"));
    EXPECT_NE(audio.IsMusicEnabled(), before);
    screen.Tap(*menu->GetChildSceneObject("music"));
    EXPECT_EQ(audio.IsMusicEnabled(), before);
    EXPECT_EQ(menu->GetChildLabel("changeroom/LabelTitle")->Text(), "") << "there is no other server to name";
    EXPECT_THAT(screen.errors, IsEmpty());
}

/// Whatever its proportions, the tile keeps its own.
TEST_F(OptionsMenu, ShowsPicturesOfTheServerUnderTheTitles) {
    const auto downloads = std::make_shared<test_support::PictureDownloads>();
    IOC::ActiveContainer::Inject<Kestrow::SDK::Services::Http::IDownloaderService>(downloads);
    served = {Row({"Help", ""})};
    for (auto& cell : served[0].Elements) cell.ExternalImage = "offer";
    served[0].Elements[0].HasSpriteBand = true;
    Open();
    ASSERT_EQ(downloads->asked.size(), 2u);
    EXPECT_TRUE(downloads->asked[0].first.ends_with("menuMetro/offer"));
    EXPECT_TRUE(downloads->asked[1].first.ends_with("menuMetro/offer/en"));
    downloads->Answer(0, 60, 20);
    screen.Step();
    const auto& tile = *Node::FindPopup<PopupMenuOptions>()->GetChildSceneObject("help");
    EXPECT_EQ(tile.Transform().LocalScale().x, 1);
    EXPECT_EQ(tile.Children().front()->Name(), "RenderSprite");
    for (const auto* const each : Node::FindPopup<PopupMenuOptions>()->Object().GetAllInTree<MenuOptionWidget>())
        EXPECT_EQ(each->GetChildSceneObject("SpriteBand")->IsActive(), &each->Object() == &tile) << "below its title";
    EXPECT_TRUE(tile.Get<Button>()->ContainsPoint(tile.Transform().Position().Xy()));
}

TEST_F(OptionsMenu, StretchesOnlyTheFaceOfAWideTile) {
    served = {Row({"Help", "Options"})};
    served[0].Elements[1].ColumnSize = 2;
    Open();
    const auto& menu = *Node::FindPopup<PopupMenuOptions>();
    const auto widthOf = [&](const char* part) { return menu.GetChildSprite(part)->WorldBounds().size.x; };
    EXPECT_GT(widthOf("options/SpriteBackgroundColor"), 2 * widthOf("help/SpriteBackgroundColor"));
    EXPECT_EQ(widthOf("options/SpriteIcon"), widthOf("help/SpriteIcon"));
}

TEST_F(OptionsMenu, HasAnIconOnEachTile) {
    served = {Row({"Friends", "Help", "Minigames", "MoreGames", "Notifications"}),
              Row({"Options", "Quit", "Ranking", "Tournament", "ChangeRoom"})};
    served[0].Elements[1].Enabled = false;
    Open();
    const auto icons = Node::FindPopup<PopupMenuOptions>()->Object().GetAllInTree<MenuOptionWidget>();
    ASSERT_EQ(icons.size(), 10u);
    for (const auto* const tile : icons) {
        const auto* const icon = tile->GetChildSprite("SpriteIcon");
        EXPECT_TRUE(icon && icon->Sprite()) << tile->Object().Name();
    }
}

TEST_F(OptionsMenuPlaces, FollowTheWayOfTheScreen) {
    screen.Step();
    Settings::MetroPropertiesRowHash first, second;
    first.Elements.resize(2);
    first.Elements[0].ColumnSize = 2;
    second.Elements.resize(3);
    const PopupMenuOptions::Rows rows{first, second};
    const auto places = [](const std::vector<PopupMenuOptions::Tile>& tiles) {
        std::vector<std::pair<float, float>> found;
        for (const auto& tile : tiles) found.emplace_back(tile.place.x, tile.place.y);
        return found;
    };
    const PopupMenuOptions::Grid grid{{-100, 50}, {100, 80}};
    using Place = std::pair<float, float>;
    EXPECT_THAT(places(PopupMenuOptions::PlaceHorizontal(rows, grid)),
                ElementsAre(Place(-50, 50), Place(100, 50), Place(-100, -50), Place(0, -50), Place(100, -50)));
    EXPECT_THAT(places(PopupMenuOptions::PlaceVertical(rows, grid)),
                ElementsAre(Place(-100, 50), Place(-100, -30), Place(-20, 50), Place(-20, -30), Place(60, 50)));
}

}  // namespace
}  // namespace KestrowLib
