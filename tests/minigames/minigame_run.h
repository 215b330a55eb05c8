#pragma once

#include <gtest/gtest.h>

#include "client/features/lobby/doors.h"
#include "client/screens/legacy_ui/widgets/button.h"
#include "client/servers/net/users/user_variables.h"
#include "sandbox/minigames/minigames.h"
#include "tests/support/started_game.h"

namespace test_support {

/// Somebody in the lobby who opens minigames, and the servers that play them.
class MinigameRun : public testing::Test, protected StartedGame {
protected:
    void SetUp() override {
        Start();
        ASSERT_TRUE(ComesToLobby());
        ASSERT_TRUE(Until([] { return KestrowLib::IGameClient::Current().PlayerVariables()->Coins > 0; }));
    }

    static KestrowLib::UserVariables& Player() { return *KestrowLib::IGameClient::Current().PlayerVariables(); }
    sandbox::Account& Account() { return *server.People().Find(Player().KestrowId()); }
    /// What the player is told is what the server has.
    bool Agree() {
        return Until([this] { return Player().Coins == Account().coins && Player().Credits == Account().credits; });
    }
    static bool AreCountersHeld() { return !KestrowLib::IGameClient::Current().NotifyVariablesUpdated(); }

    KestrowLib::Button* Find(const std::string& name) {
        const engine::SceneObject* const object = app->Scenes().FindObject(name);
        const bool isSeen = object && object->IsActiveInHierarchy() && object->Transform().WorldScale().x > 0;
        return isSeen ? object->Get<KestrowLib::Button>() : nullptr;
    }
    /// As soon as it is there and can be pressed.
    bool Touch(const std::string& name, double seconds = 30) {
        const auto canBeTouched = [&] { return Find(name) && !Find(name)->Disabled(); };
        if (!Until(canBeTouched, seconds)) return false;
        KestrowLib::Button& button = *Find(name);
        button.OnTouched(button);
        return true;
    }
    void FailPlays(bool fail) {
        backend.Options().mishap = [fail](const sandbox::BackendCall& call) {
            const bool isPlay = call.method == "POST" && call.path.find("/minigame/") != std::string::npos;
            return sandbox::CallMishap{.kind = fail && isPlay ? sandbox::CallMishap::Kind::Refused
                                                              : sandbox::CallMishap::Kind::None};
        };
    }
};

}  // namespace test_support
