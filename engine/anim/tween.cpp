#include "engine/anim/tween.h"

#include <algorithm>
#include <cmath>

#include "engine/app/application.h"
#include "engine/console/console.h"
#include "engine/render/canvas.h"
#include "engine/render/renderer.h"
#include "engine/scene/rect_transform.h"

namespace engine {

struct Tween::State {
    Ref<Tracked> target;
    float seconds = 0;
    float delay = 0;
    int loops = 1;
    LoopKind loopKind = LoopKind::Restart;
    Ease ease = Ease::OutQuad;
    bool unscaled = false;
    std::function<float(float)> curve;
    std::function<void()> begin;
    std::function<void(float)> apply;
    std::vector<std::function<void()>> onComplete;

    // Of a sequence: its parts, each with its place in the sequence's time.
    struct Part {
        std::shared_ptr<State> tween;  ///< none for a call
        std::function<void()> call;
        float at;
        bool done = false;
    };
    std::vector<Part> parts;
    float lastStart = 0;

    enum { Playing, Paused, Completed, Killed } phase = Playing;
    bool begun = false;
    bool nested = false;  ///< a part of a sequence, which steps it
    float time = 0;       ///< delay included
    CompletionSource<> done;

    bool IsActive() const { return phase == Playing || phase == Paused; }
    bool LostTarget() const { return target.WasSet() && !target; }
    float Length() const { return loops < 0 ? -1 : delay + seconds * float(loops); }

    void Finish(bool completed) {
        if (!IsActive()) return;
        phase = completed ? Completed : Killed;
        if (completed)
            for (const auto& callback : std::exchange(onComplete, {})) callback();
        done.Complete();
    }

    /// Shows the motion as it is at this time.
    void Show(float now) {
        const float passed = now - delay;
        if (passed < 0) return;
        if (!std::exchange(begun, true) && begin) begin();
        float turns = seconds > 0 ? passed / seconds : float(loops < 0 ? 1 : loops);
        if (loops >= 0) turns = std::min(turns, float(loops));
        const bool atEnd = loops >= 0 && turns >= float(loops);
        const int turn = atEnd ? loops - 1 : int(turns);
        float t = atEnd ? 1 : turns - float(turn);
        if (loopKind == LoopKind::Yoyo && turn % 2 == 1) t = 1 - t;
        if (apply) apply((curve ? curve(t) : Apply(ease, t)) + (loopKind == LoopKind::Incremental ? float(turn) : 0));
        if (!parts.empty()) ShowParts(t * seconds, turn);
    }

    void ShowParts(float now, int turn) {
        if (turn != partsTurn) {
            partsTurn = turn;
            for (Part& part : parts) part.done = false;
        }
        for (std::size_t i = 0; i < parts.size() && IsActive(); ++i) {
            if (parts[i].done || now < parts[i].at) continue;
            const auto tween = parts[i].tween;
            if (!tween) {
                parts[i].done = true;
                const auto call = parts[i].call;
                call();
                continue;
            }
            const float local = now - parts[i].at;
            parts[i].done = tween->loops >= 0 && local >= tween->Length();
            if (tween->phase == Killed || tween->LostTarget()) continue;
            tween->Show(local);
            if (parts[i].done) tween->Finish(true);
        }
    }
    int partsTurn = 0;

    /// Takes back what was shown, the last part first.
    void ShowStart() {
        if (phase == Killed || LostTarget()) return;
        if (begun && apply) apply(0);
        for (std::size_t i = parts.size(); i-- > 0;) {
            parts[i].done = false;
            if (const auto tween = parts[i].tween) tween->ShowStart();
        }
    }

    void KillOf(const Tracked& dropped) {
        if (target == &dropped) Finish(false);
        for (const Part& part : parts)
            if (part.tween) part.tween->KillOf(dropped);
    }

    void Step(float delta) {
        if (phase != Playing) return;
        if (LostTarget()) return Finish(false);
        time += delta;
        Show(time);
        if (loops >= 0 && time >= Length()) Finish(true);
    }
};

namespace {

TweenRunner& Runner() { return Application::Current().Get<TweenRunner>(); }

std::shared_ptr<Tween::State> MakeState(float seconds) {
    auto state = std::make_shared<Tween::State>();
    state->seconds = std::max(0.f, seconds);
    Runner().Add(state);
    return state;
}

}  // namespace

Tween& Tween::SetEase(Ease ease) {
    state_->ease = ease;
    return *this;
}
Tween& Tween::SetCurve(std::function<float(float)> curve) {
    state_->curve = std::move(curve);
    return *this;
}
Tween& Tween::SetDelay(float seconds) {
    state_->delay = std::max(0.f, seconds);
    return *this;
}
Tween& Tween::SetLoops(int count, LoopKind kind) {
    state_->loops = count < 0 ? -1 : std::max(1, count);
    state_->loopKind = kind;
    return *this;
}
Tween& Tween::SetUnscaled() {
    state_->unscaled = true;
    return *this;
}
Tween& Tween::OnComplete(std::function<void()> callback) {
    state_->onComplete.push_back(std::move(callback));
    return *this;
}

void Tween::Play() {
    if (state_ && state_->phase == State::Paused) state_->phase = State::Playing;
}
void Tween::Pause() {
    if (state_ && state_->phase == State::Playing) state_->phase = State::Paused;
}
void Tween::Rewind() {
    if (!state_ || !state_->IsActive()) return;
    state_->time = 0;
    state_->ShowStart();
    state_->phase = State::Paused;
}
void Tween::Restart() {
    Rewind();
    Play();
}
void Tween::Complete() {
    if (!IsActive() || state_->loops < 0 || state_->LostTarget()) return Kill();
    state_->time = state_->Length();
    state_->Show(state_->time);
    state_->Finish(true);
}
void Tween::Kill() {
    if (state_) state_->Finish(false);
}

bool Tween::IsActive() const { return state_ && state_->IsActive(); }
bool Tween::IsPlaying() const { return state_ && state_->phase == State::Playing; }
bool Tween::IsComplete() const { return state_ && state_->phase == State::Completed; }
Task<> Tween::Done() const { return state_ ? state_->done.Task() : Task<>::Done(); }

Tween Animate(Tracked& target, float seconds, std::function<void()> begin, std::function<void(float)> apply) {
    auto state = MakeState(seconds);
    state->target = &target;
    state->begin = std::move(begin);
    state->apply = std::move(apply);
    return Tween(std::move(state));
}

Tween MoveTo(Transform& target, Vec3 worldPosition, float seconds) {
    return Animate<Vec3>(
        target, seconds, [&] { return target.Position(); }, [&](Vec3 v) { target.SetPosition(v); }, worldPosition);
}

Tween MoveLocalTo(Transform& target, Vec3 localPosition, float seconds) {
    return Animate<Vec3>(
        target, seconds, [&] { return target.LocalPosition(); }, [&](Vec3 v) { target.SetLocalPosition(v); },
        localPosition);
}

Tween ScaleTo(Transform& target, Vec3 scale, float seconds) {
    return Animate<Vec3>(
        target, seconds, [&] { return target.LocalScale(); }, [&](Vec3 v) { target.SetLocalScale(v); }, scale);
}

Tween RotateBy(Transform& target, float degrees, float seconds) {
    auto from = std::make_shared<Rotation>();
    return Animate(
        target, seconds, [&target, from] { *from = target.LocalRotation(); },
        [&target, from, degrees](float t) { target.SetLocalRotation(Rotation::AroundZ(degrees * t) * *from); });
}

Tween MoveAnchoredTo(RectTransform& target, Vec2 position, float seconds) {
    return Animate<Vec2>(
        target, seconds, [&] { return target.AnchoredPosition(); }, [&](Vec2 v) { target.SetAnchoredPosition(v); },
        position);
}

Tween ResizeTo(RectTransform& target, Vec2 sizeDelta, float seconds) {
    return Animate<Vec2>(
        target, seconds, [&] { return target.SizeDelta(); }, [&](Vec2 v) { target.SetSizeDelta(v); }, sizeDelta);
}

Tween ColorTo(Renderer& target, const Color& color, float seconds) {
    return Animate<Color>(
        target, seconds, [&] { return target.Color(); }, [&](Color c) { target.SetColor(c); }, color);
}

Tween FadeTo(Renderer& target, float alpha, float seconds) {
    return Animate<float>(
        target, seconds, [&] { return target.Alpha(); }, [&](float a) { target.SetAlpha(a); }, alpha);
}

Tween FadeTo(CanvasGroup& target, float alpha, float seconds) {
    return Animate<float>(
        target, seconds, [&] { return target.Alpha(); }, [&](float a) { target.SetAlpha(a); }, alpha);
}

Tween ShakePosition(Transform& target, const Shake& shake) {
    struct Way {
        Vec3 home;
        std::vector<Vec3> stops;
    };
    auto way = std::make_shared<Way>();
    const auto begin = [&target, way, shake] {
        Random& random = Application::Current().Random();
        way->home = target.LocalPosition();
        const int count = std::max(2, int(float(shake.vibrato) * shake.seconds));
        float angle = random.Between(0.f, 360.f);
        way->stops.assign(1, {});
        for (int i = 1; i < count; ++i) {
            const float strength = shake.strength * (shake.fadesOut ? 1 - float(i) / float(count) : 1);
            angle += 180 + random.Between(-shake.randomness, shake.randomness);
            way->stops.push_back(Rotation::AroundZ(angle) * Vec3{strength, 0});
        }
        way->stops.push_back({});
    };
    const auto apply = [&target, way](float t) {
        const float at = t * float(way->stops.size() - 1);
        const std::size_t i = std::min(std::size_t(at), way->stops.size() - 2);
        target.SetLocalPosition(way->home + Lerp(way->stops[i], way->stops[i + 1], at - float(i)));
    };
    return Animate(target, shake.seconds, begin, apply).SetEase(Ease::Linear);
}

Tween PunchScale(Transform& target, Vec3 by, float seconds, int vibrato, float elasticity) {
    auto home = std::make_shared<Vec3>();
    const auto apply = [&target, home, by, seconds, vibrato, elasticity](float t) {
        const float swing = std::sin(t * seconds * float(vibrato) * Pi) * (1 - t) * (1 - t);
        target.SetLocalScale(*home + by * (swing < 0 ? swing * elasticity : swing));
    };
    return Animate(
               target, seconds, [&target, home] { *home = target.LocalScale(); }, apply)
        .SetEase(Ease::Linear);
}

namespace {

/// The way of a path tween, measured so that equal times are equal lengths.
struct MeasuredPath {
    std::vector<Vec3> points;  // the start first
    std::vector<Vec3> samples;
    std::vector<float> lengths;    // at each sample, from the start
    std::vector<float> reachedAt;  // for each point
    int reported = -1;

    void Measure(bool smooth) {
        const int steps = smooth ? 12 : 1;
        samples.assign(1, points[0]);
        lengths.assign(1, 0);
        reachedAt.assign(1, 0);
        for (std::size_t i = 0; i + 1 < points.size(); ++i) {
            const Vec3 a = points[i ? i - 1 : 0], b = points[i], c = points[i + 1];
            const Vec3 d = points[std::min(i + 2, points.size() - 1)];
            for (int k = 1; k <= steps; ++k) {
                const float t = float(k) / float(steps), t2 = t * t, t3 = t2 * t;
                const Vec3 p =
                    !smooth ? c
                            : (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * t2 + (b * 3 - a - c * 3 + d) * t3) *
                                  0.5f;
                lengths.push_back(lengths.back() + (p - samples.back()).Length());
                samples.push_back(p);
            }
            reachedAt.push_back(lengths.back());
        }
    }
    Vec3 At(float part) const {
        const float length = part * lengths.back();
        const auto behind = std::upper_bound(lengths.begin(), lengths.end(), length);
        if (behind == lengths.end()) return samples.back();
        const std::size_t i = std::size_t(behind - lengths.begin());
        if (i == 0) return samples.front();
        const float span = lengths[i] - lengths[i - 1];
        return Lerp(samples[i - 1], samples[i], span > 0 ? (length - lengths[i - 1]) / span : 1);
    }
};

}  // namespace

Tween FollowPath(Transform& target, TweenPath path, float seconds) {
    auto way = std::make_shared<MeasuredPath>();
    const auto begin = [&target, way, points = path.points, smooth = path.smooth] {
        way->points.assign(1, target.Position());
        way->points.insert(way->points.end(), points.begin(), points.end());
        way->Measure(smooth);
    };
    const auto apply = [&target, way, onPoint = path.onPoint, ahead = path.lookAhead](float t) {
        if (t <= 0) way->reported = std::min(way->reported, -1);
        const Vec3 place = way->At(t);
        target.SetPosition(place);
        if (ahead > 0) {
            const Vec3 way2d = way->At(std::min(1.f, t + ahead)) - place;
            if (way2d.SquaredLength() > 0)
                target.SetWorldRotation(Rotation::AroundZ(std::atan2(way2d.y, way2d.x) * RadiansToDegrees));
        }
        const float length = t * way->lengths.back() * 1.00001f;
        while (onPoint && way->reported + 1 < int(way->reachedAt.size()) &&
               (t >= 1 || way->reachedAt[std::size_t(way->reported + 1)] <= length))
            onPoint(++way->reported);
    };
    return Animate(target, seconds, begin, apply).SetEase(Ease::InOutQuad);
}

TweenSequence::TweenSequence() : state_(MakeState(0)) { state_->ease = Ease::Linear; }

TweenSequence& TweenSequence::Append(Tween tween) {
    state_->lastStart = state_->seconds;
    return Join(std::move(tween));
}

TweenSequence& TweenSequence::Join(Tween tween) {
    const auto& part = tween.GetState();
    Runner().Remove(*part);
    part->nested = true;
    state_->parts.push_back({part, {}, state_->lastStart});
    state_->seconds = std::max(state_->seconds, state_->lastStart + std::max(0.f, part->Length()));
    return *this;
}

TweenSequence& TweenSequence::AppendCall(std::function<void()> call) {
    state_->lastStart = state_->seconds;
    state_->parts.push_back({nullptr, std::move(call), state_->lastStart});
    return *this;
}

TweenSequence& TweenSequence::AppendPause(float seconds) {
    state_->seconds += seconds;
    state_->lastStart = state_->seconds;
    return *this;
}

void KillTweensOf(const Tracked& target) {
    if (Application::Exists()) Runner().KillOf(target);
}

void TweenRunner::Step(float delta, float unscaledDelta) {
    // What is added now begins in the next frame.
    const std::size_t count = tweens_.size();
    for (std::size_t i = 0; i < count && i < tweens_.size(); ++i) {
        const auto tween = tweens_[i];
        try {
            tween->Step(tween->unscaled ? unscaledDelta : delta);
        } catch (const std::exception& e) {
            LogException(std::string("A motion failed and was stopped: ") + e.what());
            tween->Finish(false);
        }
    }
    std::erase_if(tweens_, [](const auto& tween) { return !tween->IsActive(); });
}

void TweenRunner::Remove(const Tween::State& tween) {
    std::erase_if(tweens_, [&](const auto& held) { return held.get() == &tween; });
}

void TweenRunner::KillOf(const Tracked& target) {
    const auto tweens = tweens_;
    for (const auto& tween : tweens) tween->KillOf(target);
}

}  // namespace engine
