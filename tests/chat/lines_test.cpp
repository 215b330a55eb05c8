#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_chat_service.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/features/chat/windows/chat_widget_manager.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/rect_transform.h"
#include "tests/chat/other_player.h"

namespace KestrowLib {
namespace {

/// A scene that has the room's chat always in it: closed, with the last line in its bar.
class ChatLines : public testing::Test {
protected:
    ChatLines() {
        game.Start();
        game.ComesToLobby();
        const auto original = game.app->Assets().Load<const engine::SceneObject>("templates/chats/room_chat");
        chat = IOC::ActiveContainer::Instantiate(original.get()).Get<ChatWidgetManager>();
        game.Run(0.5);
    }
    /// The words that can be seen below that object.
    std::vector<std::string> Words(const char* path) const {
        std::vector<std::string> words;
        for (const auto* const label : chat->Object().FindChild(path)->GetAllInTree<engine::TextRenderer>())
            if (label->Object().IsActiveInHierarchy()) words.push_back(label->Text());
        return words;
    }
    engine::SceneObject& Look(const std::string& name) const {
        for (const auto* const row : chat->Object().GetAllInTree<ChatMessagePooledElement>())
            if (auto* const look = row->Object().FindChild(name); look && look->IsActiveInHierarchy()) return *look;
        throw std::runtime_error("no line looks like " + name);
    }

    test_support::StartedGame game;
    engine::Ref<ChatWidgetManager> chat;
};

TEST_F(ChatLines, ShowTheLastOneWhileTheChatIsClosed) {
    using testing::ElementsAre;
    test_support::OtherPlayer bruno(game);
    EXPECT_TRUE(chat->Object().FindChild("Bar/TextField")->IsActive());
    bruno.Say("Hello");
    bruno.Say("bruno", "en", 0, {{"type", "Sticker"}, {"pack", "default"}, {"url", "stickers/default/wow"}});
    EXPECT_THAT(Words("Bar/Preview"), ElementsAre("bruno", "bruno sent a sticker"));
    ChatMessageManager::Current().FormatAndSendUserMessage("Nice");
    game.Run(0.3);
    EXPECT_THAT(Words("Bar/Preview"), ElementsAre("Nice"));
    chat->OpenChatDirectly();
    game.Run(0.3);
    EXPECT_THAT(Words("Bar/Preview"), ElementsAre());
    EXPECT_TRUE(chat->Object().FindChild("Bar/TextField")->IsActive());
}

TEST_F(ChatLines, OfTheGameHaveTheirColourAndAPictureBesideTheWords) {
    chat->OpenChatDirectly();
    Kestrow::SDK::Services::Chat::GenericSystemMessage message;
    message.Message = "The cup begins";
    message.TypeDecoration = "icon_info";
    message.ColorBackground = engine::Color::Hex(0x2451B8);
    const auto placeOf = [&](const char* part) {
        return static_cast<engine::RectTransform&>(Look("system_default").FindChild(part)->Transform())
            .AnchoredPosition();
    };
    IChatService::Current().OnChatSystemMessage(message);
    game.Run(0.5);
    EXPECT_EQ(Look("system_default").FindChild("Bg")->Get<engine::SpriteRenderer>()->Color(), message.ColorBackground);
    EXPECT_EQ(placeOf("Bg").x, 0);
    EXPECT_LT(placeOf("Icon").x + 20, placeOf("Message").x);

    message.UserId = IGameClient::Current().GetPlayerKestrowId();
    chat->MessageProvider()->Clear();
    IChatService::Current().OnChatSystemMessage(message);
    game.Run(0.5);
    EXPECT_GT(placeOf("Bg").x, 0) << "it is about the player";
}

/// On the gold of the special ones a dark outline would make the dark words a blot.
TEST_F(ChatLines, OnlyWinnersHaveAnOutlineAroundTheirWords) {
    chat->OpenChatDirectly();
    Kestrow::SDK::Services::Chat::GenericSystemMessage message;
    message.AnyWinnerMessage = "Salma has won";
    message.PrizeName = "5,000 coins";
    message.ColorTextBorder = engine::Color::Hex(0x33235C);
    for (const char* const look : {"system_own", "system_other", "system_default", "system_special"}) {
        SCOPED_TRACE(look);
        message.TypeSystemDataMessage = look;
        chat->MessageProvider()->Clear();
        IChatService::Current().OnChatSystemMessage(message);
        game.Run(0.5);
        const engine::TextStyle& style = Look(look).FindChild("Message")->Get<engine::TextRenderer>()->Style();
        const bool isWinner = std::string(look) == "system_own" || std::string(look) == "system_other";
        EXPECT_EQ(style.outlineWidth > 0, isWinner);
        if (isWinner) EXPECT_EQ(style.outlineColor, message.ColorTextBorder);
    }
}

}  // namespace
}  // namespace KestrowLib
