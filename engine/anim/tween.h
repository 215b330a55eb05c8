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

enum class LoopKind {
    Restart,
    Yoyo,         ///< there and back
    Incremental,  ///< goes on from where it ended
};
inline std::vector<EnumValue> EnumNames(LoopKind*) { return {{"Restart", 0}, {"Yoyo", 1}, {"Incremental", 2}}; }

/// Changes something over a span of game time, from the value that it has at the first step. A copy is a handle to the
/// same motion, which goes on when the handle is dropped. It begins in the next frame pass by itself, and ends without
/// a word when its target dies. For the motions there are see tween_targets.h.
class Tween {
public:
    Tween() = default;

    // How it moves; call these before its first step: MoveTo(pawn, place, 0.3f).SetEase(Ease::OutBack).SetDelay(1)
    Tween& SetEase(Ease ease);
    /// In place of an ease: the part of the way at the part of the time.
    Tween& SetCurve(std::function<float(float)> curve);
    Tween& SetDelay(float seconds);
    /// The end is that far from the start. Not for colours, shakes and the like.
    Tween& SetRelative();
    /// -1 never ends.
    Tween& SetLoops(int count, LoopKind kind = LoopKind::Restart);
    Tween& OnComplete(std::function<void()> callback);

    void Play();
    void Pause();
    /// Back to the start values, also of one that has completed. One that hasn't is paused.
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

/// The same for what can go on beyond its end: `makeRelative` runs after `begin` when the end is told from the start.
Tween AnimateStraight(Tracked& target, float seconds, std::function<void()> begin, std::function<void(float)> apply,
                      std::function<void()> makeRelative);

/// Any property with a getter and a setter.
template <class T>
Tween Animate(Tracked& target, float seconds, std::function<T()> get, std::function<void(T)> set, T to) {
    struct Way {
        T from, to;
    };
    auto way = std::make_shared<Way>(Way{{}, to});
    std::function<void()> makeRelative;
    if constexpr (requires { to + to; }) makeRelative = [way] { way->to = way->from + way->to; };
    return AnimateStraight(
        target, seconds, [way, get = std::move(get)] { way->from = get(); },
        [way, set = std::move(set)](float t) { set(Lerp(way->from, way->to, t)); }, std::move(makeRelative));
}

/// Several motions and calls in one:
///   TweenSequence().Append(MoveTo(card, place, 0.3f)).Join(FadeTo(card, 1, 0.2f)).AppendCall([] { … }).Start();
class TweenSequence {
public:
    TweenSequence();

    /// When all that was added before has ended.
    TweenSequence& Append(Tween tween);
    /// When what was added last begins to move or is called. The tween's own delay comes on top, here and above.
    TweenSequence& Join(Tween tween);
    TweenSequence& AppendCall(std::function<void()> call);
    TweenSequence& AppendPause(float seconds);
    // At a time of the sequence's own; what is joined next isn't touched by it.

    TweenSequence& Insert(float at, Tween tween);
    TweenSequence& InsertCall(float at, std::function<void()> call);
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
    void Step(float delta);
    void Add(std::shared_ptr<Tween::State> tween) { tweens_.push_back(std::move(tween)); }
    void Remove(const Tween::State& tween);
    void KillOf(const Tracked& target);

private:
    std::vector<std::shared_ptr<Tween::State>> tweens_;
};

}  // namespace engine

#include "engine/anim/tween_targets.h"
