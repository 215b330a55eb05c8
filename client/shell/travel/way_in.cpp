#include "client/shell/travel/way_in.h"

#include "client/base/core/neighbours/i_traveler.h"
#include "client/servers/settings/project/scene_settings.h"

namespace KestrowLib {
namespace {

/// In seconds. Players who wait longer for their lobby don't wait for us.
constexpr double LongestWait = 10;

bool IsIn() {
    const ITraveler& traveler = ITraveler::Current();
    const auto& scenes = Settings::SceneSettings::Current();
    const std::string scene = traveler.Destination();
    return !traveler.IsOnTheWay() && scene != scenes.EntryScene.SceneName && scene != scenes.LoginScene.SceneName;
}

}  // namespace

engine::FrameWait AfterTheWayIn() { return engine::UntilOrAfter(LongestWait, IsIn); }

}  // namespace KestrowLib
