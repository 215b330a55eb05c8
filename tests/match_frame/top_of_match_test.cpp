#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_campaigns.h"
#include "client/match/frame/decorations/moving_decorations.h"
#include "client/match/frame/header/burger_menu.h"
#include "client/screens/content/pictures/remote_image.h"
#include "client/subsystems.h"
#include "engine/data/json.h"
#include "engine/input/input.h"
#include "engine/render/canvas.h"
#include "tests/support/started_game.h"

namespace TandrelRudivirod::Presentation {
namespace {

using engine::SceneObject;
using testing::ElementsAre;

struct Campaigns : KestrowLib::ICampaigns {
    Campaigns() { SetCurrent(this); }
    void KnockDecisionPoint(const std::string& name, const engine::Table& data,
                            engine::Delegate<void(bool)> onComplete) override {
        knocked.push_back(name + engine::WriteJson(data).value());
        onComplete(true);
    }
    void ProcessCommand(const std::string& name, const engine::Table& content) override {
        knocked.push_back(name + engine::WriteJson(content).value());
    }
    std::vector<std::string> knocked;
};

/// The screen of a match, up to its upper edge.
class TopOfMatch : public testing::Test {
protected:
    void SitDown(const char* table) {
        game.Start();
        ASSERT_TRUE(game.ComesToLobby());
        game.SitDown(table);
        ASSERT_TRUE(game.Until([&] { return game.app->Scenes().Find("match") != nullptr; }));
    }
    SceneObject& Part(const char* path) { return *game.app->Scenes().Find("match")->Find(path); }
    std::string Text(const char* path) { return Part(path).Get<engine::TextRenderer>()->Text(); }

    Campaigns campaigns;
    test_support::StartedGame game;
};

TEST_F(TopOfMatch, TellsWhatEachOfTwoWinnersGets) {
    SitDown("PAIRS");
    EXPECT_TRUE(game.Until([&] { return Text("Front/Safe/Prize/Amount") == "200"; }, 30)) << "of 400";
    const auto& room =
        *game.server.FindMatch(*game.server.People().Find(KestrowLib::IGameClient::Current().GetPlayerKestrowId()))
             ->Room();
    auto table = room.variables.GetObject("r");
    game.server.Network().SetRoomVariables(room, {{"r", table.Put("bal", std::int64_t(300))}});
    EXPECT_TRUE(game.Until([&] { return Text("Front/Safe/Prize/Amount") == "150"; })) << "somebody hasn't come";
}

TEST_F(TopOfMatch, HasAMenuWithRulesMusicAndTheWayOut) {
    SitDown("TWO");
    const auto& panel = *Part("Front/Top/Menu/Panel").Get<engine::CanvasGroup>();
    EXPECT_FALSE(panel.TakesTouches());
    EXPECT_TRUE(game.Tap("Open"));
    game.Run(0.5);
    EXPECT_TRUE(panel.IsInteractable());
    EXPECT_FLOAT_EQ(panel.Alpha(), 1);
    EXPECT_EQ(Text("Front/Top/Menu/Panel/Lines/Mode"), "2 players");

    const std::string before = Text("Front/Top/Menu/Panel/Lines/Music/Label");
    EXPECT_TRUE(game.Tap("Music"));
    EXPECT_NE(Text("Front/Top/Menu/Panel/Lines/Music/Label"), before);
    EXPECT_TRUE(game.Tap("Music"));
    EXPECT_EQ(Text("Front/Top/Menu/Panel/Lines/Music/Label"), before);
    EXPECT_TRUE(game.Tap("Options"));
    game.Run(0.5);
    EXPECT_TRUE(game.Tap("ButtonMusic"));
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    game.Run(0.5);
    EXPECT_TRUE(game.Tap("Open"));
    EXPECT_NE(Text("Front/Top/Menu/Panel/Lines/Music/Label"), before);
    EXPECT_TRUE(game.Tap("Rules"));
    EXPECT_THAT(campaigns.knocked, testing::Contains(R"(HELP{"help_name":"TWOPLAYERS"})"));
    EXPECT_FALSE(panel.TakesTouches()) << "whoever has read the rules sees the board again";
    game.Run(0.5);

    EXPECT_TRUE(game.Tap("Open"));
    game.Run(0.5);
    EXPECT_TRUE(game.Tap("Beside"));
    game.Run(0.5);
    EXPECT_FLOAT_EQ(panel.Alpha(), 0);
    EXPECT_FALSE(panel.TakesTouches());
    EXPECT_TRUE(game.Tap("Open"));
    game.app->Get<engine::Input>().PressKey(engine::Key::Escape);
    game.Run(0.5);
    EXPECT_FALSE(panel.TakesTouches());
    EXPECT_FALSE(Part("Front/ExitQuestion/Panel").IsActive()) << "the back key closes the menu alone";
}

TEST_F(TopOfMatch, CountsWhoHasComeSince) {
    game.server.Options().botDelay = std::chrono::seconds(3);
    SitDown("FOUR");
    const auto& seats = game.Get<Domain::Providers::IPlayerStatusProvider>();
    ASSERT_TRUE(game.Until([&] { return seats.Status() && seats.Status()->Players.size() == 4; }, 30));
    EXPECT_TRUE(game.Tap("Open"));
    EXPECT_EQ(Text("Front/Top/Menu/Panel/Lines/Mode"), "4 players");
}

TEST_F(TopOfMatch, HasTheButtonsOfTheBackend) {
    const std::string data = game.app.folder / "server";
    std::filesystem::copy(game.backend.Options().data, data, std::filesystem::copy_options::recursive);
    game.backend.Options().data = data;
    std::filesystem::create_directories(data + "/gameui");
    test_support::WriteFile(data + "/gameui/GAME.json", R"({"components": [
        {"visible": true, "gameUIComponentActionType": "DECISION_POINT", "campaignDecisionPoint": {"value": "GIFT"},
         "graphicResources": {"path": "shop/coin/"}, "translated": {"shortDescription": "Gift"}},
        {"visible": false, "gameUIComponentActionType": "COMMAND", "command": "OPEN", "content": "{\"page\": 2}"},
        {"visible": true}]})");
    SitDown("TWO");
    const auto& first = Part("Front/Safe/RemoteButtons/Place1");
    const auto& second = Part("Front/Safe/RemoteButtons/Place2");
    ASSERT_TRUE(game.Until([&] { return !first.Children().empty() && !second.Children().empty(); }));
    const SceneObject &gift = *first.Children().front(), &hidden = *second.Children().front();
    EXPECT_EQ(gift.FindChild("Text")->Get<engine::TextRenderer>()->Text(), "Gift");
    EXPECT_EQ(gift.FindChild("Remote")->Get<Kestrow::SDK::UI::RemoteImage>()->Resource(), "shop/coin");
    EXPECT_FALSE(gift.FindChild("Native")->IsActive());
    EXPECT_FALSE(hidden.IsActive());
    campaigns.knocked.clear();
    gift.Get<Kestrow::SDK::UI::Button>()->Click();
    hidden.Get<Kestrow::SDK::UI::Button>()->Click();
    EXPECT_THAT(campaigns.knocked, ElementsAre("GIFT{}", R"(OPEN{"page":2})"));
}

/// They stop their own motions, not those of the whole screen.
TEST(MovingDecorations, LeaveOthersAlone) {
    test_support::TestApplication app;
    RegisterTypes();
    SceneObject& dot = SceneObject::Create("Dot");
    SceneObject& wheel = SceneObject::Create("Wheel");
    wheel.Add<RotatingObject>();
    engine::MoveTo(dot.Transform(), {100, 0, 0}, 1);
    app.Step(10, 0.05);
    wheel.Destroy();
    app.Step(20, 0.05);
    EXPECT_FLOAT_EQ(dot.Transform().Position().x, 100);
}

}  // namespace
}  // namespace TandrelRudivirod::Presentation
