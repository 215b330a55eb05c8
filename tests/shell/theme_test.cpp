#include <gmock/gmock.h>

#include "client/shell/travel/traveler.h"
#include "engine/gfx/texture.h"
#include "engine/render/sprite_renderer.h"
#include "tests/support/started_game.h"

namespace KestrowLib {
namespace {

/// The server names the theme, the content server has its pictures; the lobby wears them when it is seen first.
TEST(Theme, DressesTheLobby) {
    for (const char* const theme : {"christmas", "default", "unknown"}) {
        SCOPED_TRACE(theme);
        test_support::StartedGame game;
        game.ChangeServerProperties(R"("game": {)", R"("theme": {"active": ")" + std::string(theme) + R"("},)");
        game.Start();
        ASSERT_TRUE(game.Until([&] { return game.IsIn("LobbyScene") && !Traveler::IsTraveling(); }));
        const auto& dress = *game.app->Scenes().FindObject("Season")->Get<engine::SpriteRenderer>();
        const bool isDressed = dress.Sprite() && dress.Sprite()->texture;
        EXPECT_EQ(isDressed, std::string(theme) == "christmas");
    }
}

TEST(Theme, DressesTheOlderLobby) {
    test_support::StartedGame game;
    game.ChooseOlderLobby();
    game.ChangeServerProperties(R"("game": {)", R"("theme": {"active": "christmas"},)");
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }));
    const engine::SceneObject* dress = game.app->Scenes().FindObject("Remote");
    ASSERT_TRUE(dress);
    EXPECT_TRUE(dress->Get<engine::SpriteRenderer>()->Sprite()->texture);
    EXPECT_EQ(dress->Parent()->Name(), "Background");
}

}  // namespace
}  // namespace KestrowLib
