#pragma once

#include <memory>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/screens/fx/sequences/tween_data.h"
#include "engine/tasks/cancellation.h"

namespace Kestrow::SDK::Tweening::Sequencer {

/// Moves, fades, shows and hides things one after another or together, as its scene file lists them:
///   {"class": "TweenSequencer", "tweens": [
///       {"target": "Card", "duration": 0.3, "action": {"tweenType": "Scale", "easeType": "OutBack"}},
///       {"targetType": "CanvasGroup", "canvasGroupTarget": "Card", "join": true, "action": {"tweenType": "Fade", …}}]}
/// Each motion starts from what its target has at that moment.
class TweenSequencer : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<TweenSequencer>& type);

    /// From the start. One that still plays is taken back and begins anew, without a callback for the old run.
    void Execute(engine::Delegate<void(bool)> onCompleted = {});
    void ExecuteTween() { Execute(); }
    /// Ends when the sequence has completed, was stopped or replaced, or with the object. The token only ends the wait.
    engine::Task<> ExecuteAsync(engine::CancellationToken token = {});
    /// It stays where it is.
    virtual void Stop();
    /// Back to its first frame, not playing.
    void Restart() { ResetTransform(); }
    /// Everything that it has moved goes back to where it was, and its own object is on.
    void ResetTransform();
    bool IsPlaying() const { return isPlaying_; }

    /// Has the target play the asset's steps, which act on its transform. Colours, fades and texts need targets of
    /// their own, which an asset can't name.
    static TweenSequencer& BindAssetToGameObject(engine::SceneObject& target,
                                                 const std::shared_ptr<const TweenSequencerAsset>& asset);

    std::vector<SequenceStep> tweens;

protected:
    void OnAwake() override;
    void OnDie() override;
    /// For classes that have more to add to each run.
    virtual void Complete(engine::TweenSequence&) const {}
    void SetLoop(bool loop) { loop_ = loop; }

private:
    void Begin();
    void EndRun();

    bool playOnAwake_ = false;
    bool addDelay_ = false;
    engine::Vec2 randomDelayOnPlay_{0, 1};  ///< seconds before the first step, from and to
    bool loop_ = false;
    engine::LoopKind loopType_ = engine::LoopKind::Restart;
    int loopNum_ = -1;  ///< -1: without end

    bool isPlaying_ = false;
    engine::Tween sequence_;
    engine::CompletionSource<> run_;  ///< whoever awaits the current one
};

}  // namespace Kestrow::SDK::Tweening::Sequencer
