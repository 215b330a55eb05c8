#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/anim/animation_curve.h"
#include "engine/assets/data_asset.h"
#include "engine/base/ref.h"

namespace engine {

class Component;
class SceneObject;
struct Member;

/// Changes values of an object, and of what lies below it, over time. ClipPlayer and Animator play it. A data asset:
///   {"class": "AnimationClip", "length": 0.5, "tracks": [
///        {"target": "Face", "member": "position.y", "curve": [{"time": 0}, {"time": 0.5, "value": 20}]},
///        {"member": "SpriteRenderer.color.a", "curve": [{"time": 0, "value": 1}, {"time": 0.5}]}],
///    "events": [{"time": 0.2, "member": "tiggerAnimNotify", "text": "hit"}]}
/// A member is "position", "scale" or "angle" of the object itself, or a described one of a component; of colours and
/// vectors it names the part.
class AnimationClip : public DataAsset {
public:
    static void Describe(ClassBuilder<AnimationClip>& type);

    struct Track {
        static void Describe(ClassBuilder<Track>& type);
        std::string target;  ///< the path of an object below; empty: the one that plays
        std::string member;
        AnimationCurve curve;
    };
    /// Gives a text to the first component of the object that has such a member, or runs the operation of that name.
    struct Event {
        static void Describe(ClassBuilder<Event>& type);
        float time = 0;
        std::string member;
        std::string text;
    };

    float Length = 1;  ///< seconds
    bool Loop = false;
    std::vector<Track> Tracks;
    std::vector<Event> Events;

protected:
    void Loaded() override;
};

/// A clip on the way over one object. What it changes is looked up once; a member that there isn't is logged.
class ClipMotion {
public:
    ClipMotion(std::shared_ptr<const AnimationClip> clip, SceneObject& object);

    const std::shared_ptr<const AnimationClip>& Clip() const { return clip_; }
    float Time() const { return time_; }
    /// Without the events between.
    void SetTime(float time);
    /// Goes on by so much, below 0 backwards, and raises the events on its way. True when it has come to its end; a
    /// clip that loops has none.
    bool Advance(float seconds);

private:
    struct Place {
        const AnimationCurve* curve;
        Ref<SceneObject> object;
        Ref<Component> component;  ///< none: the place of the object itself
        const Member* member = nullptr;
        std::string own;  ///< of the object: "position"
        int part = 0;
        std::shared_ptr<void> value;  ///< room for what the member holds
    };
    Place Find(const AnimationClip::Track& track) const;
    static void Write(Place& place, float value);
    void Sample();
    void Raise(float from, float to) const;

    std::shared_ptr<const AnimationClip> clip_;
    Ref<SceneObject> object_;
    std::vector<Place> places_;
    float time_ = 0;
};

}  // namespace engine
