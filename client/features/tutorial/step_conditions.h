#pragma once

#include <memory>

#include "client/features/tutorial/step_records.h"
#include "engine/scene/scene_object.h"

namespace Kestrow::SDK::Tutorial {

/// Watches for what the player has to do, from its creation on.
class ITutorialUICondition : public virtual engine::Tracked {
public:
    /// Once in each frame. Time counts while the player sees the step, or would if all of it were there.
    virtual bool Validate(bool isTimeRunning) = 0;
    /// False for what comes by itself.
    virtual bool NeedsPlayer() const { return true; }
    virtual bool IsMetByTapOn(const engine::SceneObject&) const { return false; }

    /// None for an unknown type, which the log tells.
    static std::shared_ptr<ITutorialUICondition> Create(const TutorialCondition& condition);
};

}  // namespace Kestrow::SDK::Tutorial
