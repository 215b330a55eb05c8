#include <gmock/gmock.h>

#include "client/base/core/behaviour/localized_label.h"
#include "client/base/core/neighbours/i_popups.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/messages/public_talk.h"
#include "client/features/chat/older_box/instant_chat_messages.h"
#include "client/features/chat/older_box/instant_chat_panel.h"
#include "client/features/chat/older_box/widget_button_chat.h"
#include "client/features/chat/older_box/widget_chat.h"
#include "client/features/chat/panels/report_popups.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/features/chat/windows/chat_popups.h"
#include "client/features/community/friends/friend_list_manager.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
#include "engine/input/screen_keyboard.h"
#include "engine/render/text_renderer.h"
#include "sandbox/chat/talks.h"
#include "tests/chat/other_player.h"
#include "tests/support/drawn_game.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using Model::Twitter::TwitterStatus;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

// What the house has written elsewhere

GameServerObject Media(const std::string& type, const std::vector<std::int32_t>& widths) {
    GameServerArray sizes;
    for (const std::int32_t width : widths) sizes.Add(GameServerObject{{"width", width}, {"height", width / 2}});
    return {{"text", "pic/1"}, {"type", type}, {"mediaURLHttps", "https://example.com/1"}, {"sizes", sizes}};
}

TwitterStatus Status(const GameServerArray& media, const GameServerArray& links) {
    return TwitterStatus::CreateOrEmpty(
        GameServerObject{{"text", " Look: pic/1 and short/2 "}, {"mediaEntities", media}, {"urlEntities", links}});
}

TEST(News, ShowTheirFirstPicture) {
    const GameServerObject page{
        {"text", "short/2"}, {"expandedURL", "https://example.com/page"}, {"displayURL", "page"}};
    const GameServerObject image{
        {"text", "short/2"}, {"expandedURL", "https://example.com/A.PNG"}, {"displayURL", "a"}};
    const GameServerObject nothing{{"text", ""}};

    const auto both =
        Status(GameServerArray::Of(nothing, Media("photo", {150, 340, 600, 1024})), GameServerArray::Of(page));
    EXPECT_EQ(both.GetText(), "Look:  and page...");
    auto& photo = dynamic_cast<Model::Twitter::TwitterMediaEntity&>(*both.GetFirstValidEntity());
    EXPECT_EQ(photo.GetRemoteResource(), "https://example.com/1:medium");
    EXPECT_TRUE(photo.CalcBestSize(500));
    EXPECT_EQ(photo.BestSize->Width, 600);
    EXPECT_TRUE(photo.CalcBestSize(245)) << "as near as the larger one";
    EXPECT_EQ(photo.GetRemoteResource(), "https://example.com/1:thumb");

    EXPECT_FALSE(Status(GameServerArray::Of(Media("video", {})), GameServerArray::Of(page)).GetFirstValidEntity());
    const auto link = Status(GameServerArray::Of(Media("video", {})), GameServerArray::Of(image)).GetFirstValidEntity();
    ASSERT_TRUE(link);
    EXPECT_EQ(link->GetRemoteResource(), "https://example.com/A.PNG");
}

// The box

class OlderBox : public testing::Test {
protected:
    OlderBox() {
        game.ChooseOlderLobby();
        game.ChooseOlderTable();
        game.Start();
        game.ComesToLobby();
        Run(1);
    }
    void Run(double seconds) { game.Run(seconds); }
    void SitDown() {
        game.SitDown("FOUR");
        ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderGameScene"); }, 30));
        Run(5);
    }
    template <class Widget>
    Widget& Find() {
        return *game.app->Scenes().FindAll<Widget>().front();
    }
    /// What the server says to the player, with a sender or without.
    void Tell(const std::string& text, const GameServerArray& sender, const char* zone = "LOBBY") {
        const auto* const me = game.server.People().Find(IGameClient::Current().GetPlayerKestrowId());
        game.server.Tell(*me, "lobby.message", {{"d", GameServerArray::Of(text, "en", 0, 0, sender)}, {"z", zone}});
        Run(1);
    }
    static std::vector<std::string> Lines(WidgetChat& box) {
        std::vector<std::string> lines;
        const ChatMessageListProvider& messages = box.Messages();
        for (int i = 0; i < messages.Count(); ++i) lines.push_back(messages[i]->Text());
        return lines;
    }

    test_support::StartedGame game;
};

TEST_F(OlderBox, HearsEverybodyAndTheHouse) {
    WidgetChat& box = Find<WidgetChat>();
    EXPECT_EQ(box.UnreadMessages(), 1) << "something that the game says now and then";
    box.ClearCachedMessages();
    test_support::OtherPlayer bruno(game);
    bruno.Say("Hello");
    bruno.Say("[IC]:hello");
    bruno.Say("Only you", "en", IGameClient::Current().GetPlayerKestrowId());
    game.server.Talks().TellNews();
    Run(1);
    EXPECT_THAT(Lines(box), ElementsAre("Hello", "Tonight we play for double coins! a picture..."));
    EXPECT_EQ(box.UnreadMessages(), 3);

    for (const char* const text : {"One", "Two", "Three"}) box.QueueNewMessage(LoggedChatMessage::Announcement(text));
    Run(1);
    EXPECT_EQ(Lines(box).back(), "One");
    Run(5);
    EXPECT_EQ(Lines(box).back(), "Two") << "one after the other";

    box.RequestToggleFullChat();
    Run(1);
    EXPECT_TRUE(box.IsChatUnrolled());
    EXPECT_EQ(box.UnreadMessages(), 0);
    auto& field = *box.Object().GetAllInTree<InputField>().front();
    field.SetText("I'm here");
    field.Submit();
    bruno.Listen();
    EXPECT_EQ(bruno.heard.size(), 4u) << "the guest may speak";
    EXPECT_THAT(Lines(box), Contains("I'm here"));

    auto& network = game.server.Network();
    network.Cut(*network.FindUser(IGameClient::Current().MySelf()->name));
    ASSERT_TRUE(game.Until([this] { return !game.IsConnected(); }));
    field.SetText("Anybody else?");
    field.Submit();
    game.app.Step(2);
    EXPECT_EQ(field.GetText(), "Anybody else?") << "nobody has heard it";
    ASSERT_TRUE(game.ComesBack());
    WidgetContainer::OfferBackButton();
    Run(1);
    EXPECT_FALSE(box.IsChatUnrolled());
}

TEST_F(OlderBox, GivesBackWordsThatWereLostWithTheLine) {
    WidgetChat& box = Find<WidgetChat>();
    box.RequestToggleFullChat();
    for (int i = 0; i < 10; ++i) ChatMessageManager::Current().FormatAndSendUserMessage("Hello");
    Run(1);  // the server doesn't listen for a while
    auto& field = *box.Object().GetAllInTree<InputField>().front();
    field.SetText("Who plays?");
    field.Submit();
    Run(1);
    EXPECT_EQ(field.GetText(), "");
    auto& faults = game.server.Network().faults;
    faults.isStalled = true;
    Run(12);
    faults.isStalled = false;
    ASSERT_TRUE(game.ComesBack());
    Run(1);
    EXPECT_EQ(field.GetText(), "Who plays?");
}

TEST_F(OlderBox, KeepsMoreForComplaintsThanItShows) {
    WidgetChat& box = Find<WidgetChat>();
    const auto edge = [&] { return box.Object().FindChild("Edge/Line"); };
    test_support::OtherPlayer bruno(game), carla(game, "carla");
    bruno.Say("You fool", "ar");
    carla.Say("Stop it");
    box.RequestToggleFullChat();
    Run(1);
    carla.Say("Please");
    Run(1);
    EXPECT_FALSE(edge()->IsActive());
    box.RequestToggleFullChat();
    Run(1);
    EXPECT_TRUE(edge()->IsActive()) << "what was said last waits for the chat to be rolled up";

    FriendListManager::Get().HandleBlockFriend(bruno.Account(), true);
    Run(2);
    EXPECT_THAT(Lines(box), Not(Contains("You fool")));
    const auto reported = [&] {
        std::vector<std::string> lines;
        for (const auto& line : ReadLines({box.QueuedMessages().begin(), box.QueuedMessages().end()}))
            lines.push_back(line.message);
        return lines;
    };
    EXPECT_THAT(reported(), ElementsAre("You fool", "Stop it", "Please"));
    for (int i = 1; i <= 60; ++i) carla.Say("Line " + std::to_string(i)), Run(0.4);
    EXPECT_EQ(Lines(box).size(), 20u);
    EXPECT_EQ(Lines(box).back(), "Line 60");
    EXPECT_EQ(reported().size(), 50u);
    IChatService::Current().ForgetPlayer();
    EXPECT_TRUE(Lines(box).empty() && reported().empty() && !edge()->IsActive()) << "somebody else plays";
}

/// The room's chat leaves out other languages, and people talk on while the player reads the rules.
TEST_F(OlderBox, ReportsAllThatWasReadUntilThePlayerComplains) {
    const auto press = [this](Button* button) {
        button->OnTouched(*button);
        Run(1);
    };
    const auto reported = [this] {
        auto& report = *Node::FindPopup<PopupReportChat>();
        const std::string lines = report.GetChildLabel("LabelMessages")->Text();
        report.Close();
        Run(1);
        return lines;
    };
    test_support::OtherPlayer bruno(game);
    bruno.Say("You fool", "ar");
    press(Find<WidgetChat>().GetChildButton("ReportButton"));
    bruno.Say("Yes, you");
    press(Node::FindPopup<PopupRules>()->GetChildButton("ButtonReport"));
    EXPECT_EQ(reported(), "bruno: You fool\nbruno: Yes, you\n");

    const auto complainInRoom = [&] {
        IPopups::Current().Open({.popup = "PopupRoomChat"});
        Run(1);
        press(Node::FindPopup<PopupRoomChat>()->GetChildButton("ButtonSettings"));
        for (const auto* const option : game.app->Scenes().FindAll<LocalizedLabel>())
            if (option->GetLocalKey() == "chat.settings.report") press(option->Object().Parent()->Get<Button>());
    };
    complainInRoom();
    EXPECT_EQ(reported(), "bruno: You fool\nbruno: Yes, you\n");

    SitDown();
    IGameServerClient::Current().SendRequest("room.lobby", GameServerObject{{"notPlaying", false}});
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }, 30));
    bruno.Say("Still here?");
    complainInRoom();
    EXPECT_EQ(reported(), "bruno: Yes, you\nbruno: Still here?\n") << "the box is new, the room's chat isn't";
}

TEST_F(OlderBox, LeavesWhoReadsFurtherUpInPeace) {
    WidgetChat& box = Find<WidgetChat>();
    for (int i = 1; i <= 19; ++i) box.AddNewMessage(LoggedChatMessage::Announcement("Line " + std::to_string(i)));
    box.RequestToggleFullChat();
    Run(2);
    auto& list = *box.Object().GetAllInTree<ChatMessagePooledList>().front();
    EXPECT_TRUE(list.IsShowingLastMessages());
    list.SetScrollPosition(0.6f, UITypes::Axis2D::Y);
    Run(0.5);
    const auto place = [&] {
        for (const auto* const text : list.Object().GetAllInTree<engine::TextRenderer>())
            if (text->Text() == "Line 10") return text->Transform().Position().y;
        return 0.f;
    };
    const float before = place();
    ASSERT_NE(before, 0);
    for (const char* const text : {"A new one", "Another one", "One more"}) {
        box.AddNewMessage(LoggedChatMessage::Announcement(text));
        Run(0.5);
        EXPECT_EQ(place(), before) << text;
    }
}

TEST_F(OlderBox, ShowsOnlyWhatIsMeantForThisPlayer) {
    WidgetChat& box = Find<WidgetChat>();
    box.ClearCachedMessages();
    test_support::OtherPlayer bruno(game);
    FriendListManager::Get().HandleBlockFriend(bruno.Account(), true);
    Run(2);
    box.QueueNewMessage(ChatMessageItemFactory::CreateUser(bruno.Account(), "bruno", "From somebody blocked"));
    const auto line = [](const char* text, DeviceType device) {
        GenericSystemMessage message;
        message.Message = text;
        const auto made = std::make_shared<LoggedChatMessage>(message, "", ChatMessageItem::WebPictures());
        made->Device = device;
        return made;
    };
    const DeviceType here = ProjectSettings::Device();
    box.AddNewMessage(line("For this device", here));
    box.AddNewMessage(line("For others", here == DeviceType::Ios ? DeviceType::Android : DeviceType::Ios));
    box.OnCheckValidMessage.push_back({box, [](const ChatMessageItem& item, const std::string& locale) {
                                           return locale != "en" || item.Text() != "Refused";
                                       }});
    int updates = 0;
    box.OnMessagesUpdated.AddListener({box, [&updates](WidgetChat&) { ++updates; }});
    box.QueueNewMessage(line("Refused", here));
    const int unread = box.UnreadMessages();
    const auto quiet = line("Quiet", DeviceType::Unsupported);
    quiet->HideFlagNotification = true;
    box.QueueNewMessage(quiet);
    Run(1);
    EXPECT_THAT(Lines(box), ElementsAre("For this device", "Quiet"));
    EXPECT_EQ(box.UnreadMessages(), unread + 1) << "the quiet one doesn't count";
    EXPECT_EQ(updates, 2);
}

TEST_F(OlderBox, HidesMinigamesNoLongerThanItIsThere) {
    const auto& minigames = SceneMutexes::Current().MiniGame;
    Find<WidgetChat>().RequestToggleFullChat();
    Run(1);
    EXPECT_FALSE(minigames.IsOpen());
    Traveler::TravelToScene(TravelConfig::Default("OlderLobbyScene"));
    ASSERT_TRUE(game.Until([] { return !Traveler::IsTraveling(); }));
    EXPECT_TRUE(minigames.IsOpen());
}

TEST_F(OlderBox, OpensAtItsPlaceAfterItWasClosedWithTheKeyboard) {
    WidgetChat& box = Find<WidgetChat>();
    const auto toggle = [&] {
        box.RequestToggleFullChat();
        Run(1);
        return box.Object().FindChild("Window")->Transform().Position().y;
    };
    const float place = toggle();
    box.Object().GetAllInTree<InputField>().front()->ShowKeyboard();
    game.app->Get<engine::ScreenKeyboard>().SetHeight(500);
    Run(1);
    EXPECT_GT(box.Object().FindChild("Window")->Transform().Position().y, place);
    toggle();
    EXPECT_EQ(toggle(), place);
}

TEST_F(OlderBox, OpensAndClosesAlsoWhileEverybodyTalks) {
    WidgetChat& box = Find<WidgetChat>();
    const auto& window = *box.Object().FindChild("Window");
    for (const bool opens : {true, false}) {
        box.RequestToggleFullChat();
        for (int i = 0; i < 8; ++i) {
            box.AddNewMessage(LoggedChatMessage::Announcement("Line"));
            Run(0.25);
        }
        EXPECT_EQ(window.IsActive(), opens);
    }
}

TEST_F(OlderBox, LeadsToTheRoomsChatAtTheTable) {
    SitDown();
    const auto& dot = *Find<WidgetButtonChat>().Object().FindChild("Dot");
    EXPECT_FALSE(dot.IsActive());
    Tell("Hello", GameServerArray::Of(nullptr, "Carla", 0, 0, 0, 0, std::int64_t(4711)), "GAME");
    EXPECT_TRUE(dot.IsActive()) << "somebody has said something";
    ChatSettings::SetFullScreen(true);
    ASSERT_TRUE(game.Tap("ButtonChat"));
    Run(1);
    ASSERT_TRUE(IPopups::Current().IsOpen("PopupRoomChat"));
    EXPECT_FALSE(dot.IsActive());
    EXPECT_FALSE(ChatSettings::FullScreen()) << "the match stays in sight";

    IGameServerClient::Current().SendRequest("room.lobby", GameServerObject{{"notPlaying", false}});
    ASSERT_TRUE(game.Until([this] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }, 30));
    SitDown();
    EXPECT_EQ(PublicTalk::Current().HereAndNow()->Count(), 0) << "the next table has its own talk";
}

TEST_F(OlderBox, LetsPhrasesFlyAtTheTable) {
    SitDown();
    auto& panel = Find<InstantChatPanelWidget>();
    panel.ShowPanel();
    const auto* const label = panel.GetChildButton("Phrase")->Object().GetAllInTree<engine::TextRenderer>().front();
    EXPECT_EQ(label->Text(), "Hello!") << "in the language of whoever reads it";
    Button& phrase = *panel.GetChildButton("Phrase");
    for (int tap = 0; tap < 2; ++tap) phrase.OnTouched(phrase);
    Run(1);
    EXPECT_FALSE(panel.IsVisible());
    const auto flying = [this] { return game.app->Scenes().FindAll<InstantChatMessageWidget>().size(); };
    EXPECT_EQ(flying(), 1u) << "also for a double tap";
    EXPECT_EQ(PublicTalk::Current().HereAndNow()->Count(), 0) << "no other chat knows what it means";
    EXPECT_TRUE(game.Until([&] { return flying() == 0; }, 20));

    WidgetChat& box = Find<WidgetChat>();
    box.ClearCachedMessages();
    Tell("[ic]:hello", nullptr, "GAME");
    EXPECT_EQ(flying(), 1u) << "the house may send one, too";
    Tell("[ic]:thanks", nullptr, "GAME");
    std::vector<int> orders;
    for (const auto* const phrase : game.app->Scenes().FindAll<InstantChatMessageWidget>())
        orders.push_back(phrase->Object().GetAllInTree<engine::Renderer>(true).front()->SortingOrder());
    EXPECT_THAT(orders, ElementsAre(0, 5)) << "the newest in front, with all its parts";
    EXPECT_TRUE(game.Until([&] { return flying() == 0; }, 20));
    game.backend.Faults().Set("*avatar*", {.kind = sandbox::CallMishap::Kind::Refused, .status = 404});
    Tell("[ic]:hello", GameServerArray::Of(nullptr, "Carla", 0, 0, 0, 0, std::int64_t(4711)), "GAME");
    EXPECT_EQ(flying(), 1u);
    EXPECT_TRUE(game.Until([&] { return flying() == 0; }, 20)) << "also without the face of whoever says it";
    Tell("The lobby is being cleaned", nullptr);
    Tell("The table is being cleaned", nullptr, "GAME");
    Tell("Nobody says this", GameServerArray::Of(nullptr, ""), "GAME");
    EXPECT_THAT(Lines(box), ElementsAre("The table is being cleaned", "Nobody says this"));
}

TEST(OlderLine, OpensTheChatAndAtTheFaceTheCardOfWhoeverSpeaks) {
    test_support::DrawnGame game(360, 640, "en-GB");
    game.ChooseOlderLobby();
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }));
    WidgetChat& box = *game.app->Scenes().FindFirst<WidgetChat>();
    const auto touch = [&](const char* part) {
        game.Run(1);
        game.Touch(*box.Object().FindChild("Edge/Line/Message")->FindChild(part));
        game.Run(1);
    };
    test_support::OtherPlayer bruno(game);
    bruno.Say("Hello");
    touch("user_other/Face");
    EXPECT_TRUE(IPopups::Current().IsOpen("PopupUserProfile"));
    EXPECT_FALSE(box.IsChatUnrolled());
    IPopups::Current().Close("PopupUserProfile");
    for (const char* const words : {"user_other/Bg", "system_default/Bg"}) {
        touch(words);
        EXPECT_TRUE(box.IsChatUnrolled()) << words;
        box.RequestToggleFullChat();
        box.AddNewMessage(LoggedChatMessage::Announcement("The lobby is being cleaned"));
    }
}

}  // namespace
}  // namespace KestrowLib
