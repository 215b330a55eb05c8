#pragma once

#include <any>
#include <deque>
#include <string>
#include <vector>

#include "client/screens/fx/players/animation_player.h"
#include "client/screens/fx/sequences/timeline_tracks.h"
#include "client/screens/fx/sequences/tween_sequencer.h"

namespace Kestrow::SDK::Animation {

/// A moment of a timeline that tells something; only texts are heard by a TimelineNotificationReceiver.
struct SignalEmitter {
    static void Describe(engine::ClassBuilder<SignalEmitter>& type);
    float Time = 0;
    engine::Value Parameter;
};

/// A sequence under the name of an animation, with moments that tell something. The tracks on its object and below it
/// play along.
class PlayableDirector : public Tweening::Sequencer::TweenSequencer {
public:
    static void Describe(engine::ClassBuilder<PlayableDirector>& type);

    const std::string& Timeline() const { return timeline_; }
    void Play(bool loop);
    /// Nothing when it doesn't play.
    void Stop() override;
    /// At its end, too.
    React::Event<> OnStopped;

protected:
    void Complete(engine::TweenSequence& sequence) const override;
    void Frame() override;
    void OnDie() override;

private:
    void EndTracks();
    void OnEnded();

    std::string timeline_;
    std::vector<SignalEmitter> signals_;
    std::vector<engine::Ref<TimelineTrack>> playing_;
    float time_ = 0;  ///< of the tracks
};

/// On the object of a PlayableDirector: passes on what its timeline tells.
class TimelineNotificationReceiver : public engine::Component {
public:
    static constexpr const char* TIMELINE_EVENT_NAME = "TimelineNotification";

    void OnNotify(const engine::Value& parameter) const;
    React::Event<const AnimationEvent&> OnAnimationEvent;
};

/// Plays timelines, each the animation that it is named after. Those asked for while one plays wait for its end.
class TimelineAnimationPlayer : public Behaviour::Actor, public IAnimationPlayer {
public:
    static void Describe(engine::ClassBuilder<TimelineAnimationPlayer>& type);

    void Play(AnimationId id, bool loop = false, int trackIndex = 0) override;
    /// Without the delay: the end of the one before decides.
    void PlayQueued(AnimationId id, bool loop = false, float delay = 0, int trackIndex = 0) override;
    /// Without an id all of them, and nothing waits any more.
    void Stop(std::optional<AnimationId> id) override;
    bool IsPlaying() const override;
    bool IsPlaying(AnimationId id) const override;

protected:
    void OnAwake() override;

private:
    struct AnimationQueueItem {
        AnimationId id;
        bool loop;
    };
    /// The last one of that name.
    PlayableDirector* FindDirector(AnimationId id) const;
    void OnPlayableDirectorStopped();

    std::vector<engine::Ref<PlayableDirector>> playableDirectors_;
    std::deque<AnimationQueueItem> animationQueue_;
};

}  // namespace Kestrow::SDK::Animation
