#include "client/screens/fx/splines/follow_spline_action.h"

#include <algorithm>

#include "client/base/util/engine/transform_ext.h"

namespace KestrowLib {

void NodeActionFollowSpline::PerformActionLogic() {
    if (!spline_ || !GameObject) return;
    // Curves that go beyond their ends stay on the spline.
    const float time = startTime_ + (endTime_ - startTime_) * std::clamp(Eval(0, 1), 0.f, 1.f);
    const engine::Vec3 place = spline_->GetPoint(time);
    GameObject->Transform().SetPosition(place);
    if (lookAt_)
        Extensions::TransformExtensions::LookAt2D(GameObject->Transform(), (place + spline_->GetDirection(time)).Xy());
}

}  // namespace KestrowLib
