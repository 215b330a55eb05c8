/*
 * Plays a list of steps as one engine sequence. Execute and ExecuteAsync both start with Begin,
 * which rewinds and ends the former run before it builds a new sequence from tweens. run_ is what
 * a caller of ExecuteAsync waits on; EndRun, the next Begin and OnDie complete it, so that waiters
 * are let go in each case.
 */
#include "client/screens/fx/sequences/tween_sequencer.h"

#include "engine/app/application.h"

namespace Kestrow::SDK::Tweening::Sequencer {

void TweenSequencer::Describe(engine::ClassBuilder<TweenSequencer>& type) {
    type.Base<Actor>()
        .Field("tweens", &TweenSequencer::tweens)
        .Field("playOnAwake", &TweenSequencer::playOnAwake_)
        .Field("addDelay", &TweenSequencer::addDelay_)
        .Field("randomDelayOnPlay", &TweenSequencer::randomDelayOnPlay_)
        .Field("loop", &TweenSequencer::loop_)
        .Field("loopType", &TweenSequencer::loopType_)
        .Field("loopNum", &TweenSequencer::loopNum_)
        .Operation("executeTween", &TweenSequencer::ExecuteTween)
        .Operation("stop", &TweenSequencer::Stop)
        .Operation("restart", &TweenSequencer::Restart);
}

void TweenSequencer::OnAwake() {
    Actor::OnAwake();
    if (playOnAwake_) Execute();
}

void TweenSequencer::OnDie() {
    // The sequence goes first, since its completion callback holds this.
    sequence_.Kill();
    run_.Complete();
    Actor::OnDie();
}

/// Makes a new sequence of the steps as they are now.
void TweenSequencer::Begin() {
    // Must come before Kill, while there is still a sequence to rewind; otherwise the new tweens
    // would start from wherever the last run stopped.
    ResetTransform();
    sequence_.Kill();
    run_.Complete();
    run_ = {};
    isPlaying_ = true;

    engine::TweenSequence sequence;
    for (const SequenceStep& step : tweens) {
        const bool isCall = step.action.tweenType == TwType::Show || step.action.tweenType == TwType::Hide;
        if (isCall) {
            // A call is put at the end even if join is set, and its duration and delay aren't
            // read.
            if (auto call = step.GetCallback()) sequence.AppendCall(std::move(call));
        } else if (engine::Tween tween = step.GetTween(); tween.GetState()) {
            step.join ? sequence.Join(std::move(tween)) : sequence.Append(std::move(tween));
        }
    }
    Complete(sequence);
    sequence_ = sequence;
    if (loop_) sequence_.SetLoops(loopNum_, loopType_);
    sequence_.OnComplete([this] { EndRun(); });
}

void TweenSequencer::Execute(engine::Delegate<void(bool)> onCompleted) {
    Begin();
    if (addDelay_)
        sequence_.SetDelay(engine::Application::Current().Random().Between(randomDelayOnPlay_.x, randomDelayOnPlay_.y));
    sequence_.OnComplete([onCompleted = std::move(onCompleted)] { onCompleted(true); });
}

engine::Task<> TweenSequencer::ExecuteAsync(engine::CancellationToken token) {
    Begin();
    // The task belongs to the run_ that Begin has just renewed, so Begin must come first.
    return engine::WithCancellation(run_.Task(), std::move(token));
}

void TweenSequencer::EndRun() {
    isPlaying_ = false;
    run_.Complete();
}

void TweenSequencer::Stop() {
    // Paused rather than killed, so that the next Begin can still rewind it.
    sequence_.Pause();
    EndRun();
}

void TweenSequencer::ResetTransform() {
    Object().SetActive(true);
    sequence_.Rewind();
}

TweenSequencer& TweenSequencer::BindAssetToGameObject(engine::SceneObject& target,
                                                      const std::shared_ptr<const TweenSequencerAsset>& asset) {
    auto& object = engine::SceneObject::Create("[" + asset->Name() + "]-TweenSequencer", target);
    auto& sequencer = object.Add<TweenSequencer>();
    for (const SequenceStep& step : asset->tweens) {
        SequenceStep bound;
        bound.duration = step.duration;
        bound.delay = step.delay;
        bound.join = step.join;
        bound.useAnimationCurve = step.useAnimationCurve;
        bound.curve = step.curve;
        bound.action = step.action;
        // targetType stays at Transform, so the steps act on this one object, whatever targets the
        // asset's own steps name.
        bound.target = &target.Transform();
        sequencer.tweens.push_back(std::move(bound));
    }
    return sequencer;
}

}  // namespace Kestrow::SDK::Tweening::Sequencer
