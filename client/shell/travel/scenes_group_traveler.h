#pragma once

#include <memory>

#include "client/base/core/behaviour/actor.h"
#include "client/shell/travel/scenes_group.h"

namespace KestrowLib {

/// A way out of a screen, for buttons and animations of scene files:
///   {"class": "ScenesGroupTraveler", "scenesGroupAsset": "scene_groups/lobby"}
///   "onClick": [{"target": "../Way", "member": "TravelToScene"}]
class ScenesGroupTraveler : public Kestrow::SDK::Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<ScenesGroupTraveler>& type);

    /// Stays here without a group.
    void TravelToScene();

private:
    std::shared_ptr<Kestrow::SDK::Scenes::ScenesGroupAsset> scenesGroupAsset_;
};

}  // namespace KestrowLib
