#pragma once

#include <functional>
#include <vector>

#include "client/screens/fx/actions/node_action.h"
#include "engine/math/rotation.h"
#include "engine/math/vec.h"

namespace engine {
class ClipPlayer;
class SpriteRenderer;
}  // namespace engine

namespace KestrowLib {

class Node;

// What node actions can do. Places are relative to the parent of the target unless they are `absolut`, seconds come
// first, and without an interpolator the way is even.

/// Keeps its depth.
class NodeActionMoveTo : public NodeAction {
public:
    static NodeActionPtr Create(float duration, engine::Vec2 position, bool absolut = false,
                                Interpolator::Ptr interpolator = {});
    NodeActionMoveTo(float duration, engine::Vec2 position, bool absolut);

protected:
    void FetchNodeProperties() override;
    void PerformActionLogic() override { MoveBetween(initialPosition_, finalPosition_); }
    engine::Vec2 PlaceOf(const engine::Transform& transform) const;
    void MoveBetween(engine::Vec2 from, engine::Vec2 to);

private:
    engine::Vec2 initialPosition_, finalPosition_;
    bool absolut_;
};

/// From one to the other, wherever they are by then.
class NodeActionMoveBetween : public NodeActionMoveTo {
public:
    static NodeActionPtr Create(float duration, engine::Transform* startTransform, engine::Transform* endTransform,
                                bool absolut = false, Interpolator::Ptr interpolator = {});
    NodeActionMoveBetween(float duration, engine::Transform* start, engine::Transform* end, bool absolut);

protected:
    void PerformActionLogic() override;

private:
    engine::Ref<engine::Transform> start_, end_;
};

/// To an angle, in degrees counter-clockwise. The number is what changes: from 350 to 10 is the long way back.
class NodeActionRotateTo : public NodeAction {
public:
    static NodeActionPtr Create(float duration, float degrees, bool absolut = false,
                                Interpolator::Ptr interpolator = {});
    NodeActionRotateTo(float duration, float degrees, bool absolut);

protected:
    void FetchNodeProperties() override;
    void PerformActionLogic() override;

private:
    float initialRotation_ = 0, degrees_;
    bool absolut_;
};

/// The short way, at even speed with `slerp`.
class NodeActionRotateToQuat : public NodeAction {
public:
    static NodeActionPtr Create(float duration, const engine::Rotation& targetRotation, bool absolut = false,
                                bool slerp = false, Interpolator::Ptr interpolator = {});
    NodeActionRotateToQuat(float duration, const engine::Rotation& target, bool absolut, bool slerp);

protected:
    void FetchNodeProperties() override;
    void PerformActionLogic() override;

private:
    engine::Rotation initialRotation_, targetRotation_;
    bool absolut_, slerp_;
};

class NodeActionScaleTo : public NodeAction {
public:
    /// `spriteOnly` leaves what lies below the target as it is.
    static NodeActionPtr Create(float duration, float scale, bool spriteOnly = false);
    static NodeActionPtr Create(float duration, float scaleX, float scaleY, bool spriteOnly = false, float scaleZ = 1);
    NodeActionScaleTo(float duration, engine::Vec3 scale, bool spriteOnly);

protected:
    void FetchNodeProperties() override;
    void PerformActionLogic() override;

private:
    engine::Vec3 initialScale_, finalScale_;
    bool scaleSprite_;
    engine::Ref<engine::SpriteRenderer> sprite_;
};

/// Fades the target with all below it, from the opacity that it has at each moment. Only for nodes.
class NodeActionAlphaTo : public NodeAction {
public:
    static NodeActionPtr Create(float duration, float alpha, Interpolator::Ptr interpolator = {});
    NodeActionAlphaTo(float duration, float alpha);

protected:
    void FetchNodeProperties() override;
    void PerformActionLogic() override;

private:
    engine::Ref<Node> node_;
    float finalAlpha_;
};

/// From invisible to opaque. Makes the target a node.
class NodeActionFadeIn : public NodeAction {
public:
    static NodeActionPtr Create(float duration, Interpolator::Ptr interpolator = {});
    explicit NodeActionFadeIn(float duration) : NodeAction(duration) {}

protected:
    void FetchNodeProperties() override;
    void PerformActionLogic() override;
    virtual float Opacity() const { return Eval(0, 1); }

private:
    engine::Ref<Node> node_;
};

class NodeActionFadeOut : public NodeActionFadeIn {
public:
    static NodeActionPtr Create(float duration, Interpolator::Ptr interpolator = {});
    using NodeActionFadeIn::NodeActionFadeIn;

protected:
    float Opacity() const override { return 1 - Eval(0, 1); }
};

class NodeActionDelay : public NodeAction {
public:
    static NodeActionPtr Create(float duration) { return std::make_shared<NodeActionDelay>(duration); }
    explicit NodeActionDelay(float duration) : NodeAction(duration) {}
};

/// Plays the default clip of a ClipPlayer, in reverse from its end, and ends with it.
class NodeActionPlayAnimation : public NodeAction {
public:
    static NodeActionPtr Create(engine::ClipPlayer* animation);
    explicit NodeActionPlayAnimation(engine::ClipPlayer* animation);

    void Run() override;

protected:
    bool ActionHasEnded() const override;

private:
    engine::Ref<engine::ClipPlayer> animation_;
};

/// Calls once, in its first update.
class NodeActionInvoke : public NodeAction {
public:
    static NodeActionPtr Create(engine::Delegate<void()> func) {
        return std::make_shared<NodeActionInvoke>(std::move(func));
    }
    explicit NodeActionInvoke(engine::Delegate<void()> func) : func_(std::move(func)) {}

protected:
    void PerformActionLogic() override { func_(); }

private:
    engine::Delegate<void()> func_;
};

}  // namespace KestrowLib
