#include "client/match/model/composition/game_mode_loader.h"

#include "client/match/model/neighbours/admin_qa_menu_events.h"
#include "engine/files/preferences.h"
#include "tests/match/match_services.h"

namespace TandrelRudivirod::Domain::GameFramework {
namespace {

TEST(GameModeLoader, StartsWithThePreferredGame) {
    test_support::TestApplication application;
    EXPECT_EQ(GameModeLoader().SelectedGameMode(), GameMode::Rudivirod);
    for (int value : {0, 1, 2}) {
        application->Get<engine::Preferences>().Set("LudoModeActive", value);
        EXPECT_EQ(GameModeLoader().SelectedGameMode(), value == 1 ? GameMode::Ludo : GameMode::Rudivirod);
    }

    GameModeLoader loader;
    AdminQaMenuEvents::OnLudoGameModeChanged.Invoke(GameMode::Ludo);
    EXPECT_EQ(loader.SelectedGameMode(), GameMode::Ludo) << "an administrator switches at once";
}

class GameModePrefabsLoaderTest : public MatchServices {};

TEST_F(GameModePrefabsLoaderTest, AddsWhatTheSelectedGameHasOfItsOwn) {
    Get<IGameModeLoader>().SetSelectedGameMode(GameMode::Ludo);
    application.AddAsset("templates/stack.json", R"({"objects": [{"name": "Stack"}]})");
    application.AddAsset("scenes/match.json", R"({"objects": [{"name": "Modes", "components": [
        {"class": "GameModePrefabsLoader", "loadOnStart": true, "prefabs": [
            {"gameMode": "Rudivirod", "prefabs": ["templates/missing"]},
            {"gameMode": "Ludo", "prefabs": ["templates/stack"]}]}]}]})");
    auto* scene = application->Scenes().LoadNow("match");
    application.Step();
    EXPECT_TRUE(scene->Find("Stack"));
    EXPECT_TRUE(application.errors.empty());

    application.AddAsset("scenes/other.json", R"({"objects": [{"name": "Modes", "components": [
        {"class": "GameModePrefabsLoader", "loadOnStart": true}]}]})");
    application->Scenes().LoadNow("other");
    application.Step();
    ASSERT_FALSE(application.errors.empty());
    EXPECT_NE(application.errors.back().find("Game mode Ludo has not been registered"), std::string::npos);
}

}  // namespace
}  // namespace TandrelRudivirod::Domain::GameFramework
