#include <gmock/gmock.h>

#include "client/base/core/neighbours/i_shouter.h"
#include "client/shell/travel/traveler.h"
#include "client/shell/waiting/splash_screen.h"
#include "engine/audio/audio_source.h"
#include "engine/culture/culture.h"
#include "engine/gfx/texture.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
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
        const bool isToBe = std::string(theme) == "christmas";
        EXPECT_TRUE(game.Until([&] { return (dress.Sprite() && dress.Sprite()->texture) == isToBe; }));
    }
}

TEST(Theme, DressesTheSplashOnceThePictureHasCome) {
    test_support::StartedGame game;
    game.ChangeServerProperties(R"("game": {)", R"("theme": {"active": "christmas"},)");
    game.ChangeServerProperties(R"("preload_login": false)", R"(, "preload_splash": true)");
    game.backend.Options().mishap =
        [](const sandbox::BackendCall& call) {  // who is in the lobby at once sees no splash
            return sandbox::CallMishap{.delay = std::chrono::seconds(call.path == "/web/game/server" ? 2 : 0)};
        };
    game.Start();
    const engine::SceneObject* const art = game.app->Scenes().FindObject("SplashScreen/Canvas");
    ASSERT_TRUE(art);
    bool isDressed = false;
    EXPECT_TRUE(game.Until([&] {
        const engine::SceneObject* const dress = game.app->Scenes().FindObject("SplashScreen/RemoteBg/RemoteBg");
        const bool isSeen = dress && dress->Get<engine::SpriteRenderer>()->Alpha() == 1;
        EXPECT_TRUE(isSeen || !SplashScreen::IsSplashVisible() || art->IsActive())
            << "there is always something to see";
        isDressed = isDressed || isSeen;
        return isDressed || !SplashScreen::IsSplashVisible();
    }));
    EXPECT_TRUE(isDressed);
}

/// The music of the season: from the content server, or one of the game's own files. Where it can't be had the lobby
/// sounds as always.
TEST(Theme, HasItsOwnMusic) {
    const struct {
        const char* preset;
        const char* heard;
    } cases[] = {{R"({"music": "seasons/winter.ogg", "is_remote": true})", "victory"},
                 {R"({"music": "seasons/summer.ogg", "is_remote": true})", "background"},
                 {R"({"music": "Rudivirod/Audio/musicWheel", "is_remote": false})", "musicWheel"}};
    for (const auto& [preset, heard] : cases) {
        SCOPED_TRACE(preset);
        test_support::StartedGame game;
        game.ChangeServerProperties(R"("game": {)", R"("theme": {"active": "christmas", "presets": {"christmas": )" +
                                                        std::string(preset) + "}},");
        game.ChangeProjectSettings(R"("scenes": [)", R"("scenes": [{"name": "LobbyScene", "bg_vol": 0.2},)",
                                   "project.json");
        const std::filesystem::path content = game.backend.Options().data + "/content/seasons";
        std::filesystem::create_directories(content);
        const std::string sounds = game.app.folder / "assets/rudivirod/Audio/";
        std::filesystem::copy_file(sounds + "victory.ogg", content / "winter.ogg");
        game.Start();
        ASSERT_TRUE(game.Until([&] { return game.IsIn("LobbyScene") && !Traveler::IsTraveling(); }));
        const auto length = [&] {
            const auto* const music = IShouter::Current().GetCurrentMusic();
            return music && music->Clip() ? music->Clip()->Length() : 0;
        };
        const auto wanted = engine::AudioClip::Decode(heard, test_support::ReadFile(sounds + heard + ".ogg"));
        EXPECT_TRUE(game.Until([&] { return length() == wanted->Length(); })) << length();
        if (heard == std::string("background")) continue;  // the theme has none that comes; else it fades in
        game.Run(2);
        EXPECT_NEAR(IShouter::Current().GetCurrentMusic()->Volume(), 0.2f, 0.01f);
    }
}

TEST(SceneMusic, IsThatOfTheProjectsSettings) {
    test_support::StartedGame game;
    game.ChangeProjectSettings(R"("scenes": [)", R"("scenes": [
        {"name": "LobbyScene", "bg_music": "Rudivirod/Audio/musicWheel", "bg_vol": 0.2},)",
                               "project.json");
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("LobbyScene") && !Traveler::IsTraveling(); }));
    const auto isHeard = [] {
        const auto* const music = IShouter::Current().GetCurrentMusic();
        return music && music->Clip() && music->Clip()->Name().find("musicWheel") != std::string::npos &&
               std::abs(music->Volume() - 0.2f) < 0.01f;
    };
    EXPECT_TRUE(game.Until(isHeard, 5));
}

TEST(Theme, DressesTheOlderLobby) {
    test_support::StartedGame game;
    game.ChooseOlderLobby();
    game.ChangeServerProperties(R"("game": {)", R"("theme": {"active": "christmas"},)");
    const std::filesystem::path theme = std::filesystem::path(game.backend.Options().data) /
                                        "content/graphicsResources/mobile/rudivirod/themes/christmas/lobby";
    std::filesystem::create_directories(theme / "logo");
    std::filesystem::copy_file(theme / "bg.svg", theme / "logo/en.svg");
    const engine::Culture device = engine::Culture::Current();
    engine::Culture::SetCurrent(*engine::Culture::Find("es_ES"));
    game.app->Get<engine::Screen>().Set(1280, 720, 0);
    game.Start();
    ASSERT_TRUE(game.Until([&] { return game.IsIn("OlderLobbyScene") && !Traveler::IsTraveling(); }));
    engine::Culture::SetCurrent(device);
    const auto find = [&](const char* picture) { return game.app->Scenes().FindObject(picture); };
    EXPECT_TRUE(game.Until([&] { return find("SpriteLogo/RenderSprite"); })) << "in another language than the player's";
    ASSERT_TRUE(game.Until([&] { return find("Background/RenderSprite"); }));
    EXPECT_GE(find("Background/RenderSprite")->Get<engine::SpriteRenderer>()->WorldBounds().size.x,
              engine::Camera::Main()->WorldView().width);
}

}  // namespace
}  // namespace KestrowLib
