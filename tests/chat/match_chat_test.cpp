#include <gmock/gmock.h>

#include "client/features/chat/match/instant_chat_popup.h"
#include "client/features/chat/messages/message_manager.h"
#include "client/match/ui/boxes/chat_bubble.h"
#include "client/match/ui/boxes/player_box.h"
#include "engine/render/text_renderer.h"
#include "sandbox/chat/talks.h"
#include "tests/support/started_game.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::GameServerObject;
using testing::ElementsAre;

/// A table for two, with a bot that says what the test wants.
class MatchChat : public testing::Test {
protected:
    MatchChat() {
        game.server.Options().botPace = 1;
        game.Start();
        EXPECT_TRUE(game.ComesToLobby());
        Run(1);
        game.SitDown();
        EXPECT_TRUE(game.Until([this] { return game.IsIn("GameScene") && Boxes().size() == 2; }, 20));
        Run(5);
    }
    void Run(double seconds) { game.Run(seconds); }
    /// Those that somebody sits at: the player's own first.
    std::vector<PlayerBox*> Boxes() {
        auto boxes = game.app->Scenes().FindAll<PlayerBox>();
        std::erase_if(boxes, [](const PlayerBox* box) { return box->KestrowId() == 0; });
        std::ranges::sort(boxes, {}, [](const PlayerBox* box) { return box->KestrowId(); });
        return boxes;
    }
    /// What is seen beside a box: a text, "sticker", or nothing.
    static std::string SaidAt(const PlayerBox& box) {
        const auto isSeen = [&](const char* bubble) { return box.Object().FindChild(bubble)->IsActive(); };
        if (isSeen("TextBubble/Bubble"))
            return box.Object().FindChild("TextBubble/Bubble/Text")->Get<engine::TextRenderer>()->Text();
        return isSeen("StickerBubble/Bubble") ? "sticker" : "";
    }
    void BotSays(const std::string& text, const GameServerObject& meta) {
        const auto* const me = game.server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId());
        const auto& match = *game.server.FindMatch(*me);
        game.server.Talks().Say(match, match.Bots().front(), text, meta);
    }
    static GameServerObject Sticker(const char* path) {
        return {{"type", "Sticker"}, {"pack", "default"}, {"url", path}, {"translated_from_sender", false}};
    }
    static GameServerObject Phrase(const char* key) {
        return {{"type", "Instant"}, {"locale_key", key}, {"translated_from_sender", false}};
    }

    test_support::StartedGame game;
};

TEST_F(MatchChat, ShowsWhatIsSaidBesideWhoeverSaysIt) {
    PlayerBox& me = *Boxes()[0];
    PlayerBox& bot = *Boxes()[1];
    BotSays("Chat.Phrase.Thanks", Phrase("Chat.Phrase.Thanks"));
    Run(0.3);
    EXPECT_EQ(SaidAt(bot), "Thank you!");
    EXPECT_EQ(SaidAt(me), "");
    Run(2);
    BotSays("<b>Wow</b>", {{"type", "User"}});
    Run(2);
    EXPECT_EQ(SaidAt(bot), "<b>Wow</b>") << "its time begins anew";
    BotSays("Bot", Sticker("http://elsewhere.example/a"));
    Run(0.3);
    EXPECT_EQ(SaidAt(bot), "<b>Wow</b>");
    // The first picture comes while the second one is on its way.
    BotSays("Bot", Sticker("stickers/default/wow"));
    Run(0.04);
    BotSays("Bot", Sticker("stickers/default/cry"));
    Run(1);
    EXPECT_EQ(SaidAt(bot), "sticker");
    Run(3);
    EXPECT_EQ(SaidAt(bot), "");
    BotSays("Bot", Sticker("stickers/default/missing"));
    Run(1);
    EXPECT_EQ(SaidAt(bot), "");
    BotSays("Bot", Sticker("stickers/default/wow"));
    Run(1);
    EXPECT_EQ(SaidAt(bot), "sticker");
    BotSays("Bot", Sticker("stickers/default/cry"));
    BotSays("Oh no", {{"type", "User"}});
    Run(1);
    EXPECT_EQ(SaidAt(bot), "Oh no");
    EXPECT_FALSE(bot.Object().FindChild("StickerBubble/Bubble")->IsActive()) << "its picture came too late";
    Kestrow::SDK::Services::Chat::GenericSystemMessage prize;
    prize.UserId = bot.KestrowId();
    prize.Message = "Has won 500 coins";
    KestrowLib::IChatService::Current().OnChatSystemMessage(prize);
    Run(0.3);
    EXPECT_EQ(SaidAt(bot), "Has won 500 coins") << "what the game says of somebody stands beside them";
    KestrowLib::ChatMessageItemData whisper;
    whisper.SenderId = bot.KestrowId();
    whisper.ReceiverId = me.KestrowId();
    whisper.Message = "Between us";
    KestrowLib::ChatMessageManager::Current().OnChatMessageReceived.Invoke(
        std::make_shared<KestrowLib::ChatMessageItem>(whisper));
    Run(0.3);
    EXPECT_EQ(SaidAt(bot), "Has won 500 coins") << "what two say to each other isn't for the table";
}

TEST_F(MatchChat, SendsWithTwoTaps) {
    auto& popup = *game.app->Scenes().FindFirst<Ui::Popups::InstantChatPopup>(true);
    const auto tap = [this](const std::string& object) { return game.Tap("Front/Chat/" + object); };
    EXPECT_FALSE(tap("Panel/View/Content/Phrases/Phrase")) << "there is nothing to tap while it is closed";
    for (int i = 0; i < 10; ++i) {
        ASSERT_TRUE(tap("Button"));
        if (i % 2 == 0) Run(0.4);
        ASSERT_TRUE(tap(i % 3 == 0 ? "Panel/View/Content/Stickers/Sticker" : "Panel/View/Content/Phrases/Phrase")) << i;
        Run(0.6);
        EXPECT_FALSE(popup.IsShown()) << "also when it was still on its way up";
        EXPECT_EQ(SaidAt(*Boxes()[0]), i % 3 == 0 ? "sticker" : "Hello!") << i;
    }
    tap("Button");
    Run(0.4);
    EXPECT_TRUE(tap("Beside"));
    Run(0.4);
    EXPECT_FALSE(popup.IsShown());
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
