#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "sandbox/backend/backend.h"
#include "sandbox/game_server/game_server.h"
#include "tests/support/test_application.h"

namespace KestrowLib {
class IStartContent;
}

namespace test_support {

/// What the test has in place of services, from their first use on.
struct StandIns {
    static inline std::function<void()> inject;
};

/// The whole program from its first scene on, with the servers beside it and all on one clock. Pictures are blank.
class StartedGame : public virtual engine::Tracked {
public:
    /// A device on which somebody has played as a guest goes on as that guest.
    explicit StartedGame(bool isKnownGuest = true, sandbox::BackendOptions backendOptions = {});
    ~StartedGame() override;

    void Start();
    /// The device ends the program, which keeps only what it has written so far. The servers don't notice; Start()
    /// begins anew on the same device.
    void Kill();
    /// The servers go on while the program is paused, or doesn't run.
    void PassTime(double seconds);

    /// In the packaged file, before the start.
    void ChangeProjectSettings(const std::string& what, const std::string& to,
                               const std::string& name = "ProjectSettings.json");
    /// In the global properties, before the start: `more` comes to stand behind the text, in place of so many letters.
    void ChangeServerProperties(const std::string& behind, const std::string& more, std::size_t inPlaceOf = 0);
    /// That of the older family, before the start: the server's settings choose it.
    void ChooseOlderLobby();
    /// Here the settings of the project choose.
    void ChooseOlderTable();

    template <class Service>
    static Service& Get() {
        return KestrowLib::IOC::ActiveContainer::Resolve<Service>().Service();
    }

    bool Until(const std::function<bool()>& condition, double seconds = 10);
    void Run(double seconds);
    /// The servers get their turn, and the wall clock goes on by a frame.
    void ServeAll();

    bool IsIn(const std::string& scene);
    static bool IsConnected();
    bool ComesToLobby();
    /// The player says yes whenever the game wants to connect again.
    bool ComesBack(double seconds = 60);
    /// False when there is no such button, when it can't be pressed, or when nobody hears it.
    bool Tap(const std::string& button);
    /// Taps it as soon as that is possible.
    bool Press(const std::string& button, double seconds = 10);
    /// With a finger that comes down there twice, where once was meant.
    void TapTwice(const engine::SceneObject& object);
    /// Asks for a seat, as the lobby does.
    static void SitDown(const std::string& table = "TWO");

    /// Reads what the game asks without a scene, and answers when the test does.
    struct Player : KestrowLib::INativeDialogs {
        void Ask(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
                 engine::Delegate<void(int)> onAnswer) override;
        void Answer(int button);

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
    void RememberLogin();
    void InjectStandIns();
    void LinkAssets();
    void LeavePicturesBlank();
    sandbox::GameServerOptions Options();

    bool isKnownGuest_;
};

}  // namespace test_support
