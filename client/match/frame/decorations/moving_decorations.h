#pragma once

#include <vector>

#include "client/base/core/game_names.h"
#include "engine/anim/tween.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/rect_transform.h"

namespace TandrelRudivirod::Presentation {

/// Dots that hop one after the other while something loads.
class LoadingDots : public Actor {
public:
    static void Describe(ClassBuilder<LoadingDots>& type);

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;

private:
    engine::Routine Bounce();

    std::vector<Ref<SceneObject>> dots_;
    float bounceHeight_ = 10;
    float repeatTime_ = 1;  ///< from one turn to the next; no shorter than all hops
    float bounceTime_ = 0.25f;
    engine::RoutineHandle cycle_;
    std::vector<engine::Tween> hops_;
};

/// Drifts to the lower left by `delta` units and grows as much, then begins anew: a pattern that never ends.
class LoopBackground : public Actor {
public:
    static void Describe(ClassBuilder<LoopBackground>& type);

protected:
    void OnStart() override;
    void OnDie() override;

private:
    Ref<engine::RectTransform> rectTransform_;
    float speed_ = 0;  ///< units a second
    float delta_ = 600;
    engine::Tween position_, size_;
};

/// Turns clockwise, once a second.
class SpinningImage : public engine::Component {
public:
    static constexpr float TIME_TO_DO_ONE_SPIN = 1;

    static void Describe(ClassBuilder<SpinningImage>& type);

protected:
    void FirstFrame() override;
    void Destroyed() override { spin_.Kill(); }

private:
    Ref<engine::SpriteRenderer> image_;  ///< none: that of its own object
    engine::Tween spin_;
};

/// Turns on and on, by so many degrees in each `speed` seconds.
class RotatingObject : public Actor {
public:
    static void Describe(ClassBuilder<RotatingObject>& type);

protected:
    void OnStart() override;
    void OnDie() override;

private:
    engine::Vec3 rotation_;
    float speed_ = 1;
    engine::Tween turning_;
};

}  // namespace TandrelRudivirod::Presentation
