#pragma once

#include "client/base/core/jobs/simple_mutex.h"
#include "engine/app/application.h"

namespace KestrowLib {

/// Switches of the whole app that several screens hold at once:
///   SceneMutexes::Current().BlockInput.Acquire();
struct SceneMutexes {
    /// Closed: the minigame of the lobby is hidden.
    SimpleMutex MiniGame{"MINIGAME"};
    /// Closed: motions that pause with the camera stand still.
    SimpleMutex CameraFreeze{"CAMERA_FREEZE"};
    /// Closed: older scenes take no input.
    SimpleMutex BlockInput{"BLOCK_INPUT"};
    /// Closed: a match asks the player something, and nothing may come in between.
    SimpleMutex Question{"QUESTION"};
    /// Closed: the game server is being logged in to again, and travels wait.
    SimpleMutex Reconnect{"RECONNECT"};

    static SceneMutexes& Current() { return engine::Application::Current().Get<SceneMutexes>(); }
};

}  // namespace KestrowLib
