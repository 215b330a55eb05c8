#pragma once

#include "client/shell/boot/launch_scene.h"

namespace KestrowLib {

/// The first thing that the program does: makes sure of the space that it needs, brings up everything that later scenes
/// stand on, and goes to the entry scene.
class StartupScene : public LaunchScene {
protected:
    engine::Task<> DoAwake() override;
    engine::Task<> Start() override;

private:
    engine::Task<> CheckDiskSpace();
    void StartupVersionChecks();
    void TravelToEntry();
};

}  // namespace KestrowLib
