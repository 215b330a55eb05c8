#pragma once

#include "engine/app/application.h"
#include "engine/net/game_server_object.h"

namespace KestrowLib {

/// What the next login at the game server carries besides the usual: a server that sends the player to another one
/// says it. None: nothing.
struct LoginExtraParams {
    static engine::GameServerObject& Current() {
        return engine::Application::Current().Get<LoginExtraParams>().parameters;
    }
    engine::GameServerObject parameters = nullptr;
};

}  // namespace KestrowLib
