#include "client/base/core/neighbours/i_locales.h"
#include "client/match/board/messages/board_messages_manager.h"
#include "client/match/board/pawns/bonus_move_message.h"
#include "engine/text/rich_text.h"
#include "tests/board/board_test.h"
#include "tests/support/files.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::Systems::BoardMessages::IBoardMessagesService;
using MessageType = IBoardMessagesService::MessageType;

class BoardMessages : public test_support::BoardTest {
protected:
    BoardMessages() {
        RegisterTypes();
        app.AddAsset("colors/players.json", test_support::ReadFile("assets/colors/players.json"));
        app.AddAsset("templates/line.json", R"({"objects": [{"name": "Line", "components": [{"class": "TextRenderer"},
            {"class": "BoardMessage", "messageText": "."}]}]})");
        app.AddAsset("scenes/messages.json", R"({"objects": [{"name": "Messages", "components": [
            {"class": "BoardMessagesManager", "boardMessageTemplate": "templates/line", "container": ".",
             "colorDefinition": "colors/players", "amountToPool": 1, "waitTime": 2}]}]})");
        messages = app->Scenes().LoadNow("messages")->Find("Messages");
        stage.seats->players[0].NickName = "Ada";
        stage.seats->players[1].NickName = "<size=99>Bo";
        stage.seats->players[1].Position = 1;
        app.Step();
    }
    /// What is read; empty while nothing is shown.
    std::u16string Shown() const {
        const auto lines = messages->GetAllInTree<engine::TextRenderer>();
        engine::RichText text;
        if (!lines.empty()) text.Parse(lines.front()->Text());
        return text.plain;
    }

    test_support::BoardStage stage;
    Ref<SceneObject> messages;
};

// One that has to wait is about the seat that it was triggered for, whoever is on turn by then.
TEST_F(BoardMessages, AreShownOneAfterTheOther) {
    auto& service = stage.Get<IBoardMessagesService>();
    service.Trigger(MessageType::Kill, 0);
    stage.seats->currentZone = 1;
    service.Trigger(MessageType::BreakBridge, -1);
    stage.seats->currentZone = 0;
    EXPECT_EQ(Shown(), u"\u200EAda Board.Kill");
    app.Step(130);
    EXPECT_EQ(Shown(), u"\u200E<\u2060size=99>Bo Board.BreakBridge") << "names are taken as they are";
    app.Step(130);
    EXPECT_EQ(Shown(), u"");
    service.Trigger(MessageType::MaxDoubles, 3);
    EXPECT_EQ(Shown(), u"") << "nobody sits there";
}

TEST_F(BoardMessages, TellOfABonusOnlyInTheTurnThatEarnedIt) {
    auto& status = stage.Get<Domain::Providers::IStatusProvider>();
    const auto tell = [&](int zone, int lostBonus) {
        auto next = std::make_shared<Domain::Models::GameStatus>();
        next->PlayerTurnZone = zone;
        next->LastInvalidExtraMove = lostBonus;
        status.OnStatusReceived(next);
        app.Step(5);
    };
    tell(1, -1);
    const auto bonus =
        KestrowLib::IOC::ActiveContainer::CreateInstance<Domain::StateMachines::Pawns::BonusMoveMessage>();
    bonus->Show(1, MessageType::Kill, MessageType::CantMove20, 15);
    tell(0, 20);
    EXPECT_EQ(Shown(), u"") << "this is the next player's";
    tell(1, 20);
    EXPECT_EQ(Shown(), u"\u200E<\u2060size=99>Bo Board.CantMove20");
}

TEST(BoardMessage, WritesColorsWithoutRounding) { EXPECT_EQ(BoardMessage::ColorCode({1, 0.5f, 0, 0.2f}), "#FF7F00"); }

}  // namespace
}  // namespace TandrelRudivirod::Presentation
