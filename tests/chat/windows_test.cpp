#include <gmock/gmock.h>

#include <filesystem>

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/base/core/neighbours/i_private_chats.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/panels/report_popups.h"
#include "client/features/chat/panels/settings_panel.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/chat/windows/chat_popups.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/features/lobby/doors.h"
#include "client/features/lobby/lobby_signals.h"
#include "client/screens/content/downloads/cache_controller.h"
#include "client/screens/legacy_ui/popups/popup_error.h"
#include "client/screens/views/screen_queue.h"
#include "client/servers/connection/connection_helpers.h"
#include "client/servers/settings/server/feature_service.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/input.h"
#include "engine/input/screen_keyboard.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "sandbox/chat/talks.h"
#include "sandbox/goods/goods.h"
#include "tests/chat/other_player.h"
#include "tests/support/drawn_game.h"

namespace KestrowLib {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

/// A player in the lobby who opens the windows of the chat, and others who talk.
class ChatWindows : public testing::Test {
protected:
    ChatWindows() {
        game.Start();
        game.ComesToLobby();
    }
    void Run(double seconds) { game.Run(seconds); }
    ChatWidgetManager& OpenRoom() {
        Doors::Current().Open("chat");
        Run(1);
        return *Node::FindPopup<PopupRoomChat>()->Object().GetAllInTree<ChatWidgetManager>().front();
    }
    ChatWidgetManager& OpenTalk(std::int64_t partner, const std::string& name) {
        IPrivateChats::Current().StartPrivateChat(partner, name);
        Run(1);
        return *Node::FindPopup<PopupPrivateChat>()->Object().GetAllInTree<ChatWidgetManager>().front();
    }
    void Write(Node& window, const std::string& text) {
        auto& field = *window.Object().GetAllInTree<InputField>().front();
        field.SetText(text);
        field.Submit();
        Run(0.3);
    }
    static ChatMessagePooledList& ListOf(const ChatWidgetManager& chat) {
        return *chat.Object().GetAllInTree<ChatMessagePooledList>().front();
    }
    std::int64_t Me() const { return IGameClient::Current().GetPlayerKestrowId(); }
    sandbox::Talks& Talks() { return game.server.Talks(); }

    test_support::StartedGame game;
};

/// What it shows, from above.
std::vector<std::string> Seen(const ChatMessagePooledList& list) {
    std::map<float, std::string> lines;
    for (const auto* const row : list.Object().GetAllInTree<ChatMessagePooledElement>())
        if (row->Data() && row->GetVisibilityRangeType() == UITypes::VisibilityRangeType::Visible)
            lines[-row->Transform().Position().y] = row->Data()->Text();
    std::vector<std::string> texts;
    for (const auto& [place, text] : lines) texts.push_back(text);
    return texts;
}

std::vector<std::string> Texts(ChatMessageListProvider& lines) {
    std::vector<std::string> texts;
    for (const auto& line : lines.GetListData()) texts.push_back(line->Text());
    return texts;
}

/// A player in the room's chat who has nothing but a finger.
class ChatByTouch : public testing::Test {
protected:
    ChatByTouch() {
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        Doors::Current().Open("chat");
        game.Run(1);
        room = &game.app->Scenes().FindFirst<ChatWidgetManager>()->Object();
    }
    void Tap(const engine::Component& part) {
        game.Touch(part.Object());
        game.Run(0.5);
    }
    void Tap(const char* button) { Tap(*game.app->Scenes().FindObject(button)->Get<Button>()); }
    const ChatMessagePooledList& Lines() const { return *room->GetAllInTree<ChatMessagePooledList>().front(); }

    test_support::DrawnGame game{360, 640, "en-GB"};
    engine::Ref<engine::SceneObject> room;
};

/// The button belongs to the keyboard, and must not go with it before the finger has left the screen.
TEST_F(ChatByTouch, SendsWhatWasTypedAndStaysOpenForMore) {
    auto& field = *room->GetAllInTree<InputField>().front();
    Tap(field);
    for (const char* const line : {"Good evening", "Who plays?"}) {
        game.app->Get<engine::Input>().Type(line);
        game.Run(0.3);
        Tap("Bar/ButtonSend");
        EXPECT_THAT(Seen(Lines()), testing::Contains(line));
        EXPECT_TRUE(field.IsKeyboardVisible());
    }
}

TEST_F(ChatByTouch, LeavesAPanelOpenWhoseButtonIsTappedTwice) {
    for (const char* const name : {"ButtonStickers", "ButtonPhrases", "ButtonSettings", "ButtonPeople"}) {
        const auto& button = *Node::GetWidget<Button>(name);
        game.Picture();  // older widgets take touches only once they have been drawn
        game.TapTwice(button.Object());
        game.Run(0.5);
        EXPECT_TRUE(button.Get<ChatPanelButtonState>()->IsPressed()) << name;
    }
}

/// Their pictures are downloaded, and take the place of what was drawn there before.
TEST_F(ChatByTouch, SendsStickersWhosePicturesHaveCome) {
    Tap("Bar/ButtonStickers");
    game.Run(2);
    Tap("Stickers/Grid/Sticker");
    EXPECT_THAT(Seen(Lines()), SizeIs(1));
}

/// A line may have been dead for a while before anybody notices, and the player writes and goes. The server tells what
/// it has heard all the same; the history of a talk also knows equal words of another day.
TEST_F(ChatWindows, GiveBackWordsThatWereLostWithTheLine) {
    const std::int64_t cleo = game.server.People().Add("cleo", "secret").id;
    const std::int64_t yesterday = game.server.Options().clockStart - 86'400'000;
    Talks().Between(Me(), cleo).push_back({Me(), yesterday, "Are you there?"});
    const struct {
        const char* what;
        bool isPrivate, isHeard, stays;
        const char* words;
        bool isOlderServer = false;
    } cases[] = {{"the room's chat stays open", false, true, true, ""},
                 {"the room's chat is opened again", false, false, false, "Good evening! Are you there?"},
                 {"the talk goes on", true, true, true, ""},
                 {"the talk is opened again", true, false, false, "Good evening! Are you there?"},
                 {"nobody tells", false, true, true, "Good evening! Are you there?", true}};
    auto& faults = game.server.Network().faults;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const auto open = [&]() -> ChatWidgetManager& { return each.isPrivate ? OpenTalk(cleo, "Cleo") : OpenRoom(); };
        const auto close = [&] {
            IPopups::Current().Close(each.isPrivate ? "PopupPrivateChat" : "PopupRoomChat");
            Run(1);
        };
        const auto mayReach = std::exchange(game.server.Options().mayReach, [&](auto, auto) { return each.isHeard; });
        faults.delay = [](const auto&, const std::string& command) {
            return command == "lobby.message" ? std::nullopt : std::optional(std::chrono::milliseconds(0));
        };
        if (each.isOlderServer)
            game.server.Add("lobby.privateChat", [](auto&, auto&) { return engine::GameServerObject(); });
        ChatWidgetManager& chat = open();
        for (int i = 0; i < 10 && !each.isPrivate && !each.isHeard; ++i)  // then it doesn't listen for a while
            ChatMessageManager::Current().FormatAndSendUserMessage("Hello");
        Run(1);
        Write(chat, "Good evening!");
        Write(chat, "Are you there?");
        if (!each.stays) close();
        faults.isStalled = true;
        Run(12);
        faults.isStalled = false;
        faults.delay = [](const auto&, const std::string& answer) {
            return std::optional(std::chrono::milliseconds(answer == "lobby.privateChatHistory" ? 2'500 : 0));
        };
        ASSERT_TRUE(game.ComesBack());
        Run(4);
        const ChatWidgetManager& after = each.stays ? chat : open();
        Run(3);
        EXPECT_EQ(after.Object().GetAllInTree<InputField>().front()->GetText(), each.words);
        after.Object().GetAllInTree<InputField>().front()->SetText("");
        close();
        faults = {};
        game.server.Options().mayReach = mayReach;
    }
}

TEST_F(ChatWindows, TakeThePlaceOfTheMenuThatLeadsToThem) {
    const auto isMenuOpen = [] { return IPopups::Current().IsOpen("PopupMenuOptions"); };
    IPopups::Current().Open({.popup = "PopupMenuOptions"});
    Run(1);
    ASSERT_TRUE(isMenuOpen());
    Doors::Current().Open("messages");
    Run(1);
    EXPECT_FALSE(isMenuOpen());
}

/// On a slow line the server's word for the first ones comes when the next ones have left.
TEST_F(ChatWindows, GiveBackOnlyThoseWordsThatWereLost) {
    const std::int64_t cleo = game.server.People().Add("cleo", "secret").id;
    bool isHeard = true;
    game.server.Options().mayReach = [&](auto, auto) { return isHeard; };
    auto& faults = game.server.Network().faults;
    faults.delay = [](const auto&, const auto&) { return std::optional(std::chrono::milliseconds(1'000)); };
    ChatWidgetManager& chat = OpenTalk(cleo, "Cleo");
    Write(chat, "Good evening!");
    isHeard = false;
    Write(chat, "Are you there?");
    Run(1);
    faults.isStalled = true;
    Run(12);
    faults = {};
    ASSERT_TRUE(game.ComesBack());
    Run(1);
    EXPECT_EQ(chat.Object().GetAllInTree<InputField>().front()->GetText(), "Are you there?");
}

TEST_F(ChatWindows, KeepPrivateWordsOutOfTheRoom) {
    test_support::OtherPlayer bruno(game), carla(game, "carla");
    ChatWidgetManager& room = OpenRoom();
    ChatWidgetManager& talk = OpenTalk(bruno.Account(), "bruno");
    Write(talk, "Between us");
    ChatMessageManager::Current().StopPrivateChat(bruno.Account());
    Write(talk, "Still between us");
    Write(room, "For all");
    carla.Listen();
    bruno.Listen();
    EXPECT_THAT(carla.heard, SizeIs(1));
    EXPECT_THAT(bruno.heard, SizeIs(3));
    bruno.Say("To all of you");
    EXPECT_THAT(Texts(*talk.MessageProvider()), ElementsAre("Between us", "Still between us"));

    IChatService::Current().ForgetPlayer();
    Run(1);
    EXPECT_FALSE(Node::IsPopupOpen<PopupPrivateChat>()) << "it belongs to another account";
    EXPECT_FALSE(Node::IsPopupOpen<PopupRoomChat>());
}

TEST_F(ChatWindows, KeepWhatThePlayerHasBegunToWrite) {
    const auto field = [](Node& window) { return window.Object().GetAllInTree<InputField>().front(); };
    ChatWidgetManager& room = OpenRoom();
    field(room)->SetText("Good evening to");
    room.FullHideChat();
    Run(1);
    ASSERT_FALSE(Node::IsPopupOpen<PopupRoomChat>());
    ChatWidgetManager& again = OpenRoom();
    EXPECT_EQ(field(again)->GetText(), "Good evening to");
    Write(again, "Good evening to all");
    again.FullHideChat();
    Run(1);
    EXPECT_EQ(field(OpenRoom())->GetText(), "") << "it was sent";

    ChatWidgetManager& alone = OpenRoom();
    auto& network = game.server.Network();
    network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    ASSERT_TRUE(game.Until([this] { return !game.IsConnected(); }));
    Write(alone, "Is anybody there?");
    EXPECT_EQ(field(alone)->GetText(), "Is anybody there?") << "without a line nothing is sent";
    ASSERT_TRUE(game.ComesBack());

    field(OpenTalk(900'001, "Ada"))->SetText("Only for you, Ada");
    EXPECT_EQ(field(OpenTalk(900'002, "Bruno"))->GetText(), "") << "somebody else reads it";
    Kestrow::SDK::Views::CloseScreens();  // for the results of a match
    Run(1);
    EXPECT_EQ(field(OpenTalk(900'001, "Ada"))->GetText(), "Only for you, Ada");
    field(OpenRoom())->SetText("My secret");
    IChatService::Current().ForgetPlayer();
    Run(1);
    EXPECT_EQ(field(OpenRoom())->GetText(), "") << "somebody else plays";
    EXPECT_EQ(field(OpenTalk(900'001, "Ada"))->GetText(), "");
}

TEST_F(ChatWindows, StayWithTheNewestMessage) {
    test_support::OtherPlayer bruno(game);
    ChatWidgetManager& room = OpenRoom();
    ChatMessagePooledList& list = ListOf(room);
    for (int i = 1; i <= 9; ++i) bruno.Say("Line " + std::to_string(i)), bruno.Say("Next"), Run(1.5);
    bruno.Say("Last");
    Run(1);
    EXPECT_EQ(Seen(list).back(), "Last");

    auto& keyboard = game.app->Get<engine::ScreenKeyboard>();
    keyboard.Open();
    keyboard.SetHeight(500);
    Run(1);
    EXPECT_EQ(Seen(list).back(), "Last") << "above the keyboard";
    keyboard.Close();
    game.app->Get<engine::Screen>().Set(1280, 720, 0);
    Run(1);
    EXPECT_EQ(Seen(list).back(), "Last") << "after the phone was turned";
    const engine::Rect screen = engine::Camera::Main()->WorldView();
    for (const char* const part : {"ButtonHide", "Bar"})
        EXPECT_TRUE(screen.Contains(room.Object().FindChild(part)->Transform().Position().Xy())) << part;

    auto& input = game.app->Get<engine::Input>();
    const engine::Vec2 finger = engine::Camera::Main()->WorldToScreen(list.GetScrollViewRectBounds().center);
    input.Press(1, finger);
    Run(0.1);
    for (const float way : {30.f, 5.f}) input.Move(1, finger + engine::Vec2{0, way}), Run(0.1);
    ASSERT_TRUE(list.IsDragging());
    bruno.Say("Meanwhile");
    input.Release(1, finger);
    Run(2);
    EXPECT_EQ(Seen(list).back(), "Meanwhile") << "it came while a finger moved the list";

    list.ScrollToBegin();
    Run(1);
    const auto above = Seen(list);
    bruno.Say("Another one");
    Run(1);
    EXPECT_EQ(Seen(list), above) << "who reads isn't disturbed";
    EXPECT_FALSE(list.IsShowingLastMessages());
}

TEST_F(ChatWindows, LeadBackToTheBeginningOfATalk) {
    constexpr std::int64_t Ada = 900'001;
    constexpr int All = 120;
    auto& said = Talks().Between(Me(), Ada);
    const std::int64_t start = game.server.Options().clockStart - 200'000;
    said.push_back({Ada, start, "The first"});
    for (int i = 1; i <= All; ++i) said.push_back({Ada, start + i * 1000, "Line " + std::to_string(i)});
    ChatWidgetManager& talk = OpenTalk(Ada, "Ada");
    const ChatMessageListProvider& lines = *talk.MessageProvider();
    ChatMessagePooledList& list = ListOf(talk);
    EXPECT_EQ(Seen(list).back(), "Line " + std::to_string(All));
    for (const int count : {20, 5}) IPrivateChats::Current().RequestHistory(Ada, count, -1);  // as others do
    Run(1);
    ASSERT_EQ(lines.Count(), 20);

    const std::string oldest = lines[0]->Text();
    list.ScrollToBegin();
    ASSERT_TRUE(game.Until([&, count = lines.Count()] { return lines.Count() > count; }));
    Run(1);
    EXPECT_EQ(Seen(list).front(), oldest) << "older lines come above those that are read";

    const auto hasAll = [&] { return lines.Count() > All; };
    for (int i = 0; i < 2 * All && !hasAll(); ++i) {
        list.ScrollToBegin();
        Run(0.3);
    }
    ASSERT_TRUE(hasAll());
    for (int i = 1; i <= All; ++i)
        ASSERT_EQ(lines[lines.Count() - All - 1 + i]->Text(), "Line " + std::to_string(i)) << "each one once";
}

/// The reader has gone back twice, and what was asked for last is still on its way when the talk opens again: from a
/// friend's card, or from the list of talks, where the device knows the newest lines.
TEST_F(ChatWindows, EndWithTheNewestLinesThoughOlderOnesWereOnTheirWay) {
    auto& faults = game.server.Network().faults;
    for (const bool isFromList : {false, true}) {
        SCOPED_TRACE(isFromList);
        const std::int64_t partner = isFromList ? 900'002 : 900'001;
        auto& said = Talks().Between(Me(), partner);
        const std::int64_t start = game.server.Options().clockStart - (isFromList ? 100'000 : 200'000);
        for (int i = 1; i <= 60; ++i) said.push_back({partner, start + i * 1000, "Line " + std::to_string(i)});
        ChatWidgetManager& talk = OpenTalk(partner, "Ada");
        ListOf(talk).ScrollToBegin();
        ASSERT_TRUE(game.Until([&] { return talk.MessageProvider()->Count() == 25; }));
        Run(1);
        faults.delay = [](const auto&, const std::string& answer) {
            return std::optional(std::chrono::milliseconds(answer == "lobby.privateChatHistory" ? 2'500 : 0));
        };
        ListOf(talk).ScrollToBegin();
        Run(0.3);
        Node::FindPopup<PopupPrivateChat>()->Close();
        Run(0.7);
        if (isFromList) {
            Doors::Current().Open("messages");
            Run(0.5);
            const auto& talks = *game.app->Scenes().FindFirst<ChatConversationPooledList>();
            talks.OnConversationSelected(*dynamic_cast<const ChatConversationListProvider&>(*talks.GetData())[0]);
        } else {
            OpenTalk(partner, "Ada");
        }
        Run(4);
        const auto lines = Texts(*game.app->Scenes().FindFirst<PrivateChatWidgetManager>()->MessageProvider());
        ASSERT_GE(lines.size(), 20u);
        for (std::size_t i = 1; i <= lines.size(); ++i)
            EXPECT_EQ(lines[lines.size() - i], "Line " + std::to_string(61 - i));
        faults = {};
        Node::FindPopup<PopupPrivateChat>()->Close();
        Run(1);
    }
}

TEST_F(ChatWindows, SayThatNothingWasSaidOnceTheyKnow) {
    game.server.Network().faults.delay = [](const auto&, const std::string&) {
        return std::optional(std::chrono::milliseconds(2'500));
    };
    OpenTalk(900'001, "Ada");
    const auto* const notice = game.app->Scenes().FindObject("Messages/Nothing", true);
    EXPECT_FALSE(notice->IsActive());
    Run(3);
    EXPECT_TRUE(notice->IsActive());
}

TEST_F(ChatWindows, FindNewLinesAgainThatWereTooMany) {
    test_support::OtherPlayer bruno(game);
    ChatWidgetManager& talk = OpenTalk(bruno.Account(), "bruno");
    const ChatMessageListProvider& lines = *talk.MessageProvider();
    const auto line = [](int number) { return "Line " + std::to_string(number); };
    for (int i = 1; i <= 60; ++i) bruno.Say(line(i), "en", Me()), Run(0.4);
    ASSERT_EQ(lines.Count(), 50);
    EXPECT_EQ(lines[0]->Text(), line(11));
    for (int i = 0; i < 20 && lines.Count() < 60; ++i) {
        ListOf(talk).ScrollToBegin();
        Run(0.3);
    }
    ASSERT_EQ(lines.Count(), 60);
    for (int i = 1; i <= 60; ++i) ASSERT_EQ(lines[i - 1]->Text(), line(i));
}

TEST_F(ChatWindows, CountWhatIsUnread) {
    test_support::OtherPlayer bruno(game);
    const auto badge = [] { return Doors::Current().Badge("messages"); };
    bruno.Say("Are you there?", "en", Me());
    bruno.Say("Hello?", "en", Me());
    EXPECT_EQ(badge(), 2);
    auto& network = game.server.Network();
    network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    ASSERT_TRUE(game.Until([this] { return !game.IsConnected(); }));
    ASSERT_TRUE(game.ComesBack());
    Run(1);
    EXPECT_EQ(badge(), 2);
    Doors::Current().Open("messages");
    Run(1);
    const auto& talks = *Node::FindPopup<PopupPrivateChat>()->Object().GetAllInTree<ChatConversationPooledList>()[0];
    const auto newest = [&] {
        return dynamic_cast<const ChatConversationListProvider&>(*talks.GetData())[0]->LastMessage;
    };
    EXPECT_EQ(newest(), "Hello?");
    bruno.Say("Look here!", "en", Me());
    Run(1);
    EXPECT_EQ(newest(), "Look here!");
    OpenTalk(bruno.Account(), "bruno");
    bruno.Say("At last", "en", Me());
    EXPECT_EQ(badge(), 0);
}

TEST_F(ChatWindows, CountOnlyWhatNobodyHasSeen) {
    test_support::OtherPlayer bruno(game);
    const auto badge = [] { return Doors::Current().Badge("messages"); };
    const auto say = [&](const char* text) {
        Talks().Write(bruno.Account(), "bruno", *game.server.People().Find(Me()), text);
    };
    ChatWidgetManager& talk = OpenTalk(bruno.Account(), "bruno");
    say("Hello");
    Run(1);
    game.app->Pause(true);
    game.PassTime(60);  // so long that the server forgets the player
    say("Are you there?");
    game.PassTime(60);
    game.app->Pause(false);
    Run(1);
    ASSERT_TRUE(game.ComesBack());
    Run(1);
    EXPECT_THAT(Texts(*talk.MessageProvider()), ElementsAre("Hello", "Are you there?"));
    EXPECT_EQ(badge(), 0);
    talk.FullHideChat();
    Run(0.05);
    say("Wait!");
    Run(1);
    EXPECT_EQ(badge(), 1) << "the window was on its way out";

    OpenTalk(bruno.Account(), "bruno");
    Run(3);
    ChatMessageManager::Current().FormatAndSendUserMessage("See you", bruno.Account());
    game.Kill();
    game.PassTime(5);
    game.Start();
    ASSERT_TRUE(game.ComesToLobby());
    Run(1);
    EXPECT_EQ(Talks().Between(Me(), bruno.Account()).back().text, "See you");
    EXPECT_EQ(badge(), 0) << "the player knows these words";
}

/// The clock of the phone is ahead, and the server tells its own time only after the talks.
TEST_F(ChatWindows, CountWhatWasSaidWhileTheGameWasOff) {
    const std::int64_t me = Me();
    const std::filesystem::path files = CacheController::GetDownloadBasePath();
    for (const int talks : {1, 2}) {
        Run(1);
        game.Kill();
        if (talks == 2)  // with an earlier version
            std::filesystem::rename(files / ("unread." + std::to_string(me) + ".json"), files / "chat/unread.json");
        game.PassTime(10);
        Talks().Write(900'100 + talks, "carla", *game.server.People().Find(me), "Call me");
        game.PassTime(10);
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        Run(1);
        EXPECT_EQ(Doors::Current().Badge("messages"), talks);
    }
}

/// Brother and sister share a tablet, and their friends write to both.
TEST(SharedDevice, TellsEachPlayerWhatIsUnread) {
    test_support::StartedGame game(false);
    game.Start();
    const auto enter = [&](LoginPlatform platform) {
        ConnectionHelpers::ForceDisconnect(false);
        const auto comes = [&](const char* scene) {
            return game.Until([&] {
                if (!game.player->question.empty()) game.player->Answer(0);
                return game.IsIn(scene) && !Traveler::IsTraveling();
            });
        };
        ASSERT_TRUE(comes("LoginScene"));
        IConnectionStateService::Current().Login(platform, {}, {});
        ASSERT_TRUE(comes("LobbyScene"));
        game.Run(1);
    };
    const auto badge = [] { return Doors::Current().Badge("messages"); };
    enter(LoginPlatform::Guest);
    const std::int64_t brother = IGameClient::Current().GetPlayerKestrowId();
    const auto write = [&](std::int64_t friendOfBrother) {
        game.server.Talks().Write(friendOfBrother, "carla", *game.server.People().Find(brother), "Call me");
        game.Run(1);
    };
    write(900'101);
    EXPECT_EQ(badge(), 1);
    enter(LoginPlatform::Facebook);
    EXPECT_EQ(badge(), 0);
    write(900'102);
    EXPECT_EQ(badge(), 0);
    enter(LoginPlatform::Guest);
    EXPECT_EQ(badge(), 2);
}

/// The list of talks doesn't know of the line yet, and what the device has kept lacks it.
TEST_F(ChatWindows, ShowALineThatCameAMomentBeforeTheTalkWasOpened) {
    struct Finger : virtual engine::Tracked {
        engine::Ref<ChatConversationPooledList> talks;
        void Tap(const ChatMessageItemPtr&) {
            const auto& rows = dynamic_cast<const ChatConversationListProvider&>(*talks->GetData());
            talks->OnConversationSelected(*rows[0]);
        }
    } finger;
    test_support::OtherPlayer bruno(game);
    for (int i = 1; i <= 20; ++i) bruno.Say("Line " + std::to_string(i), "en", Me()), Run(0.3);
    OpenTalk(bruno.Account(), "bruno");
    Node::FindPopup<PopupPrivateChat>()->Close();
    Run(1);
    ChatMessageManager::Current().OnChatMessageReceived.AddListener<&Finger::Tap>(&finger);
    Doors::Current().Open("messages");
    Run(1);
    const auto& popup = Node::FindPopup<PopupPrivateChat>()->Object();
    finger.talks = popup.GetAllInTree<ChatConversationPooledList>().front();
    bruno.Say("And one more", "en", Me());
    Run(1);
    EXPECT_EQ(Texts(*popup.GetAllInTree<ChatWidgetManager>().front()->MessageProvider()).back(), "And one more");
}

TEST_F(ChatWindows, ShowNothingOfWhomThePlayerBlocks) {
    test_support::OtherPlayer bruno(game), carla(game, "carla");
    ChatWidgetManager& room = OpenRoom();
    bruno.Say("Hello");
    carla.Say("Hi");
    bruno.Say("Answer me", "en", Me());
    OpenTalk(bruno.Account(), "bruno");
    FriendListManager::Get().HandleBlockFriend(bruno.Account(), true);
    Run(2);
    EXPECT_FALSE(Node::IsPopupOpen<PopupPrivateChat>());
    bruno.Say("Why don't you answer?");
    bruno.Say("Answer me!", "en", Me());
    ASSERT_EQ(room.MessageProvider()->Count(), 1);
    EXPECT_EQ((*room.MessageProvider())[0]->Text(), "Hi");
    EXPECT_EQ(Doors::Current().Badge("messages"), 0);
}

TEST_F(ChatWindows, CanBeTurnedOffForTheRoom) {
    test_support::OtherPlayer bruno(game);
    TandrelRudivirod::Presentation::OpenTabSignal friends;
    friends.TabType = TandrelRudivirod::Presentation::LobbyTab::Social;
    game.Get<Kestrow::SDK::React::ISignalBus>().Publish(friends);
    ChatWidgetManager& room = OpenRoom();
    const auto press = [&](Button* button) {
        ASSERT_TRUE(button && button->IsActive());
        button->OnTouched(*button);
        Run(0.3);
    };
    const auto options = [](ChatWidgetManager& window) {
        return window.Object().FindChild("Settings/Options/Grid")->Children();
    };
    const auto rolledUp = [this] {
        return game.app->Scenes().FindObject("ChatPreview")->GetAllInTree<engine::TextRenderer>().front()->Text();
    };
    press(room.GetChildButton("ButtonSettings"));
    press(options(room).back()->Get<Button>());
    EXPECT_EQ(rolledUp(), "The chat is off");
    bruno.Say("Does anybody hear me?");
    bruno.Say("You do", "en", Me());
    EXPECT_EQ(room.MessageProvider()->Count(), 0);
    EXPECT_EQ(Doors::Current().Badge("messages"), 1) << "private words come all the same";
    press(room.GetChildButton("ButtonOn"));
    EXPECT_EQ(rolledUp(), "Nothing said yet");
    bruno.Say("And now?");
    EXPECT_EQ(room.MessageProvider()->Count(), 1);

    const std::size_t count = options(room).size();
    ChatWidgetManager& talk = OpenTalk(bruno.Account(), "bruno");
    press(talk.GetChildButton("ButtonSettings"));
    EXPECT_EQ(options(talk).size(), count - 1);
    IChatService::Current().SetIsChatEnabled(false);
    Write(talk, "I do");
    bruno.Say("Good", "en", Me());
    Run(0.3);
    EXPECT_THAT(Texts(*talk.MessageProvider()), ElementsAre("You do", "Good"));
    press(talk.GetChildButton("ButtonOn"));
    Run(1);
    EXPECT_TRUE(IChatService::Current().IsChatEnabled());
    EXPECT_THAT(Texts(*talk.MessageProvider()), ElementsAre("You do", "I do", "Good"));
}

/// People choose them, and older versions send none. One of two alone could hide the words.
TEST_F(ChatWindows, ShowWordsInTheColoursOfWhoeverSaysThem) {
    test_support::OtherPlayer bruno(game);
    ChatWidgetManager& room = OpenRoom();
    const auto inkOf = [&](const std::string& words, const engine::GameServerObject& meta) {
        bruno.Say(words, "en", 0, meta);
        Run(0.5);
        const auto labels = room.Object().GetAllInTree<engine::TextRenderer>();
        const auto isSaid = [&](const auto* label) { return label->Text() == words; };
        return (*std::ranges::find_if(labels, isSaid))->Color();
    };
    const engine::Color usual = inkOf("One", nullptr);
    EXPECT_EQ(inkOf("Two", {{"color_text", "#FFFF00"}}), usual);
    EXPECT_EQ(inkOf("Three", {{"color_text", "#FFFF00"}, {"color_bg", "#000080"}}), engine::Color::Hex(0xFFFF00));
}

TEST_F(ChatWindows, LetThePlayerPutOnAColourAndTakeItOff) {
    constexpr std::int32_t Cherry = 81, Mint = 82;
    test_support::OtherPlayer bruno(game);
    game.backend.Goods().Grant(*game.backend.Players().FindByAccount(Me()), {Cherry});
    ChatWidgetManager& room = OpenRoom();
    const auto press = [&](Button& button) {
        button.OnTouched(button);
        Run(0.5);
    };
    const auto openList = [&] {
        press(*room.GetChildButton("ButtonSettings"));
        for (const auto* const label : room.Object().FindChild("Settings/Options")->GetAllInTree<LocalizedLabel>())
            if (label->GetLocalKey() == "chat.settings.changecolor") press(*label->Object().Parent()->Get<Button>());
    };
    const auto find = [&](const std::string& color) -> const ChatChoice* {
        for (const auto* const row : room.Object().GetAllInTree<ChatChoicePooledElement>())
            if (row->Data() && row->Data()->Label == color) return row->Data();
        return nullptr;
    };
    const auto choose = [&](const std::string& color) {
        openList();
        ASSERT_TRUE(find(color)) << color;
        find(color)->OnChosen();
    };
    const auto said = [&] {
        Run(0.5);
        Write(room, "How do I look?");
        bruno.Listen();
        const auto* const meta = bruno.heard.back().Find<engine::GameServerObject>("meta");
        return meta ? meta->GetString("color_text") : "";
    };
    const std::string usual = said();
    choose("Cherry");
    const std::string red = said();
    EXPECT_NE(red, usual);
    choose(ILocales::Current().Get("chat.settings.usualcolor"));
    EXPECT_EQ(said(), usual);
    choose("Cherry");
    Run(1);
    const auto loaded = ChatSettings::LoadColorPresets();
    ASSERT_TRUE(game.Until([&] { return loaded.IsDone(); }));
    EXPECT_EQ(said(), red) << "the backend knows which one is in use";
    game.backend.Faults().Set("*/equipmentType*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 500});
    const auto failed = ChatSettings::LoadColorPresets();
    ASSERT_TRUE(game.Until([&] { return failed.IsDone(); }));
    EXPECT_FALSE(failed.Result());
    EXPECT_EQ(said(), red) << "it is still theirs when the backend doesn't answer";
    game.backend.Faults().Clear();

    openList();
    EXPECT_FALSE(find("Mint"));
    game.backend.Goods().Grant(*game.backend.Players().FindByAccount(Me()), {Mint});
    EXPECT_TRUE(game.Until([&] { return find("Mint") != nullptr; })) << "bought while the list was open";
}

TEST_F(ChatWindows, LightTheButtonOfTheOpenPanel) {
    ChatWidgetManager& room = OpenRoom();
    const auto litAfter = [&](const char* name) {
        Button& button = *room.GetChildButton(name);
        button.OnTouched(button);
        Run(0.1);
        std::string lit;
        for (const auto* const look : room.Object().GetAllInTree<ChatPanelButtonState>())
            if (look->IsPressed()) lit += look->Object().Name();
        return lit;
    };
    for (const char* const name : {"ButtonStickers", "ButtonPhrases", "ButtonSettings", "ButtonPeople"})
        EXPECT_EQ(litAfter(name), name);
    EXPECT_EQ(litAfter("ButtonPeople"), "");
}

/// Whoever answers in the room is among those who are there, and shows where they are from.
TEST_F(ChatWindows, CountTheGuestsWhoTalk) {
    ChatWidgetManager& room = OpenRoom();
    const auto people = [&] { return room.GetChildLabel("People")->Text(); };
    EXPECT_EQ(people(), "You’re the only one here");
    game.server.Options().hasTalkativeGuests = true;
    Run(1);
    EXPECT_EQ(people(), "3 people are here");
    const auto isFlag = [](const auto* picture) { return picture->Object().Name() == "Flag"; };
    const auto showsFlag = [&] {
        return std::ranges::any_of(room.Object().GetAllInTree<engine::SpriteRenderer>(), isFlag);
    };
    for (int i = 0; i < 10 && !showsFlag(); ++i) Write(room, "Hello"), Run(3);
    EXPECT_TRUE(showsFlag());
}

TEST_F(ChatWindows, LeaveOutWhatTheServerHasSwitchedOff) {
    struct AllFeatures : Settings::FeatureService {
        bool IsEnabled(const std::string&) override { return true; }
    };
    IOC::ActiveContainer::Inject<Settings::IFeatureService>(std::make_shared<AllFeatures>());
    test_support::OtherPlayer bruno(game);
    ChatWidgetManager& room = OpenRoom();
    const Button* const people = room.GetChildButton("ButtonPeople");
    EXPECT_FALSE(people && people->IsActive());
    for (int i = 1; i <= 9; ++i) bruno.Say(std::to_string(i)), Run(0.3);
    EXPECT_THAT(Seen(ListOf(room)), ElementsAre("3", "4", "5", "6", "7", "8", "9")) << "they can't be scrolled";
}

TEST_F(ChatWindows, ReportWhoeverBehavesBadly) {
    const ReportedLines lines{{7, "Ana", "Hi"}, {9, "Bo", "You fool"}, {7, "Ana", "Stop it"}};
    const auto complain = [&](std::size_t length) {
        if (!Node::IsPopupOpen<PopupReportChat>()) PopupReportChat::Open(lines);
        Run(2);
        auto& popup = *Node::FindPopup<PopupReportChat>();
        popup.Object().GetAllInTree<InputField>().front()->SetText(std::string(length, 'x'));
        popup.GetChildButton("ButtonYes")->OnTouched(*popup.GetChildButton("ButtonYes"));
        Run(1);
        Node::ClosePopup<PopupError>();
        Run(1);
    };
    complain(0);
    complain(181);
    EXPECT_THAT(Talks().reports, IsEmpty());
    complain(180);
    ASSERT_THAT(Talks().reports, SizeIs(1));
    EXPECT_EQ(Talks().reports[0].complaint, std::string(180, 'x'));
    EXPECT_EQ(Talks().reports[0].talk,
              "Ana:Hi\nBo:You fool\nAna:Stop it\n\n----------------------------\n\nAna=7\nBo=9\n");
    EXPECT_FALSE(Node::IsPopupOpen<PopupReportChat>());
}

}  // namespace
}  // namespace KestrowLib
