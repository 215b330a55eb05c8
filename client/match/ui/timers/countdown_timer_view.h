#pragma once

#include "client/base/core/game_names.h"
#include "client/match/model/rules/countdown_timer.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// A picture that empties while a time runs, and warns when little is left:
///   timer_->StartTimer(20);
/// Each view has a countdown of its own.
class CountdownTimerView : public Actor, public KestrowLib::IOC::IPostInjectionHook {
public:
    using ICountdownTimer = Domain::Systems::TurnCountdown::ICountdownTimer;
    static constexpr float DISABLED_TIMER_FILL_AMOUNT = 0;

    static void Describe(ClassBuilder<CountdownTimerView>& type);
    void PostInjection() override { postInjected_ = true; }

    /// From full, also when it runs already. Begins when the view is ready; without any time nothing begins.
    engine::Task<> StartTimer(float seconds);
    void StopTimer();
    /// What is left stays to be seen. Only a new start ends that.
    void PauseTimer();

    /// None before the first frame of the view.
    ICountdownTimer* CountdownTimer() const { return countdownTimer_.Get(); }

protected:
    void OnStart() override;
    void OnDie() override;
    void Frame() override;

    // What the countdown tells.
    virtual void OnStarted(float startSeconds);
    virtual void UpdateValue(float timeLeft);
    virtual void OnPaused();
    /// The time ran out.
    virtual void OnFinished();
    /// Stopped: it waits for another start.
    virtual void OnRestart();

private:
    using Sequencer = Kestrow::SDK::Tweening::Sequencer::TweenSequencer;

    void Show(float part);
    void WarningOff();
    Sequencer* Sequence() const;  ///< none while its object is off

    ServiceBridge<ICountdownTimer> timer_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    Ref<engine::SpriteRenderer> timerImage_;
    Ref<Sequencer> normalAnimationSequence_;  ///< the warning
    float warningZone_ = 0.25f;               ///< the part that is little
    bool useWarningSFX_ = false;

    Ref<ICountdownTimer> countdownTimer_;
    float countdownSeconds_ = 0;
    bool visualWarningEnabled_ = false;
    bool postInjected_ = false;
    engine::CancellationSource start_;
};

}  // namespace TandrelRudivirod::Presentation
