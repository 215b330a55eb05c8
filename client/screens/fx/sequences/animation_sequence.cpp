/*
 * Names the data fields of TimelineActor and AnimationSequence for the engine; how a sequence
 * plays and ends is defined in animation_sequence_service.cpp.
 */
#include "client/screens/fx/sequences/animation_sequence.h"

namespace Kestrow::SDK::Animation {

void TimelineActor::Describe(engine::ClassBuilder<TimelineActor>& type) {
    type.Field("trackGroup", &TimelineActor::AssignedTrackGroup).Field("object", &TimelineActor::Object);
}

void AnimationSequence::Describe(engine::ClassBuilder<AnimationSequence>& type) {
    type.Base<Actor>().Field("director", &AnimationSequence::director_);
}

}  // namespace Kestrow::SDK::Animation
