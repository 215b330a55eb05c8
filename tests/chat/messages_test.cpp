#include <gmock/gmock.h>

#include "client/features/chat/messages/chat_client.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/messages/player_words.h"
#include "client/features/chat/settings/chat_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/shell/neighbours/i_friends.h"
#include "sandbox/chat/talks.h"
#include "tests/chat/other_player.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
namespace {

using engine::GameServerArray;
using engine::GameServerObject;
using testing::ElementsAre;
using testing::IsEmpty;

/// As the server sends it.
GameServerObject Message(const std::string& text, const GameServerObject& meta = nullptr, std::int64_t sender = 9) {
    GameServerObject message{{"d", GameServerArray::Of(text, "en", nullptr, 3,
                                                       GameServerArray::Of(nullptr, "Bo", nullptr, nullptr, nullptr,
                                                                           nullptr, sender, "es"))}};
    if (meta) message.Put("meta", meta);
    return message;
}

TEST(ChatMessages, AreReadAsTheyCome) {
    test_support::TestApplication app;
    const auto plain = ChatMessageItemFactory::Create(Message("  Hello  "));
    EXPECT_EQ(plain->Text(), "Hello");
    EXPECT_EQ(plain->GetMessageType(), MessageType::User);
    const auto& data = plain->ChatMessageItemData();
    EXPECT_TRUE(data.IsLobbyMessage && data.Meta.TranslatedFromSender && data.Meta.Room.empty());
    EXPECT_EQ(data.TimeStamp, -1);
    EXPECT_EQ(data.SenderName, "Bo");
    EXPECT_FALSE(plain->IsSenderSelf()) << "nobody has logged in";

    EXPECT_FALSE(ChatMessageItemFactory::Create(Message("You have won!", {{"type", "System"}})));
    EXPECT_FALSE(ChatMessageItemFactory::Create(GameServerObject{{"d", GameServerArray::Of("Hi", "en")}}));
    EXPECT_FALSE(ChatMessageItemFactory::Create(GameServerObject()));

    const std::pair<const char*, const char*> stickers[] = {{"stickers/default/laugh", "stickers/default/laugh"},
                                                            {"http://elsewhere.example/a.png", ""},
                                                            {"www.elsewhere.example/a.png", ""},
                                                            {"//elsewhere.example/a.png", ""},
                                                            {"stickers/../../private/face", ""},
                                                            {"stickers/%2e%2e/face", ""}};
    for (const auto& [address, picture] : stickers) {
        const auto item = ChatMessageItemFactory::Create(Message("Bo", {{"type", "Sticker"}, {"url", address}}));
        EXPECT_EQ(item->GetMessageType(), MessageType::Sticker);
        EXPECT_EQ(item->StickerUrl(), picture) << address;
    }
    EXPECT_EQ(ChatMessageItemFactory::Create(Message("Bo", {{"type", "sticker"}, {"url", "a/b"}}))->StickerUrl(), "");
}

TEST(ChatMessages, StayInTheirLine) {
    std::string tower = "e";
    for (int i = 0; i < 60; ++i) tower += "\u0301";
    const std::pair<std::string, std::string> cases[] = {
        {"one\ntwo\r\nthree\tfour", "one two three four"},
        {"\u202Eevil\u202C name", "evil name"},
        {"<b>bold</b>", "<b>bold</b>"},
        {"family 👨‍👩‍👧‍👦!", "family 👨‍👩‍👧‍👦!"},
        {tower + "!", "e\u0301\u0301\u0301\u0301!"},
        {" \n ", ""},
    };
    for (const auto& [written, shown] : cases) EXPECT_EQ(CleanWords(written), shown);
    EXPECT_EQ(CleanWords(std::string(5000, 'a')).size(), 1000u);
}

class Chatting : public testing::Test, public virtual engine::Tracked {
protected:
    Chatting() {
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        EXPECT_TRUE(game.Until([] { return IChatService::Current().ChatSubscribed(); }));
        manager().OnChatMessageReceived.AddListener(
            {*this, [this](const ChatMessageItemPtr& item) { read.push_back(item->Text()); }});
    }
    static ChatMessageManager& manager() { return ChatMessageManager::Current(); }
    std::int64_t Me() const { return IGameClient::Current().GetPlayerKestrowId(); }
    void Run(double seconds) { game.Run(seconds); }

    test_support::StartedGame game;
    std::vector<std::string> read;
};

TEST_F(Chatting, ShowsStickersFromElsewhereThatTheGameOffers) {
    const std::string address = "https://pictures.example/smile.png";
    const auto picture = [&] {
        return ChatMessageItemFactory::Create(Message("Bo", {{"type", "Sticker"}, {"url", address}}))->StickerUrl();
    };
    EXPECT_EQ(picture(), "");
    Settings::DefaultGameServerSettings::Instance()->Configuration.Chat.StickerPacks.back().Sprites.push_back(address);
    EXPECT_EQ(picture(), address);
}

TEST_F(Chatting, ReachesThoseWhomItIsFor) {
    test_support::OtherPlayer bruno(game), carla(game, "carla");
    manager().FormatAndSendUserMessage("For all");
    bruno.Say("Only you", "ar", Me());
    bruno.Say("Nobody knows this language", "ar");
    bruno.Say("Chat.Phrase.Hello", "ar", 0,
              {{"type", "Instant"}, {"locale_key", "Chat.Phrase.Hello"}, {"translated_from_sender", false}});
    EXPECT_THAT(read, ElementsAre("For all", "Only you", "Hello!")) << "friends may speak any language";

    manager().StartPrivateChat(bruno.Account(), "bruno");
    manager().FormatAndSendUserMessage("Between us", bruno.Account());
    manager().FormatAndSendUserMessage("For all again");
    bruno.Say("Answer", "en", Me());
    carla.Say("I'm Carla");
    EXPECT_EQ(carla.heard.size(), 5u) << "the room's words and her own, whoever talks to whom";
    EXPECT_THAT(std::vector(read.begin() + 3, read.end()),
                ElementsAre("Between us", "For all again", "Answer", "I'm Carla"));
}

TEST_F(Chatting, LetsOthersAddToWhatThePlayerSends) {
    std::vector<std::string> phrases, rooms;
    manager().OnChatInstantMessageSentDelegate = {*this, [&](const std::string& key) { phrases.push_back(key); }};
    manager().OnCreateMetaForUserMessageDelegate = {*this, [](const engine::Table& meta) {
                                                        engine::Table changed = meta;
                                                        changed.Set("room", "Garden");
                                                        return changed;
                                                    }};
    manager().OnChatMessageReceived.AddListener(
        {*this, [&](const ChatMessageItemPtr& item) { rooms.push_back(item->ChatMessageItemData().Meta.Room); }});
    manager().FormatAndSendUserMessage("Hi");
    manager().FormatAndSendInstantMessage("Chat.Phrase.Hello", true);
    Run(0.5);
    EXPECT_THAT(phrases, ElementsAre("Chat.Phrase.Hello"));
    EXPECT_THAT(rooms, ElementsAre("Garden", "Garden"));
}

TEST_F(Chatting, SaysNothingOfTheBlocked) {
    struct Friends : IFriends {
        bool IsBlocked(std::int64_t account) const override { return account == blocked; }
        std::int64_t blocked = 0;
    } friends;
    test_support::OtherPlayer bruno(game), carla(game, "carla");
    IFriends::SetCurrent(&friends);
    friends.blocked = bruno.Account();
    ChatConversations talks;
    manager().OnChatConversationReceived.AddListener({*this, [&](const ChatConversations& all) { talks = all; }});
    bruno.Say("Hey");
    bruno.Say("Answer me!", "en", Me());
    carla.Say("Hello", "en", Me());
    EXPECT_THAT(read, ElementsAre("Hello"));
    manager().RequestPrivateChat();
    Run(0.5);
    ASSERT_EQ(talks.size(), 1u);
    EXPECT_EQ(talks[0]->UserNickName, "carla");
    EXPECT_EQ(talks[0]->LastMessage, "Hello");
    carla.Say("carla", "en", Me(), {{"type", "Sticker"}, {"pack", "default"}, {"url", "stickers/default/laugh"}});
    manager().RequestPrivateChat();
    Run(0.5);
    EXPECT_EQ(talks[0]->LastMessage, "carla sent a sticker");
}

TEST_F(Chatting, AsksForThePastOnce) {
    std::vector<std::pair<std::size_t, bool>> pages;
    std::int64_t oldest = 0, newest = 0;
    manager().OnChatConversationItemsReceived.AddListener({*this, [&](const ChatHistoryPage& page) {
                                                               pages.emplace_back(page.Items.size(), page.Backward);
                                                               oldest =
                                                                   page.Items.front()->ChatMessageItemData().TimeStamp;
                                                               newest =
                                                                   page.Items.back()->ChatMessageItemData().TimeStamp;
                                                           }});
    constexpr std::int64_t Ada = 900'001;
    const auto ask = [&](int limit, std::int64_t from, std::int64_t until) {
        manager().RequestPrivateChatHistory(Ada, limit, from, until, true);
        const bool isKept = !pages.empty();
        Run(0.2);
        EXPECT_FALSE(pages.empty());
        pages.clear();
        return isKept;
    };
    auto& said = game.server.Talks().Between(Me(), Ada);
    for (int i = 1; i <= 45; ++i) said.push_back({Ada, i * 1'000, "Line " + std::to_string(i)});
    EXPECT_FALSE(ask(20, -1, -1));
    const std::int64_t last = newest;
    EXPECT_FALSE(ask(5, -1, oldest));
    const std::int64_t first = oldest;
    EXPECT_TRUE(ask(20, -1, -1));
    EXPECT_EQ(newest, last);
    EXPECT_TRUE(ask(5, -1, oldest));
    EXPECT_EQ(oldest, first);
    EXPECT_TRUE(ask(5, oldest, -1));
    EXPECT_GT(oldest, first);
}

}  // namespace
}  // namespace KestrowLib
