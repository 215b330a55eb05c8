#include "client/board/messages/board_messages_manager.h"
#include "client/core/neighbours/i_locales.h"
#include "engine/culture/composite_format.h"
#include "engine/text/rich_text.h"
#include "tests/board/board_test.h"
#include "tests/support/files.h"

namespace TandrelRudivirod::Presentation {
namespace {

using Domain::Systems::BoardMessages::BoardMessageType;
using Domain::Systems::BoardMessages::IBoardMessagesService;

/// The name and the key of the text.
struct Keys : KestrowLib::ILocales {
    std::string Get(std::string_view key, const engine::ValueList& arguments) const override {
        return engine::FormatText(CI(), "{0}: " + std::string(key), arguments);
    }
};

class BoardMessages : public test_support::BoardTest {
protected:
    BoardMessages() {
        RegisterTypes();
        app.AddAsset("colors/players.json", test_support::ReadFile("assets/colors/players.json"));
        app.AddAsset("scenes/messages.json", R"({"objects": [{"name": "Plate", "active": false,
            "components": [{"class": "TextRenderer"}]}, {"name": "Messages", "components": [
            {"class": "BoardMessagesManager", "plate": "/Plate", "text": "/Plate", "colorDefinition": "colors/players",
             "waitTime": 2}]}]})");
        KestrowLib::ILocales::SetCurrent(&texts);
        plate = app->Scenes().LoadNow("messages")->Find("Plate");
        stage.seats->players[0].NickName = "Ada";
        stage.seats->players[1].NickName = "<size=99>Bo";
        app.Step();
    }
    /// Without the name's colour; empty while nothing is shown.
    std::string Shown() const {
        const std::string text = plate->Get<engine::TextRenderer>()->Text();
        return plate->IsActive() ? text.substr(text.find('>') + 1) : "";
    }

    test_support::BoardStage stage;
    Keys texts;
    Ref<SceneObject> plate;
};

TEST_F(BoardMessages, AreShownOneAfterTheOther) {
    auto& messages = stage.Get<IBoardMessagesService>();
    messages.Trigger(BoardMessageType::Kill, 0);
    messages.Trigger(BoardMessageType::ReachedHome, 0);
    EXPECT_EQ(Shown(), "Ada</color>: Board.Kill");
    app.Step(130);
    EXPECT_EQ(Shown(), "") << "it is about the seat on turn, and there is none";
    app.Step(130);
    messages.Trigger(BoardMessageType::MaxDoubles, 0);
    EXPECT_EQ(Shown(), "Ada</color>: Board.MaxDoubles");
}

TEST_F(BoardMessages, TakeNamesAsTheyAre) {
    stage.Get<IBoardMessagesService>().Trigger(BoardMessageType::BreakBridge, 1);
    engine::RichText text;
    text.Parse(plate->Get<engine::TextRenderer>()->Text());
    EXPECT_EQ(text.plain, u"<\u2060size=99>Bo: Board.BreakBridge");
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
