#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/features/game_client/game_client.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/screens/views/kit/button.h"
#include "client/servers/net/transport/i_multiplayer_client_service.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/neighbours/i_start_content.h"
#include "client/start/subsystem_loader.h"
#include "client/subsystems.h"
#include "engine/data/json.h"
#include "engine/files/program_folders.h"
#include "engine/gfx/sprite.h"
#include "engine/input/button.h"
#include "engine/web/web.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/support/test_application.h"

namespace test_support {

/// What the test has in place of services, from their first use on.
struct StandIns {
    static inline std::function<void()> inject;
};
class LoaderWithStandIns : public TandrelRudivirod::Application::TandrelRudivirodSubsystemLoader {
protected:
    void ResolveNonLazyServices() override {
        StandIns::inject();
        TandrelRudivirodSubsystemLoader::ResolveNonLazyServices();
    }
};

/// The whole program from its first scene on, with the servers beside it and all on one clock. Pictures are blank.
class StartedGame : public virtual engine::Tracked {
public:
    /// A device on which somebody has played as a guest goes on as that guest.
    explicit StartedGame(bool isKnownGuest = true, sandbox::BackendOptions backendOptions = {})
        : server(Options()), backend(server, std::move(backendOptions)) {
        RegisterTypes();
        LinkAssets();
        backend.Options().campaigns.clear();  // no pages in front of what a test wants to see
        LeavePicturesBlank();
        engine::TypeRegistry::Instance().Add<LoaderWithStandIns>();
        ChangeProjectSettings("TandrelRudivirod.Application.TandrelRudivirodSubsystemLoader",
                              engine::TypeOf<LoaderWithStandIns>().FullName());
        StandIns::inject = [this] { InjectStandIns(); };
        isKnownGuest_ = isKnownGuest;
    }
    ~StartedGame() override {
        app->Scenes().Clear();
        KestrowLib::IOC::ActiveContainer::RemoveAll();
    }

    void Start() {
        KestrowLib::ProjectSettings::MakeCurrent();
        KestrowLib::Prefs::Set("game.admin.KestrowLib.AdminGameMenu.hosturl", backend.Url(""));
        if (isKnownGuest_) RememberLogin();
        app->Scenes().LoadNow("StartupScene");
    }
    /// The device ends the program, which keeps only what it has written so far. The servers don't notice; Start()
    /// begins anew on the same device.
    void Kill() {
        namespace fs = std::filesystem;
        const fs::path data = app.folder / "data", kept = app.folder / "kept";
        fs::copy(data, kept, fs::copy_options::recursive);
        const double time = app->Clock().PreciseTime();
        app->Scenes().Clear();
        KestrowLib::IOC::ActiveContainer::RemoveAll();
        app.Restart();
        timeBefore += time;
        fs::remove_all(data);
        fs::rename(kept, data);
        isKnownGuest_ = false;  // from now on the device knows
        LeavePicturesBlank();
    }
    /// The servers go on while the program is paused, or doesn't run.
    void PassTime(double seconds) {
        constexpr int Steps = 50;
        for (int i = 0; i < Steps; ++i) {
            timeBefore += seconds / Steps;
            app.wallClock->now += std::int64_t(seconds * 1000 / Steps);
            server.Update();
            backend.Update();
        }
    }
    /// In the packaged file, before the start.
    void ChangeProjectSettings(const std::string& what, const std::string& to,
                               const std::string& name = "ProjectSettings.json") {
        const std::string file = app.folder / ("assets/settings/" + name);
        std::string text = ReadFile(file);
        text.replace(text.find(what), what.size(), to);
        WriteFile(file, text);
    }

    /// In the global properties, before the start: `more` comes to stand behind the text, in place of so many letters.
    void ChangeServerProperties(const std::string& behind, const std::string& more, std::size_t inPlaceOf = 0) {
        const std::string data = app.folder / "server";
        if (backend.Options().data != data) {
            std::filesystem::copy(backend.Options().data, data, std::filesystem::copy_options::recursive);
            backend.Options().data = data;
        }
        std::string properties = ReadFile(data + "/global_properties.json");
        properties.replace(properties.find(behind) + behind.size(), inPlaceOf, more);
        WriteFile(data + "/global_properties.json", properties);
    }
    /// That of the older family, before the start: the server's settings choose it.
    void ChooseOlderLobby() {
        ChangeServerProperties(R"("name": "alt.lobby.enabled", "enabled": [)", "true", 5);
        ChangeServerProperties(R"("options": {)", R"("increase_bet_button_enabled": true,)");
    }
    /// Here the settings of the project choose.
    void ChooseOlderTable() {
        for (const char* const screen : {"game", "tablet", "aspect_4x3"}) {
            const std::string name = std::string("\"") + screen + "_scene_name\": ";
            ChangeProjectSettings(name + "\"GameScene\"", name + "\"OlderGameScene\"", "project.json");
        }
    }

    template <class Service>
    static Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }

    bool Until(const std::function<bool()>& condition, double seconds = 10) {
        const double end = app->Clock().PreciseTime() + seconds;
        while (!condition() && app->Clock().PreciseTime() < end) {
            ServeAll();
            app.Step(1, 0.02);
        }
        return condition();
    }
    void Run(double seconds) {
        Until([] { return false; }, seconds);
    }
    /// The servers get their turn, and the wall clock goes on by a frame.
    void ServeAll() {
        engine::Web::Current().WaitForActivity(std::chrono::milliseconds(1));
        server.Update();
        backend.Update();
        app.wallClock->now += 20;
    }

    bool IsIn(const std::string& scene) { return app->Scenes().Active().Name() == scene; }
    static bool IsConnected() { return KestrowLib::IGameClient::Current().IsTheoreticallyConnected(); }
    bool ComesToLobby() {
        return Until([this] { return IsIn("LobbyScene") && IsConnected(); });
    }
    /// The player says yes whenever the game wants to connect again.
    bool ComesBack(double seconds = 60) {
        const auto isBack = [this] {
            if (!player->question.empty()) player->Answer(0);
            return IsConnected();
        };
        return Until(isBack, seconds);
    }
    /// False when there is no such button, or when it can't be pressed.
    bool Tap(const std::string& button) {
        const engine::SceneObject* object = app->Scenes().FindObject(button);
        if (auto* kitButton = object ? object->Get<Kestrow::SDK::UI::Button>() : nullptr) {
            const bool canBePressed = kitButton->IsActiveAndInteractable();
            if (canBePressed) kitButton->Click();
            return canBePressed;
        }
        if (auto* older = object ? object->Get<KestrowLib::Button>() : nullptr) {
            const bool canBePressed = older->IsRunning() && !older->Disabled();
            if (canBePressed) older->OnTouched(*older);
            return canBePressed;
        }
        auto* tapped = object ? object->Get<engine::TapButton>() : nullptr;
        if (!tapped || !tapped->IsInteractable()) return false;
        tapped->Tap();
        return true;
    }
    /// Asks for a seat, as the lobby does.
    static void SitDown(const std::string& table = "TWO") {
        using TandrelRudivirod::Domain::GameFramework::GameMode;
        KestrowLib::GameClient::Get()->Rooms().PlayAtTable({table, GameMode::Ludo});
    }

    /// Reads what the game asks without a scene, and answers when the test does.
    struct Player : KestrowLib::INativeDialogs {
        void Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
                 engine::Delegate<void(int)> onAnswer) override {
            if (shown) shown->Ask(title, message, buttons, onAnswer);
            if (!question.empty()) covered.push_back({question, answers, answer});
            question = message;
            answers = buttons;
            answer = std::move(onAnswer);
        }
        void Answer(int button) {
            question.clear();
            Take(answer)(button);
            for (; question.empty() && !covered.empty(); covered.pop_back())
                if (auto& last = covered.back(); last.answer.IsAlive())
                    question = last.question, answers = last.answers, answer = last.answer;
        }

        std::shared_ptr<KestrowLib::INativeDialogs> shown;  ///< for pictures: has them on the screen as well
        std::string question;                               ///< empty while there is none
        std::vector<std::string> answers;
        engine::Delegate<void(int)> answer;

        struct Covered {
            std::string question;
            std::vector<std::string> answers;
            engine::Delegate<void(int)> answer;
        };
        std::vector<Covered> covered;  ///< by the present one, which is answered first
    };

    static constexpr std::int64_t DeviceIsAhead = 3'600'000;

    double timeBefore = 0;  ///< that of the servers when the program's was 0
    TestApplication app;
    sandbox::GameServer server;
    sandbox::Backend backend;
    std::shared_ptr<Player> player = std::make_shared<Player>();
    std::shared_ptr<KestrowLib::IStartContent> content;  ///< none: the program's own

private:
    void RememberLogin() {
        const sandbox::PlayerRecord& guest = backend.Players().Find("guest of the test");
        const engine::Table token{{"authToken", guest.token}, {"validUntil", app.wallClock->now + 2'592'000'000}};
        KestrowLib::Prefs::Set("kestrowToken", engine::WriteJson(token).value(), true);
    }
    void InjectStandIns() {
        using namespace KestrowLib::IOC;
        ActiveContainer::Push(std::make_shared<DependencyContainer>(Bucket()));  // asked before the program's own
        ActiveContainer::Inject<KestrowLib::IMultiplayerClientService>(
            std::make_shared<KestrowLib::MultiplayerClientService>(engine::MultiplayerClientSettings{
                .open = server.Network().MemoryConnector(), .clock = server.Options().clock}));
        ActiveContainer::Inject<KestrowLib::INativeDialogs>(player);
        if (content) ActiveContainer::Inject<KestrowLib::IStartContent>(content);
    }
    /// Each by itself, so that a test can put its own file in place of one.
    void LinkAssets() {
        namespace fs = std::filesystem;
        const fs::path packaged = fs::absolute(engine::DefaultAssetsFolder());
        fs::create_directories(app.folder / "assets/settings");
        fs::create_directories(app.folder / "data");
        for (const auto& entry : fs::directory_iterator(packaged))
            if (entry.path().filename() != "settings")
                fs::create_symlink(entry.path(), app.folder / ("assets/" + entry.path().filename().string()));
        for (const auto& entry : fs::directory_iterator(packaged / "settings"))
            fs::copy(entry.path(), app.folder / "assets/settings");
    }
    void LeavePicturesBlank() {
        app->Assets().SetLoader<const engine::Sprite>(
            [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
    }

    bool isKnownGuest_ = false;

    sandbox::GameServerOptions Options() {
        sandbox::GameServerOptions options{.botDelay = {}, .botPace = 0};
        options.clock = [this] {
            const double time = timeBefore + engine::Application::Current().Clock().PreciseTime();
            return std::chrono::milliseconds(std::int64_t(time * 1000));
        };
        options.clockStart = app.wallClock->now - DeviceIsAhead;
        options.resumeTime = std::chrono::seconds(3);
        return options;
    }
};

}  // namespace test_support
