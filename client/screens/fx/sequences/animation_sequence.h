#pragma once

#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/screens/fx/players/timeline_animation_player.h"

namespace Kestrow::SDK::Animation {

/// Who takes part in an animation sequence, and as what: "Killer".
struct TimelineActor {
    static void Describe(engine::ClassBuilder<TimelineActor>& type);
    std::string AssignedTrackGroup;
    engine::Ref<engine::SceneObject> Object;
};

/// What becomes of a sequence's object when it has ended.
enum class AnimationSequenceEndActions {
    None,  ///< a mistake: somebody has to say it
    Destroy,
    Deactivate,  ///< it waits for the next play of the same name
};
inline std::vector<engine::EnumValue> EnumNames(AnimationSequenceEndActions*) {
    return {{"None", 0}, {"Destroy", 1}, {"Deactivate", 2}};
}

/// A short scene that plays over another one and lets objects of that one take part. Sits on the root of its template;
/// what happens is told by its director and the director's tracks.
class AnimationSequence : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<AnimationSequence>& type);

    PlayableDirector& Director() const { return *director_; }
    /// Calls back at its end. One that still plays begins anew, and whoever waited for it is called at once.
    void Play(AnimationSequenceEndActions endAction, engine::Delegate<void()> onEnded);

private:
    void OnStopped();

    engine::Ref<PlayableDirector> director_;
    AnimationSequenceEndActions animationSequenceEndAction_ = AnimationSequenceEndActions::None;
    engine::Delegate<void()> onSequenceEndedAction_;
    int plays_ = 0;
};

}  // namespace Kestrow::SDK::Animation
