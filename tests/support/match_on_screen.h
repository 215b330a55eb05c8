#pragma once

#include <filesystem>

#include "client/match/model/requests/i_game_room_requests.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/shell/travel/traveler.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/sprite.h"
#include "engine/scene/scene_reader.h"
#include "tests/support/client_without_screen.h"
#include "tests/support/texts.h"
#include "tests/support/touch_player.h"

namespace test_support {

/// The game with its real scenes, somebody who taps them, and the server, all on one clock. Pictures are blank until a
/// test brings its own.
class MatchOnScreen {
public:
    using GameMode = TandrelRudivirod::Domain::GameFramework::GameMode;

    explicit MatchOnScreen(sandbox::GameServerOptions options = {.botDelay = {}, .botPace = 0})
        : client(std::move(options),
                 {&Subsystems::Settings, &Subsystems::Match, &Subsystems::Turn, &Subsystems::Board, &Subsystems::Shell,
                  &Subsystems::Content, &Subsystems::Fx, &Subsystems::Views, &Subsystems::Progress},
                 [this](KestrowLib::IOC::BucketBuilder&) { PrepareAssets(); }),
          player((Prepare(), client.server.Options().seed)) {
        client.LogIn();
        KestrowLib::Traveler::Instance();
    }
    ~MatchOnScreen() { client.app->Scenes().Clear(); }

    /// At a table of this sort, as soon as the server has one.
    void SitDown(const std::string& table, GameMode mode) {
        player.isFinished = player.isPlaying = false;
        client.player->Rooms().PlayAtTable({table, mode});
    }
    /// By the results, when they are there. False when the way back doesn't open.
    bool Leave() {
        const engine::Scene* results = client.app->Scenes().Find("EndGamePopup");
        if (results)
            results->Find("Root/Ground/View/Lobby")->Get<Kestrow::SDK::UI::Button>()->Click();
        else
            client.Get<TandrelRudivirod::Domain::Requests::IExitGameRequest>().SendAsync(false);
        return client.Until([this] { return IsInFront(); });
    }
    bool IsInFront() { return client.app->Scenes().Active().Name() == "LobbyScene"; }
    /// An object of the match by its path; none before the match is there.
    engine::SceneObject* Find(const char* path) {
        const engine::Scene* match = client.app->Scenes().Find("match");
        return match ? match->Find(path) : nullptr;
    }
    /// By the menu of the match, which has the way out.
    void AskToLeave() {
        Find("Front/Top/Menu/Open")->Get<Kestrow::SDK::UI::Button>()->Click();
        Find("Front/Top/Menu/Panel/Lines/Exit")->Get<engine::TapButton>()->Tap();
    }
    /// Lets the player tap once in so many frames.
    void TapEvery(int frames) {
        if (client.app->Clock().Frame() % std::uint64_t(frames) == 0) player.Tap();
    }

    ClientWithoutScreen client;
    TouchPlayer player;

private:
    /// Before the game client awakes, which loads some.
    void PrepareAssets() {
        RegisterTypes();
        std::filesystem::create_directory_symlink(std::filesystem::absolute(engine::DefaultAssetsFolder()),
                                                  client.app.folder / "assets");
        client.app->Assets().SetLoader<const engine::Sprite>(
            [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
        // There is no backend that could tell the lobby, the shop and the match what to offer.
        client.app->Assets().SetLoader<engine::SceneObject>([](const std::string& path) {
            const bool isOffer = path == "templates/lobby/home_tab" || path == "templates/lobby/shop_tab";
            return engine::LoadTemplate(isOffer                                    ? "templates/lobby/social_tab"
                                        : path == "templates/match/remote_buttons" ? "templates/match/stacked_die"
                                                                                   : path);
        });
    }
    void Prepare() {
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionDataProvider>(
            std::make_shared<FixedConnectionData>());
        // Without a line the game asks it who plays.
        KestrowLib::IOC::ActiveContainer::Inject<KestrowLib::IConnectionData>(
            std::make_shared<KestrowLib::ConnectionDataProvider>());
        ShowTexts(engine::Culture::Current().Name());  // with the project's settings, which name the scenes
    }
};

}  // namespace test_support
