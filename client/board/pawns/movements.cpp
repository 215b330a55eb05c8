/*
 * Three ways to carry an object along a list of world positions, reported through OnStart,
 * OnWayPoint and OnArrive. Each DoMove first calls Stop, so a new order replaces the one under
 * way. The direct move gives the whole path to one tween, while the other two run as coroutines
 * whose token comes from a source that Stop replaces.
 */
#include "client/board/pawns/movements.h"

#include "engine/scene/transform.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void DirectMovement::Describe(engine::ClassBuilder<DirectMovement>& type) {
    type.Base<BaseMovement>()
        .Field("cellDuration", &DirectMovement::cellDuration_)
        .Field("ease", &DirectMovement::ease_);
}

void DirectMovement::DoMove(const std::vector<engine::Vec3>& path) {
    Stop();
    OnStart.Invoke();
    // Even an empty path raises OnStart and then OnArrive, so listeners get the pair.
    if (path.empty()) return OnArrive.Invoke();
    const int places = int(path.size());
    engine::TweenPath way;
    way.points = path;
    // With three places, 1 and 2 raise OnWayPoint; 0 and 3 stay silent, since OnArrive reports the
    // end.
    way.onPoint = [this, places](int place) {
        if (place > 0 && place < places) OnWayPoint.Invoke();
    };
    // The time grows with the number of places, not their distance: four at 0.5 take 2 seconds.
    move_ = engine::FollowPath(Transform(), std::move(way), cellDuration_ * float(places));
    move_.SetEase(engine::EaseByName(ease_)).OnComplete([this] { OnArrive.Invoke(); });
}

void StepByStepMovement::Describe(engine::ClassBuilder<StepByStepMovement>& type) {
    type.Base<BaseMovement>()
        .Field("cellDuration", &StepByStepMovement::cellDuration_)
        .Field("wayPointDuration", &StepByStepMovement::wayPointDuration_)
        .Field("ease", &StepByStepMovement::ease_);
}

void StepByStepMovement::DoMove(const std::vector<engine::Vec3>& path) {
    Stop();
    // The token has to be taken after Stop, or it would belong to the source just discarded.
    Walk(path, steps_.Token());
}

// The path comes by value because the coroutine can outlive the caller's vector. With the default
// durations three places take 3 * 0.4 + 2 * 0.5 = 2.2 seconds.
engine::Task<> StepByStepMovement::Walk(std::vector<engine::Vec3> path, engine::CancellationToken steps) {
    OnStart.Invoke();
    for (std::size_t i = 0; i < path.size(); ++i) {
        if (i > 0) {
            co_await engine::Delay(wayPointDuration_, steps);
            OnWayPoint.Invoke();
            // A listener of OnWayPoint may have stopped the move, and then no further step may
            // begin.
            steps.ThrowIfCancelled();
        }
        auto step = engine::MoveTo(Transform(), path[i], cellDuration_);
        step.SetEase(engine::EaseByName(ease_));
        // Cancelling between two frames of a step kills its tween, which leaves the object where
        // it is.
        const auto stop = steps.Register([step]() mutable { step.Kill(); });
        co_await step.Done();
        steps.Unregister(stop);
        // Checked again after the step, so that a stopped walk neither goes on nor reports an
        // arrival.
        steps.ThrowIfCancelled();
    }
    OnArrive.Invoke();
}

void TeleportMovement::Describe(engine::ClassBuilder<TeleportMovement>& type) {
    type.Base<BaseMovement>().Field("teleportTime", &TeleportMovement::teleportTime_);
}

void TeleportMovement::DoMove(const std::vector<engine::Vec3>& path) {
    Stop();
    OnStart.Invoke();
    // Also guards path.back() below, which needs at least one place. The places before the last
    // are ignored and raise no OnWayPoint.
    if (path.empty()) return OnArrive.Invoke();
    Jump(path.back(), jump_.Token());
}

engine::Task<> TeleportMovement::Jump(engine::Vec3 destination, engine::CancellationToken jump) {
    co_await engine::Delay(teleportTime_, jump);
    // The object is moved before OnArrive, so listeners find it at its destination.
    Transform().SetPosition(destination);
    OnArrive.Invoke();
}

}  // namespace TandrelRudivirod::Presentation
