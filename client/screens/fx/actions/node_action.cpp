/*
 * Drives a timed change of one object. Run resets the clock, and each Update turns the elapsed
 * time into a percentage, lets the subclass apply it, calls onUpdate and at the end either runs
 * again or stops. The setters return shared_from_this, so a shared_ptr must already own the
 * action.
 */
#include "client/screens/fx/actions/node_action.h"

#include <algorithm>
#include <cmath>

#include "client/shell/scenes/scene_mutexes.h"

namespace KestrowLib {

NodeActionPtr NodeAction::OnFinish(NodeActionHandler callback) {
    onFinished += std::move(callback);
    return shared_from_this();
}

NodeActionPtr NodeAction::OnEnd(NodeActionHandler callback) {
    onEnd += std::move(callback);
    return shared_from_this();
}

NodeActionPtr NodeAction::Repeat(bool repeat) {
    repeatAgain_ = repeat;
    return shared_from_this();
}

NodeActionPtr NodeAction::SetPingPong(bool pingPong) {
    pingPong_ = pingPong;
    return shared_from_this();
}

NodeActionPtr NodeAction::SetReverse(bool reverse) {
    reverse_ = reverse;
    return shared_from_this();
}

NodeActionPtr NodeAction::SetPauseOnFreeze(bool pauseOnFreeze) {
    pauseOnFreeze_ = pauseOnFreeze;
    return shared_from_this();
}

NodeActionPtr NodeAction::SetInterpolator(Interpolator::Ptr interpolator) {
    interpolator_ = interpolator ? std::move(interpolator) : Interpolator::LinearInst;
    return shared_from_this();
}

NodeActionPtr NodeAction::SetTargetObject(const engine::Component* component) {
    GameObject = component && !component->IsDestroyed() ? &component->Object() : nullptr;
    return shared_from_this();
}

NodeActionPtr NodeAction::SetTag(std::string tag) {
    Tag = std::move(tag);
    return shared_from_this();
}

void NodeAction::Run() {
    if (!IsTargetGone() && !std::exchange(propsFetched_, true)) FetchNodeProperties();
    MarkRunning(true);
    accTime_ = 0;
}

void NodeAction::Update(float dt) {
    if (!hasStarted_ || hasFinished_ || IsFrozen()) return;
    // Forced, so onEnd is called but onFinished is not.
    if (IsTargetGone()) return Stop(true);
    UpdateActionTime(dt);
    PerformActionLogic();
    onUpdate(*this);
    // The subclass or an onUpdate callback may have stopped the action; without this check it
    // could be repeated nevertheless.
    if (hasFinished_ || !ActionHasEnded()) return;
    accTime_ = 0;
    if (CheckForRepeat())
        Run();
    else
        End();
}

void NodeAction::UpdateActionTime(float dt) {
    accTime_ += dt;
    // With ping-pong and a duration of 2, the times 0.5, 1 and 1.5 give 0.5, 1 and 0.5. A duration
    // of 0 goes straight to the final state.
    if (Duration <= 0)
        percent_ = pingPong_ ? 0 : 1;
    else if (pingPong_)
        percent_ = 1 - std::abs((Duration - 2 * accTime_) / Duration);
    else
        percent_ = accTime_ / Duration;
    percent_ = std::clamp(percent_, 0.f, 1.f);
    if (reverse_) percent_ = 1 - percent_;
}

bool NodeAction::CheckForRepeat() {
    if (!repeatAgain_ || NumRepeats == 0) return false;
    // The first run is not counted: 2 repeats make three runs. A negative number stays as it is
    // and never runs out.
    if (NumRepeats > 0) --NumRepeats;
    return true;
}

void NodeAction::Stop(bool force) {
    if (hasFinished_) return;
    // A callback may release the last other owner.
    const NodeActionPtr alive = shared_from_this();
    MarkRunning(false);
    if (!force) onFinished(*this);
    onEnd(*this);
}

bool NodeAction::IsFrozen() const { return pauseOnFreeze_ && !SceneMutexes::Current().CameraFreeze.IsOpen(); }

}  // namespace KestrowLib
