#include "tests/support/started_game.h"

#include <filesystem>

#include "client/features/game_client/game_client.h"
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
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/tasks/background.h"

namespace test_support {

namespace fs = std::filesystem;

class LoaderWithStandIns : public TandrelRudivirod::Application::TandrelRudivirodSubsystemLoader {
protected:
    void ResolveNonLazyServices() override {
        StandIns::inject();
        TandrelRudivirodSubsystemLoader::ResolveNonLazyServices();
    }
};

StartedGame::StartedGame(bool isKnownGuest, sandbox::BackendOptions backendOptions)
    : server(Options()), backend(server, std::move(backendOptions)), isKnownGuest_(isKnownGuest) {
    RegisterTypes();
    LinkAssets();
    backend.Options().campaigns.clear();  // no pages in front of what a test wants to see
    LeavePicturesBlank();
    engine::TypeRegistry::Instance().Add<LoaderWithStandIns>();
    ChangeProjectSettings("TandrelRudivirod.Application.TandrelRudivirodSubsystemLoader",
                          engine::TypeOf<LoaderWithStandIns>().FullName());
    StandIns::inject = [this] { InjectStandIns(); };
}

StartedGame::~StartedGame() {
    app->Scenes().Clear();
    KestrowLib::IOC::ActiveContainer::RemoveAll();
}

void StartedGame::Start() {
    KestrowLib::ProjectSettings::MakeCurrent();
    KestrowLib::Prefs::Set("game.admin.KestrowLib.AdminGameMenu.hosturl", backend.Url(""));
    if (isKnownGuest_) RememberLogin();
    app->Scenes().LoadNow("StartupScene");
}

void StartedGame::Kill() {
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

void StartedGame::PassTime(double seconds) {
    constexpr int Steps = 50;
    for (int i = 0; i < Steps; ++i) {
        timeBefore += seconds / Steps;
        app.wallClock->now += std::int64_t(seconds * 1000 / Steps);
        server.Update();
        backend.Update();
    }
}

void StartedGame::ChangeProjectSettings(const std::string& what, const std::string& to, const std::string& name) {
    const std::string file = app.folder / ("assets/settings/" + name);
    std::string text = ReadFile(file);
    text.replace(text.find(what), what.size(), to);
    WriteFile(file, text);
}

void StartedGame::ChangeServerProperties(const std::string& behind, const std::string& more, std::size_t inPlaceOf) {
    const std::string data = app.folder / "server";
    if (backend.Options().data != data) {
        fs::copy(backend.Options().data, data, fs::copy_options::recursive);
        backend.Options().data = data;
    }
    std::string properties = ReadFile(data + "/global_properties.json");
    properties.replace(properties.find(behind) + behind.size(), inPlaceOf, more);
    WriteFile(data + "/global_properties.json", properties);
}

void StartedGame::ChooseOlderLobby() {
    ChangeServerProperties(R"("name": "alt.lobby.enabled", "enabled": [)", "true", 5);
    ChangeServerProperties(R"("options": {)", R"("increase_bet_button_enabled": true, "share_button_enabled": true,)");
}

void StartedGame::ChooseOlderTable() {
    for (const char* const screen : {"game", "tablet", "aspect_4x3"}) {
        const std::string name = std::string("\"") + screen + "_scene_name\": ";
        ChangeProjectSettings(name + "\"GameScene\"", name + "\"OlderGameScene\"", "project.json");
    }
}

bool StartedGame::Until(const std::function<bool()>& condition, double seconds) {
    const double end = app->Clock().PreciseTime() + seconds;
    while (!condition()) {
        if (app->Clock().PreciseTime() >= end) return false;
        ServeAll();
        app.Step(1, 0.02);
    }
    return true;
}

void StartedGame::Run(double seconds) {
    Until([] { return false; }, seconds);
}

void StartedGame::ServeAll() {
    server.Update();
    backend.Update();
    // What was sent to the servers, and what they answered, has arrived: only work on other threads takes real time.
    app->Get<engine::BackgroundThreads>().WaitUntilIdle();
    app.wallClock->now += 20;
}

bool StartedGame::IsIn(const std::string& scene) { return app->Scenes().Active().Name() == scene; }

bool StartedGame::IsConnected() { return KestrowLib::IGameClient::Current().IsTheoreticallyConnected(); }

bool StartedGame::ComesToLobby() {
    return Until([this] { return IsIn("LobbyScene") && IsConnected(); });
}

bool StartedGame::ComesBack(double seconds) {
    const auto isBack = [this] {
        if (!player->question.empty()) player->Answer(0);
        return IsConnected();
    };
    return Until(isBack, seconds);
}

bool StartedGame::Tap(const std::string& button) {
    const engine::SceneObject* object = app->Scenes().FindObject(button);
    if (!object) return false;
    if (auto* kitButton = object->Get<Kestrow::SDK::UI::Button>()) {
        const bool canBePressed = kitButton->IsActiveAndInteractable();
        if (canBePressed) kitButton->Click();
        return canBePressed;
    }
    if (auto* older = object->Get<KestrowLib::Button>()) {
        const bool canBePressed = older->IsRunning() && !older->Disabled() && older->OnTouched;
        if (canBePressed) older->OnTouched(*older);
        return canBePressed;
    }
    auto* tapped = object->Get<engine::TapButton>();
    return tapped && tapped->Tap();
}

bool StartedGame::Press(const std::string& button, double seconds) {
    return Until([&] { return Tap(button); }, seconds);
}

void StartedGame::TapTwice(const engine::SceneObject& object) {
    const engine::Vec2 place = engine::Camera::Main()->WorldToScreen(object.Transform().Position());
    auto& input = app->Get<engine::Input>();
    for (int tap = 0; tap < 2; ++tap) {
        input.Press(0, place);
        Run(0.06);
        input.Release(0, place);
        Run(0.14);
    }
}

void StartedGame::SitDown(const std::string& table) {
    using TandrelRudivirod::Domain::GameFramework::GameMode;
    KestrowLib::GameClient::Get()->Rooms().PlayAtTable({table, GameMode::Ludo});
}

void StartedGame::Player::Ask(const std::string& title, const std::string& message,
                              const std::vector<std::string>& buttons, engine::Delegate<void(int)> onAnswer) {
    if (shown) shown->Ask(title, message, buttons, onAnswer);
    if (!question.empty()) covered.push_back({question, answers, answer});
    question = message;
    answers = buttons;
    answer = std::move(onAnswer);
}

void StartedGame::Player::Answer(int button) {
    question.clear();
    Take(answer)(button);
    for (; question.empty() && !covered.empty(); covered.pop_back())
        if (auto& last = covered.back(); last.answer.IsAlive())
            question = last.question, answers = last.answers, answer = last.answer;
}

void StartedGame::RememberLogin() {
    const sandbox::PlayerRecord& guest = backend.Players().Find("guest of the test");
    const engine::Table token{{"authToken", guest.token}, {"validUntil", app.wallClock->now + 2'592'000'000}};
    KestrowLib::Prefs::Set("kestrowToken", engine::WriteJson(token).value(), true);
}

void StartedGame::InjectStandIns() {
    using namespace KestrowLib::IOC;
    ActiveContainer::Push(std::make_shared<DependencyContainer>(Bucket()));  // asked before the program's own
    ActiveContainer::Inject<KestrowLib::IMultiplayerClientService>(
        std::make_shared<KestrowLib::MultiplayerClientService>(engine::MultiplayerClientSettings{
            .open = server.Network().MemoryConnector(), .clock = server.Options().clock}));
    ActiveContainer::Inject<KestrowLib::INativeDialogs>(player);
    if (content) ActiveContainer::Inject<KestrowLib::IStartContent>(content);
}

/// Each by itself, so that a test can put its own file in place of one.
void StartedGame::LinkAssets() {
    const fs::path packaged = fs::absolute(engine::DefaultAssetsFolder());
    fs::create_directories(app.folder / "assets/settings");
    fs::create_directories(app.folder / "data");
    for (const auto& entry : fs::directory_iterator(packaged))
        if (entry.path().filename() != "settings")
            fs::create_symlink(entry.path(), app.folder / ("assets/" + entry.path().filename().string()));
    for (const auto& entry : fs::directory_iterator(packaged / "settings"))
        fs::copy(entry.path(), app.folder / "assets/settings");
}

void StartedGame::LeavePicturesBlank() {
    app->Assets().SetLoader<const engine::Sprite>(
        [](const std::string&) { return std::make_shared<const engine::Sprite>(); });
}

sandbox::GameServerOptions StartedGame::Options() {
    sandbox::GameServerOptions options{.botDelay = {}, .botPace = 0};
    options.clock = [this] {
        const double time = timeBefore + engine::Application::Current().Clock().PreciseTime();
        return std::chrono::milliseconds(std::int64_t(time * 1000));
    };
    options.clockStart = app.wallClock->now - DeviceIsAhead;
    options.resumeTime = std::chrono::seconds(3);
    return options;
}

}  // namespace test_support
