#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/screens/fx/players/animation_id.h"
#include "engine/render/renderer.h"

namespace engine {
class SkeletonPlayer;
}

// What a PlayableDirector does to others than its own objects. A track sits on the director's object or below it, and
// acts on whoever is bound to its group: {"class": "SkeletonTrack", "group": "Victim", "clips": [{"start": 0.3, …}]}.

namespace Kestrow::SDK::Animation {

class IAnimationPlayer;

/// Base of all tracks.
class TimelineTrack : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<TimelineTrack>& type);

    /// Empty: it acts on nobody from outside.
    const std::string& Group() const { return group_; }
    /// Takes from the object what it acts on. It stays until another object is bound.
    virtual void Bind(engine::SceneObject* /*object*/) {}

    // For the director.

    /// The end of its last clip.
    virtual float Duration() const = 0;
    virtual void Begin() {}
    /// Each frame, with the seconds since the beginning and since the last frame.
    virtual void Process(float time, float delta) = 0;
    virtual void End() {}

protected:
    /// Whether a clip begins in this frame.
    static bool IsReached(float start, float time, float delta) { return start < time && start >= time - delta; }

private:
    std::string group_;
};

/// Plays animations of a skeleton by their names.
class SkeletonTrack : public TimelineTrack {
public:
    struct Clip {
        static void Describe(engine::ClassBuilder<Clip>& type);
        float start = 0;
        std::string animation;
        bool loop = false;
    };
    static void Describe(engine::ClassBuilder<SkeletonTrack>& type);

    void Bind(engine::SceneObject* object) override;
    float Duration() const override { return clips_.empty() ? 0 : clips_.back().start; }
    void Process(float time, float delta) override;

private:
    std::vector<Clip> clips_;
    engine::Ref<engine::SkeletonPlayer> skeleton_;
};

/// Plays animations by their ids, whatever moves the figure.
class AnimationTrack : public TimelineTrack {
public:
    struct Clip {
        static void Describe(engine::ClassBuilder<Clip>& type);
        float start = 0;
        Game::Animation::AnimationId animation = Game::Animation::AnimationId::IDLE;
    };
    static void Describe(engine::ClassBuilder<AnimationTrack>& type);

    void Bind(engine::SceneObject* object) override;
    float Duration() const override { return clips_.empty() ? 0 : clips_.back().start; }
    void Process(float time, float delta) override;

private:
    std::vector<Clip> clips_;
    engine::Ref<engine::Component> player_;
};

/// Lets the renderer of an object be seen for a while, and hides it again.
class FadeTrack : public TimelineTrack {
public:
    static void Describe(engine::ClassBuilder<FadeTrack>& type);

    void Bind(engine::SceneObject* object) override;
    float Duration() const override { return start_ + duration_; }
    void Process(float time, float delta) override;
    void End() override;

private:
    engine::Ref<engine::Renderer> renderer_;
    float start_ = 0;
    float duration_ = 1;
    float fade_ = 0.15f;  ///< seconds to come and to go
    float alpha_ = 1;
};

/// A clip of a ChangeSortingLayerTrack: where the object is drawn meanwhile.
struct ChangeSortingLayerAsset {
    static void Describe(engine::ClassBuilder<ChangeSortingLayerAsset>& type);
    float start = 0;
    float duration = 1;
    std::string sortingLayer;  ///< empty: its own
    std::int32_t sortingOrder = 0;
};

/// Such a clip while it plays. Each play has a new one.
class ChangeSortingLayerBehaviour {
public:
    explicit ChangeSortingLayerBehaviour(const ChangeSortingLayerAsset& clip)
        : SortingLayer(clip.sortingLayer), SortingOrder(clip.sortingOrder) {}

    std::string SortingLayer;
    std::int32_t SortingOrder = 0;

    /// Changes the first renderer of the object, or of those below it, once.
    void ProcessFrame(engine::SceneObject* object);
    /// The clip rests: it is over when nothing of it is left after this frame.
    void OnBehaviourPause(float time, float duration, float delta) {
        if (duration <= time + delta) Restore();
    }
    void OnGraphStop() { Restore(); }

private:
    void Restore();

    engine::Ref<engine::Renderer> renderer_;
    std::string savedLayer_;  ///< empty until it has changed something
    std::int32_t savedOrder_ = 0;
};

/// Lifts an object in front of others, or puts it behind them, for the time of its clips.
class ChangeSortingLayerTrack : public TimelineTrack {
public:
    static void Describe(engine::ClassBuilder<ChangeSortingLayerTrack>& type);

    void Bind(engine::SceneObject* object) override { object_ = object; }
    float Duration() const override;
    void Begin() override;
    void Process(float time, float delta) override;
    void End() override;

protected:
    void OnDie() override {
        End();
        TimelineTrack::OnDie();
    }

private:
    std::vector<ChangeSortingLayerAsset> clips_;
    std::vector<ChangeSortingLayerBehaviour> playing_;
    engine::Ref<engine::SceneObject> object_;
};

}  // namespace Kestrow::SDK::Animation
