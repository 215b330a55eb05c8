#pragma once

#include <string>
#include <vector>

#include "client/core/game_names.h"
#include "engine/tasks/task.h"

namespace Kestrow::SDK::Animation {

/// Who takes part in an animation sequence, and as what: "Killer".
struct TimelineActor {
    std::string AssignedTrackGroup;
    engine::Ref<engine::SceneObject> Object;
};

/// A short scene that plays over another one and lets objects of that one take part. Sits on the root of its template.
class AnimationSequence : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<AnimationSequence>& type) { type.Base<Actor>(); }

    /// Ends with the scene. One that still plays begins anew.
    virtual engine::Task<> Play(std::vector<TimelineActor> actors) = 0;

protected:
    /// None when nobody has this part.
    static engine::SceneObject* Find(const std::vector<TimelineActor>& actors, std::string_view trackGroup);
};

}  // namespace Kestrow::SDK::Animation
