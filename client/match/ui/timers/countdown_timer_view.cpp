#include "client/match/ui/timers/countdown_timer_view.h"

#include <stdexcept>

#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

using Application::Shouter::ZuruvevShouterKeys;

void CountdownTimerView::Describe(ClassBuilder<CountdownTimerView>& type) {
    type.Base<Actor>()
        .Inject(&CountdownTimerView::timer_)
        .Inject(&CountdownTimerView::sounds_)
        .Field("timerImage", &CountdownTimerView::timerImage_)
        .Field("normalAnimationSequence", &CountdownTimerView::normalAnimationSequence_)
        .Field("warningZone", &CountdownTimerView::warningZone_)
        .Field("useWarningSFX", &CountdownTimerView::useWarningSFX_);
}

void CountdownTimerView::OnStart() {
    Actor::OnStart();
    if (!timerImage_ || timerImage_->Mode() != engine::SpriteMode::Filled)
        throw std::invalid_argument("timerImage has to be a filled picture");
    Show(DISABLED_TIMER_FILL_AMOUNT);
    countdownTimer_ = &timer_.Service();
    countdownTimer_->Started.AddListener<&CountdownTimerView::OnStarted>(this);
    countdownTimer_->Updated.AddListener<&CountdownTimerView::UpdateValue>(this);
    countdownTimer_->Ended.AddListener<&CountdownTimerView::OnFinished>(this);
    countdownTimer_->Paused.AddListener<&CountdownTimerView::OnPaused>(this);
    countdownTimer_->Stopped.AddListener<&CountdownTimerView::OnRestart>(this);
}

void CountdownTimerView::OnDie() {
    if (countdownTimer_) {
        countdownTimer_->Started.RemoveListener<&CountdownTimerView::OnStarted>(this);
        countdownTimer_->Updated.RemoveListener<&CountdownTimerView::UpdateValue>(this);
        countdownTimer_->Ended.RemoveListener<&CountdownTimerView::OnFinished>(this);
        countdownTimer_->Paused.RemoveListener<&CountdownTimerView::OnPaused>(this);
        countdownTimer_->Stopped.RemoveListener<&CountdownTimerView::OnRestart>(this);
    }
    StopTimer();
    WarningOff();
    Actor::OnDie();
}

void CountdownTimerView::Frame() {
    if (countdownTimer_) countdownTimer_->Update(engine::Application::Current().Clock().Delta());
}

engine::Task<> CountdownTimerView::StartTimer(float seconds) {
    start_ = engine::CancellationSource();
    const engine::CancellationToken start = start_.Token();
    co_await engine::Until([this] { return postInjected_ && countdownTimer_; }, start);
    StopTimer();
    if (seconds <= 0) co_return;  // it would end at once, as if somebody had slept through it
    if (auto* sequence = Sequence()) sequence->Restart();
    countdownTimer_->Start(seconds);
}

void CountdownTimerView::StopTimer() {
    start_.Cancel();
    if (timerImage_ && timerImage_->IsRunning()) Show(DISABLED_TIMER_FILL_AMOUNT);
    if (auto* sequence = Sequence()) sequence->Stop();
    if (countdownTimer_) countdownTimer_->Stop();
}

void CountdownTimerView::PauseTimer() {
    if (auto* sequence = Sequence()) sequence->Stop();
    if (countdownTimer_) countdownTimer_->Pause();
}

CountdownTimerView::Sequencer* CountdownTimerView::Sequence() const {
    return normalAnimationSequence_ && normalAnimationSequence_->IsRunning() ? normalAnimationSequence_.Get() : nullptr;
}

void CountdownTimerView::Show(float part) {
    if (timerImage_) timerImage_->SetFillAmount(part);
}

void CountdownTimerView::OnStarted(float startSeconds) {
    if (startSeconds <= 0) throw std::out_of_range("startSeconds");
    countdownSeconds_ = startSeconds;
}

void CountdownTimerView::UpdateValue(float timeLeft) {
    const float part = timeLeft / countdownSeconds_;
    Show(part);
    if (visualWarningEnabled_ || part > warningZone_) return;
    visualWarningEnabled_ = true;
    if (useWarningSFX_) sounds_->PlaySoundLoop(ZuruvevShouterKeys::TimeRunning);
    if (auto* sequence = Sequence()) sequence->Execute();
}

void CountdownTimerView::OnPaused() {
    WarningOff();
    if (auto* sequence = Sequence()) sequence->Stop();
}

void CountdownTimerView::OnFinished() {
    Show(DISABLED_TIMER_FILL_AMOUNT);
    WarningOff();
    if (auto* sequence = Sequence()) sequence->Stop();
}

void CountdownTimerView::OnRestart() {
    Show(DISABLED_TIMER_FILL_AMOUNT);
    WarningOff();
    if (auto* sequence = Sequence()) sequence->Restart();
}

void CountdownTimerView::WarningOff() {
    if (std::exchange(visualWarningEnabled_, false) && useWarningSFX_)
        sounds_->StopSoundLoop(ZuruvevShouterKeys::TimeRunning);
}

}  // namespace TandrelRudivirod::Presentation
