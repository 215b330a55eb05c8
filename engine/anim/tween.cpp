/*
 * Runs motions and sequences, each kept in a State that its handles share. MakeState gives a new
 * state to the runner, and Insert takes it out again, so that a part moves through its sequence
 * alone. The runner's Step adds time and calls Show, which turns it into a turn and a part of the
 * way for apply. In a sequence Show hands the time within the turn to ShowTurn and ShowParts,
 * which call Show on the parts. Finish is the way out of Playing and Paused: it sets the last
 * phase, calls onComplete if completed, and ends the task.
 */
#include "engine/anim/tween.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/console/console.h"

namespace engine {

struct Tween::State {
    Ref<Tracked> target;
    float seconds = 0;
    float delay = 0;
    int loops = 1;
    LoopKind loopKind = LoopKind::Restart;
    Ease ease = Ease::OutQuad;
    bool isRelative = false;
    std::function<float(float)> curve;
    std::function<void()> begin;
    std::function<void(float)> apply;
    std::function<void()> makeRelative;
    bool isStraight = false;  ///< goes on beyond its end
    std::vector<std::function<void()>> onComplete;

    // Of a sequence: its parts, each with its place in the sequence's time.
    struct Part {
        std::shared_ptr<State> tween;  ///< none for a call
        std::function<void()> call;
        float at;

        // A part that loops for ever has Length -1, so it gets the largest time instead and counts
        // as running at any later time.
        float End() const {
            if (!tween) return at;
            return tween->loops < 0 ? std::numeric_limits<float>::max() : at + tween->Length();
        }
    };
    std::vector<Part> parts;
    float lastStart = 0;  ///< when the part that was added last begins to move
    // -1 lies before all times from 0 on, so that a call or motion placed at 0 still counts as
    // new.
    float shown = -1;     ///< the place in the turn's time up to which the parts were shown
    int turnShown = 0;

    enum { Playing, Paused, Completed, Killed } phase = Playing;
    bool begun = false;
    float time = 0;       ///< delay included
    int turnsAround = 0;  ///< that the sequence around it has gone on from where it ended
    CompletionSource<> done;

    bool IsActive() const { return phase == Playing || phase == Paused; }
    bool LostTarget() const { return target.WasSet() && !target; }
    bool CanShow() const { return phase != Killed && !LostTarget(); }
    float Length() const { return loops < 0 ? -1 : delay + seconds * float(loops); }

    // The first call decides; later ones do nothing. The phase is set before the callbacks run, so
    // one that kills or completes this tween again has no effect. The task ends for a killed one
    // too.
    void Finish(bool completed) {
        if (!IsActive()) return;
        phase = completed ? Completed : Killed;
        if (completed)
            for (const auto& callback : std::exchange(onComplete, {})) callback();
        done.Complete();
    }

    /// Shows the motion as it is at this time.
    void Show(float now) {
        float passed = now - delay;
        // Nothing is touched during the delay of the first run. Once begun, a time before the
        // delay shows the start, which a sequence running backwards needs.
        if (passed < 0 && !begun) return;
        passed = std::max(0.f, passed);
        // begun is never taken back, so later loops and a restart use the start value that was
        // remembered here the first time.
        if (!std::exchange(begun, true) && begin) {
            begin();
            if (isRelative && makeRelative) makeRelative();
        }
        // A motion without length is at its end at once; an endless one would otherwise divide by
        // 0.
        float turns = seconds > 0 ? passed / seconds : float(loops < 0 ? 1 : loops);
        if (loops >= 0) turns = std::min(turns, float(loops));
        // The very end belongs to the last turn: three loops of 2 seconds at 6 give turn 2 with t
        // 1, not turn 3 with t 0. A yoyo of two loops therefore ends at its start.
        const bool atEnd = loops >= 0 && turns >= float(loops);
        const int turn = atEnd ? loops - 1 : int(turns);
        float t = atEnd ? 1 : turns - float(turn);
        if (loopKind == LoopKind::Yoyo && turn % 2 == 1) t = 1 - t;
        if (apply) {
            // Incremental adds whole ways: half way through turn 2 apply gets 2.5, so a move from
            // 0 to 10 stands at 25 when it is linear.
            int goneOn = isStraight ? turnsAround : 0;
            if (loopKind == LoopKind::Incremental) goneOn += turn;
            apply((curve ? curve(t) : Apply(ease, t)) + float(goneOn));
        }
        if (!parts.empty()) ShowTurn(turn, t * seconds);
    }

    // Brings turns that a long frame jumped over to their end first, so that their calls are still
    // made, then shows the present one.
    void ShowTurn(int turn, float now) {
        constexpr int MostTurnsAtOnce = 8;  // of a short one in a long frame
        // From turn 3 to turn 20 in one step it goes on at 12 and leaves out the turns before.
        turnShown = std::max(turnShown, turn - MostTurnsAtOnce);
        for (; turnShown < turn && phase != Killed; ++turnShown) {
            const bool isWayBack = loopKind == LoopKind::Yoyo && turnShown % 2 == 1;
            ShowParts(isWayBack ? 0 : seconds);
            // The next turn of a yoyo begins where this one ended, so shown must stay.
            if (loopKind == LoopKind::Yoyo) continue;
            if (loopKind == LoopKind::Restart) ShowStartOfParts();
            shown = -1;
        }
        if (phase != Killed) ShowParts(now);
    }

    /// Takes the parts from the time that was shown last to this one, forwards or backwards.
    void ShowParts(float now) {
        const float before = std::exchange(shown, now);
        const bool isBackwards = now < before;
        // Parts that a call adds meanwhile wait for the next showing.
        const std::size_t count = parts.size();
        for (std::size_t i = 0; i < count && phase != Killed; ++i) {
            const Part& part = parts[isBackwards ? count - 1 - i : i];
            // A part is touched when it overlaps the step. One from 1 to 2 is touched going from
            // 0.9 to 1.1, but not from 2 to 2.1, as its end was shown before.
            const bool isTouched = isBackwards ? part.at < before && part.End() >= now
                                               : part.at <= now && std::max(part.at, part.End()) > before;
            if (!isTouched) continue;
            // What they call may add parts, which moves this one.
            if (!part.tween) {
                const auto call = part.call;
                // On the way back of a yoyo a call is made again.
                if (isBackwards || part.at > before) call();
            } else if (part.tween->CanShow()) {
                const Part motion{part.tween, {}, part.at};
                motion.tween->turnsAround = loopKind == LoopKind::Incremental ? turnShown + turnsAround : turnsAround;
                // A part that the step went past is shown at exactly its end, not somewhere before
                // it.
                motion.tween->Show(std::min(now, motion.End()) - motion.at);
                // Completes it once. In later turns it is still shown, as CanShow turns away
                // killed parts but not completed ones.
                if (now >= motion.End()) motion.tween->Finish(true);
            }
        }
    }

    /// Takes back what was shown, the last part first.
    void ShowStart() {
        if (!CanShow()) return;
        if (begun && apply) apply(0);
        ShowStartOfParts();
        shown = -1;
        turnShown = 0;
    }
    void ShowStartOfParts() const {
        // Backwards, because two parts may move the same property: the start of the first one must
        // be set last.
        for (std::size_t i = parts.size(); i-- > 0;)
            if (const auto tween = parts[i].tween) tween->ShowStart();
    }

    // A sequence has no target of its own. It goes on, and ShowParts passes over the parts that
    // were killed.
    void KillOf(const Tracked& dropped) {
        if (target == &dropped) {
            Finish(false);
            phase = Killed;  // a part that has completed would come again in the next turn
        }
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
    // Held by the runner from the start, so a motion runs even if its handle is dropped.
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
Tween& Tween::SetRelative() {
    state_->isRelative = true;
    return *this;
}
Tween& Tween::SetLoops(int count, LoopKind kind) {
    // 0 counts as one loop, and any negative count as endless.
    state_->loops = count < 0 ? -1 : std::max(1, count);
    state_->loopKind = kind;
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
// The delay counts again, as time includes it. One that has ended shows its start but keeps its
// phase.
void Tween::Rewind() {
    if (!state_) return;
    state_->ShowStart();
    if (!state_->IsActive()) return;
    state_->time = 0;
    state_->phase = State::Paused;
}
void Tween::Restart() {
    Rewind();
    Play();
}
void Tween::Complete() {
    // An endless motion has no end to jump to, and a lost target can't be shown one; both are just
    // killed.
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

Tween AnimateStraight(Tracked& target, float seconds, std::function<void()> begin, std::function<void(float)> apply,
                      std::function<void()> makeRelative) {
    Tween tween = Animate(target, seconds, std::move(begin), std::move(apply));
    tween.GetState()->makeRelative = std::move(makeRelative);
    tween.GetState()->isStraight = true;
    return tween;
}

// Has no length until parts are added. Fill it before the runner's next step, which would complete
// an empty one.
TweenSequence::TweenSequence() : state_(MakeState(0)) { state_->ease = Ease::Linear; }

TweenSequence& TweenSequence::Append(Tween tween) {
    state_->lastStart = state_->seconds;
    return Join(std::move(tween));
}

// After a tween with delay 0.1 appended at 0, the next one joins at 0.1, when the first begins to
// move, and waits its own delay from there.
TweenSequence& TweenSequence::Join(Tween tween) {
    const float delay = tween.GetState()->delay;
    Insert(state_->lastStart, std::move(tween));
    state_->lastStart += delay;
    return *this;
}

// The length is read here, so delay and loops must be set on the tween before. An endless part
// adds none, and the sequence doesn't wait for it.
TweenSequence& TweenSequence::Insert(float at, Tween tween) {
    const auto& part = tween.GetState();
    Runner().Remove(*part);
    state_->parts.push_back({part, {}, at});
    state_->seconds = std::max(state_->seconds, at + std::max(0.f, part->Length()));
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

TweenSequence& TweenSequence::InsertCall(float at, std::function<void()> call) {
    // Makes the sequence long enough to reach a call placed after its end.
    state_->seconds = std::max(state_->seconds, at);
    state_->parts.push_back({nullptr, std::move(call), at});
    return *this;
}

void KillTweensOf(const Tracked& target) {
    // Targets may go after the application has; there is no runner to ask then.
    if (Application::Exists()) Runner().KillOf(target);
}

void TweenRunner::Step(float delta) {
    // What is added now begins in the next frame.
    const std::size_t count = tweens_.size();
    // The size is looked at again each time, as a callback may take tweens out of the list.
    for (std::size_t i = 0; i < count && i < tweens_.size(); ++i) {
        // A copy of the pointer keeps the state alive while its own callbacks run.
        const auto tween = tweens_[i];
        try {
            tween->Step(delta);
        } catch (const std::exception& e) {
            LogException(std::string("A motion failed and was stopped: ") + e.what());
            tween->Finish(false);
        }
    }
    // Paused ones are still active and stay.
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
