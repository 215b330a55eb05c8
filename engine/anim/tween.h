#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/anim/ease.h"
#include "engine/base/ref.h"
#include "engine/math/color.h"
#include "engine/math/vec.h"
#include "engine/tasks/task.h"

namespace engine {

class CanvasGroup;
class RectTransform;
class Renderer;
class Transform;

enum class LoopKind {
    Restart,
    Yoyo,         ///< there and back
    Incremental,  ///< goes on from where it ended
};

/// Changes something over a span of game time, from the value that it has at the first step. A copy is a handle to the
/// same motion, which goes on when the handle is dropped. It begins in the next frame pass by itself, and ends without
/// a word when its target dies.
class Tween {
public:
    Tween() = default;

    // How it moves; call these before its first step: MoveTo(pawn, place, 0.3f).SetEase(Ease::OutBack).SetDelay(1)
    Tween& SetEase(Ease ease);
    /// In place of an ease: the part of the way at the part of the time.
    Tween& SetCurve(std::function<float(float)> curve);
    Tween& SetDelay(float seconds);
    /// -1 never ends.
    Tween& SetLoops(int count, LoopKind kind = LoopKind::Restart);
    /// In the time that the time scale doesn't touch.
    Tween& SetUnscaled();
    Tween& OnComplete(std::function<void()> callback);

    void Play();
    void Pause();
    /// Back to the start values, and paused.
    void Rewind();
    void Restart();
    /// Jumps to the end.
    void Complete();
    /// Stops where it is; nothing is called.
    void Kill();

    bool IsActive() const;  ///< neither complete nor killed
    bool IsPlaying() const;
    bool IsComplete() const;
    /// Ends when it completed or was killed.
    Task<> Done() const;

    struct State;
    const std::shared_ptr<State>& GetState() const { return state_; }
    explicit Tween(std::shared_ptr<State> state) : state_(std::move(state)) {}

private:
    std::shared_ptr<State> state_;
};

/// `apply` gets the part of the way; `begin` runs right before the first one, to remember where it started.
Tween Animate(Tracked& target, float seconds, std::function<void()> begin, std::function<void(float)> apply);

/// Any property with a getter and a setter.
template <class T>
Tween Animate(Tracked& target, float seconds, std::function<T()> get, std::function<void(T)> set, T to) {
    auto from = std::make_shared<T>();
    return Animate(
        target, seconds, [from, get = std::move(get)] { *from = get(); },
        [from, set = std::move(set), to](float t) { set(Lerp(*from, to, t)); });
}

Tween MoveTo(Transform& target, Vec3 worldPosition, float seconds);
Tween MoveLocalTo(Transform& target, Vec3 localPosition, float seconds);
Tween ScaleTo(Transform& target, Vec3 scale, float seconds);
/// Degrees about the view axis, added to what it has.
Tween RotateBy(Transform& target, float degrees, float seconds);
Tween MoveAnchoredTo(RectTransform& target, Vec2 position, float seconds);
Tween ResizeTo(RectTransform& target, Vec2 sizeDelta, float seconds);
Tween ColorTo(Renderer& target, const Color& color, float seconds);
Tween FadeTo(Renderer& target, float alpha, float seconds);
Tween FadeTo(CanvasGroup& target, float alpha, float seconds);

struct Shake {
    float seconds = 0.5f;
    float strength = 3;
    int vibrato = 10;       ///< how often it changes its direction in a second
    float randomness = 90;  ///< degrees by which the direction strays
    bool fadesOut = true;
};
/// Returns to where it was.
Tween ShakePosition(Transform& target, const Shake& shake);
/// A push that swings back.
Tween PunchScale(Transform& target, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);

struct TweenPath {
    std::vector<Vec3> points;  ///< without the start
    bool smooth = false;       ///< through the points in a curve, else straight
    /// Called as each point is reached: 0 is the start, then the points in order.
    std::function<void(int)> onPoint;
    /// Turns the object so that it looks along its way, this part of the path ahead. 0: it doesn't turn.
    float lookAhead = 0;
};
/// Along a way at even speed.
Tween FollowPath(Transform& target, TweenPath path, float seconds);

/// Several motions and calls in one: each one appended starts when the former end.
class TweenSequence {
public:
    TweenSequence();

    TweenSequence& Append(Tween tween);
    /// With the tween or call that was added last.
    TweenSequence& Join(Tween tween);
    TweenSequence& AppendCall(std::function<void()> call);
    TweenSequence& AppendPause(float seconds);
    /// Starts by itself in the next frame pass, as every tween.
    Tween Start() { return Tween(state_); }
    operator Tween() const { return Tween(state_); }

private:
    std::shared_ptr<Tween::State> state_;
};

/// Stops all motions of this target, without completing them.
void KillTweensOf(const Tracked& target);

/// Runs all tweens; the application steps it at the start of each frame pass.
class TweenRunner {
public:
    void Step(float delta, float unscaledDelta);
    void Add(std::shared_ptr<Tween::State> tween) { tweens_.push_back(std::move(tween)); }
    void Remove(const Tween::State& tween);
    void KillOf(const Tracked& target);

private:
    std::vector<std::shared_ptr<Tween::State>> tweens_;
};

}  // namespace engine
