/*
 * Moves or lays objects along a BSpline, sampling it by a part of the way from 0 to 1. One
 * component advances that part each frame and folds it back at the ends, another lays copies at
 * evenly spaced parts, and the third goes from stop to stop. In the third, Frame adds the time,
 * handles the ends, finds the anchor and chunk reached, places the object and only then reports
 * the step. Its flags for stopped, playing and paused are changed by Play, Stop, Pause and Resume,
 * and Frame does nothing unless it is playing.
 */
#include "client/screens/fx/splines/spline_followers.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/ioc/active_container.h"
#include "client/base/util/engine/transform_ext.h"
#include "engine/app/application.h"

namespace KestrowLib {
namespace {

const engine::FrameClock& Clock() { return engine::Application::Current().Clock(); }

void LookAlong(engine::Transform& transform, const BSpline& spline, float t) {
    // The target lies one direction vector ahead of the spline's point. The callers place the
    // transform first, because its position is subtracted here.
    transform.SetWorldRotation(
        engine::Rotation::LookAt(spline.GetPoint(t) + spline.GetDirection(t) - transform.Position()));
}

}  // namespace

// The whole way

void BSplinePathController::Describe(engine::ClassBuilder<BSplinePathController>& type) {
    using Self = BSplinePathController;
    type.Base<Actor>()
        .Field("spline", &Self::spline_)
        .Field("duration", &Self::duration_)
        .Field("lookForward", &Self::lookForward_)
        .Field("mode", &Self::mode_)
        .Field("playOnAwake", &Self::playOnAwake_);
}

void BSplinePathController::OnAwake() {
    Actor::OnAwake();
    // This overwrites whatever Play held before waking.
    Play = playOnAwake_;
}

void BSplinePathController::Frame() {
    // A duration of zero must not get past here, since the next line divides by it.
    if (!Play || !spline_ || duration_ <= 0) return;
    progress_ += Clock().Delta() / duration_ * (goingForward_ ? 1.f : -1.f);
    if (progress_ > 1) {
        goingForward_ = mode_ != FollowMode::PingPong;
        // At 1.1 Once holds at 1, Loop goes on from 0.1, and PingPong turns back at 0.9, so the
        // overshoot is not lost. Play stays set after Once, and the next frames are held at 1
        // again.
        progress_ = mode_ == FollowMode::Once ? 1 : mode_ == FollowMode::Loop ? progress_ - 1 : 2 - progress_;
    } else if (progress_ < 0) {
        goingForward_ = true;
        progress_ = -progress_;
    }
    Transform().SetLocalPosition(spline_->GetPoint(progress_));
    if (lookForward_) LookAlong(Transform(), *spline_, progress_);
}

// A row

void BSplinePlacer::Describe(engine::ClassBuilder<BSplinePlacer>& type) {
    type.Base<Actor>()
        .Field("spline", &BSplinePlacer::spline_)
        .Field("frequency", &BSplinePlacer::frequency_)
        .Field("lookForward", &BSplinePlacer::lookForward_)
        .Field("placeOnAwake", &BSplinePlacer::placeOnAwake_)
        .Field("items", &BSplinePlacer::items_);
}

void BSplinePlacer::OnAwake() {
    Actor::OnAwake();
    if (placeOnAwake_) RefreshPlacements();
}

void BSplinePlacer::RefreshPlacements() {
    const int total = frequency_ * int(items_.size());
    if (total < 1 || !spline_) return;
    // On a loop the end is the start, so 4 copies go to 0, 0.25, 0.5 and 0.75; on an open way they
    // go to 0, 1/3, 2/3 and 1. A single copy must not divide by total - 1, which is zero.
    const float step = 1 / float(spline_->Loop() || total == 1 ? total : total - 1);
    for (int i = 0; i < total; ++i) {
        const auto& item = items_[std::size_t(i) % items_.size()];
        // An empty entry still uses up its place and leaves a gap in the row.
        if (!item) continue;
        const float t = float(i) * step;
        auto& copy = IOC::ActiveContainer::Instantiate(&item->Object(), nullptr, spline_->GetPoint(t));
        if (lookForward_) LookAlong(copy.Transform(), *spline_, t);
        copy.SetParent(&Object());
    }
}

// From stop to stop

void BSplineStepFollow::Describe(engine::ClassBuilder<BSplineStepFollow>& type) {
    using Self = BSplineStepFollow;
    type.Base<Actor>()
        .Field("spline", &Self::spline_)
        .Field("duration", &Self::duration_)
        .Field("lookForward", &Self::lookForward_)
        .Field("forwardDirection", &Self::forwardDirection_)
        .Field("autoStep", &Self::autoStep_)
        .Field("stepSleepTime", &Self::stepSleepTime_)
        .Field("useRealTime", &Self::useRealTime_)
        .Field("stopOnFinish", &Self::stopOnFinish_)
        .Field("mode", &Self::mode_)
        .Field("playOnAwake", &Self::playOnAwake_);
}

void BSplineStepFollow::OnAwake() {
    Actor::OnAwake();
    if (playOnAwake_) Play();
}

// This must be the same choice of clock as the delta in Frame, or rests and movement would run at
// different speeds when time is scaled.
double BSplineStepFollow::Now() const { return useRealTime_ ? Clock().RealTime() : Clock().PreciseTime(); }

void BSplineStepFollow::Play() {
    Stop();
    // Stop has just set the joint to 0, so the -1 has to come after it. Frame recognizes the start
    // by it and reports no step there. Listeners get OnStop before OnPlay.
    previousJoint_ = previousChunk_ = -1;
    isStopped_ = false;
    isPlaying_ = true;
    OnPlay.Invoke(*this);
}

void BSplineStepFollow::Stop() {
    isStopped_ = true;
    isPlaying_ = isPaused_ = false;
    sleepEndTime_ = 0;
    previousJoint_ = joint_ = 0;
    progress_ = 0;
    OnStop.Invoke(*this);
}

void BSplineStepFollow::Pause() {
    if (isStopped_) return;
    isPlaying_ = false;
    isPaused_ = true;
    OnPause.Invoke(*this);
}

void BSplineStepFollow::Resume() {
    if (isStopped_ || !isPaused_) return;
    isPlaying_ = true;
    isPaused_ = false;
    // Clearing the end of the rest lets the next frame move at once.
    sleepEndTime_ = 0;
    OnResume.Invoke(*this);
}

void BSplineStepFollow::SetToTime(float time) {
    if (!spline_) return;
    Transform().SetLocalPosition(spline_->GetPoint(time));
    if (lookForward_)
        Extensions::TransformExtensions::LookAt2D(Transform(),
                                                  (spline_->GetPoint(time) + spline_->GetDirection(time)).Xy());
}

BSplineStepFollow::Turn BSplineStepFollow::TurnAtEnds() {
    const bool streams = IsStreaming();
    // Inside the range only the rounding is chosen: going backward, the anchor reached last is the
    // one above, so the place is rounded up.
    if (progress_ >= 0 && progress_ <= 1) return {false, !forwardDirection_};
    if (!forwardDirection_) {
        progress_ = streams ? -progress_ : 0;
        forwardDirection_ = true;
        return {true, false};
    }
    if (mode_ == FollowMode::PingPong) {
        // When streaming, 1.05 becomes 0.95 and the movement stays even. Otherwise the object has
        // to stand exactly on the end, so the overshoot is dropped.
        progress_ = streams ? 2 - progress_ : 1;
        forwardDirection_ = false;
        return {true, true};
    }
    progress_ = mode_ == FollowMode::Once ? 1 : streams ? progress_ - 1 : 0;
    return {true, false};
}

bool BSplineStepFollow::ReachChunk(bool hasStepped) {
    const int chunks = spline_->GetChunks(curve_);
    const float count = float(spline_->CurveCount());
    if (chunks < 1) return false;
    const float place = (progress_ * count - float(curve_)) * float(chunks);
    // With 2 curves, 4 chunks and progress 0.7 on curve 1, the place is 1.6: forward that is chunk
    // 1, backward chunk 2.
    chunk_ = std::clamp(int(forwardDirection_ ? std::floor(place) : std::ceil(place)), 0, chunks);
    if (chunk_ == previousChunk_) return false;
    previousChunk_ = chunk_;
    // Snaps to the stop, in that example forward to (1 + 1/4) / 2 = 0.625. After a step to an
    // anchor, Frame or TurnAtEnds has already settled the progress.
    if (!hasStepped && !IsStreaming()) progress_ = (float(curve_) + float(chunk_) / float(chunks)) / count;
    return true;
}

void BSplineStepFollow::Frame() {
    if (!spline_ || spline_->CurveCount() == 0 || duration_ <= 0 || !isPlaying_ || IsSleeping()) return;
    const int count = spline_->CurveCount();
    const float seconds = useRealTime_ ? Clock().UnscaledDelta() : Clock().Delta();
    // The duration is per curve, hence the division by the count: with 3 curves of 2 seconds, one
    // second adds 1/6.
    progress_ += seconds / duration_ * (forwardDirection_ ? 1.f : -1.f) / float(count);
    const Turn turn = TurnAtEnds();

    const float place = progress_ * float(count);
    joint_ = std::clamp(int(turn.isCeiling ? std::ceil(place) : std::floor(place)), 0, count);
    const bool isNewJoint = joint_ != previousJoint_;
    const bool isFirst = isNewJoint && previousJoint_ == -1;
    if (isNewJoint) {
        previousJoint_ = joint_;
        // Going backward, the curve ahead is the one that ends at this anchor.
        curve_ = std::clamp(joint_ + (forwardDirection_ ? 0 : -1), 0, count);
        if (!IsStreaming()) progress_ = float(joint_) / float(count);
    }
    const bool hasStepped = isNewJoint || turn.isFinished;
    const bool isNewChunk = ReachChunk(hasStepped);
    SetToTime(progress_);
    // The object is placed before this, so OnStep listeners find it at the stop.
    if ((isNewChunk || hasStepped) && !isFirst) Step();
    if (!turn.isFinished) return;
    // Stopping comes before OnFinished, so a listener may call Play without being stopped again.
    // By then the progress is already back at 0.
    if (mode_ == FollowMode::Once && stopOnFinish_) Stop();
    OnFinished.Invoke(*this);
}

bool BSplineStepFollow::ConsumeIgnorePause() {
    ignorePauseSteps_ = std::max(ignorePauseSteps_ - 1, 0);
    return ignorePauseSteps_ == 0;
}

void BSplineStepFollow::Step() {
    if (autoStep_) {
        if (stepSleepTime_ > 0) sleepEndTime_ = Now() + stepSleepTime_;
    } else {
        // Three ignored steps let two stops pass: the count goes to 2, then 1, and reaching 0
        // pauses. OnPause is raised before OnStep.
        if (ConsumeIgnorePause()) Pause();
    }
    OnStep.Invoke(*this);
}

}  // namespace KestrowLib
