/*
 * Moves an object over a list of world positions, either with a tween along the path or with a
 * delay and a jump to the last position. DoMove first abandons the move before it, then reports
 * the start; the arrival follows when the tween completes or the delay has run out. The
 * step-by-step way pauses the shared tween at its way points and lets a cancellable delay play it
 * again, so its overrides cancel that delay before they touch the tween.
 */
#include "client/match/board/pawns/movements.h"

#include "engine/scene/transform.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void PathMovement::Describe(engine::ClassBuilder<PathMovement>& type) {
    type.Base<BaseMovement>()
        .Field("easeType", &PathMovement::easeType_)
        .Field("lookAhead", &PathMovement::lookAhead_)
        .Field("lookAheadPercentage", &PathMovement::lookAheadPercentage_);
}

void PathMovement::DoMove(const std::vector<engine::Vec3>& path) {
    Abandon();
    OnStart.Invoke();
    if (path.empty()) return OnArrive.Invoke();
    engine::TweenPath way;
    way.points = path;
    way.lookAhead = lookAhead_ ? lookAheadPercentage_ : 0;
    // The count is captured by value, as the path belongs to the caller. With four places the
    // indices 1 to 3 are way points, while 0 and 4 are left out.
    way.onPoint = [this, places = int(path.size())](int place) {
        if (place > 0 && place < places) ReachWayPoint();
    };
    move_ = engine::FollowPath(Transform(), std::move(way), CalculateDuration(path));
    move_.SetEase(Ease()).OnComplete([this] { OnArrive.Invoke(); });
}

void StepByStepMovement::Describe(engine::ClassBuilder<StepByStepMovement>& type) {
    type.Base<PathMovement>().Field("wayPointDuration", &StepByStepMovement::wayPointDuration_);
}

void StepByStepMovement::ReachWayPoint() {
    move_.Pause();
    // Each rest gets a source of its own, since the last one may have been cancelled already.
    rest_ = engine::CancellationSource();
    Rest(rest_.Token());
    PathMovement::ReachWayPoint();
}

engine::Task<> StepByStepMovement::Rest(engine::CancellationToken rest) {
    co_await engine::Delay(wayPointDuration_, rest);
    move_.Play();
}

void StepByStepMovement::Stop() {
    rest_.Cancel();
    PathMovement::Stop();
}

void StepByStepMovement::Restart() {
    rest_.Cancel();
    PathMovement::Restart();
}

void StepByStepMovement::Abandon() {
    rest_.Cancel();
    PathMovement::Abandon();
}

void TeleportMovement::Describe(engine::ClassBuilder<TeleportMovement>& type) {
    type.Base<BaseMovement>().Field("teleportTime", &TeleportMovement::teleportTime_);
}

void TeleportMovement::DoMove(const std::vector<engine::Vec3>& path) {
    Abandon();
    OnStart.Invoke();
    if (path.empty()) return OnArrive.Invoke();
    // Abandon has just renewed jump_, so this token belongs to this jump alone. Places before the
    // last are skipped without a way point event.
    Jump(path.back(), jump_.Token());
}

engine::Task<> TeleportMovement::Jump(engine::Vec3 destination, engine::CancellationToken jump) {
    co_await engine::Delay(teleportTime_, jump);
    Transform().SetPosition(destination);
    OnArrive.Invoke();
}

void DirectMovement::Describe(engine::ClassBuilder<DirectMovement>& type) { type.Base<PathMovement>(); }

}  // namespace TandrelRudivirod::Presentation
