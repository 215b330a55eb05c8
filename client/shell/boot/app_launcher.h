#pragma once

#include <memory>

#include "client/base/core/ioc/loader.h"
#include "engine/scene/component.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Brings the services up, once for the whole run: makes the loader that the project settings name, loads it and lets
/// the platform's launch service take its step. An error of these goes to the caller: without its services the game
/// can't start.
class AppLauncher {
public:
    /// Calls back when the services are there; at once when they are there already.
    static void Launch(engine::Delegate<void()> onFinished = {});
    /// Launches, for whoever waits for the end of it.
    static engine::Task<> LaunchRuntime();
};

/// On an object of a scene that can also be opened by itself, without the start before it.
class AppLauncherAutoRunner : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<AppLauncherAutoRunner>&) {}

protected:
    void Created() override { AppLauncher::Launch(); }
};

}  // namespace KestrowLib
