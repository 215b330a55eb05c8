#pragma once

#include "client/base/core/behaviour/actor.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// On an object of the first scene: turns the bare program into a running client with all its services. What a game
/// does besides belongs into a derived class, see StartupScene.
class LaunchScene : public Kestrow::SDK::Behaviour::Actor {
protected:
    void OnAwake() override;
    void OnStart() override;

    /// From the moment the scene is loaded: builds the services. The derived one says when it is done.
    virtual engine::Task<> DoAwake();
    /// From the first frame on, beside the former: waits for the services and starts those that every scene needs.
    virtual engine::Task<> Start();

    bool finishedAwake_ = false;

private:
    engine::Task<> Watch(engine::Task<> step);
};

}  // namespace KestrowLib
