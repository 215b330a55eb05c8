#pragma once

// Only data uses these: older scenes of other games.

#include "client/screens/fx/actions/node_action.h"
#include "client/screens/fx/splines/b_spline.h"

namespace KestrowLib {

/// Takes its target along a part of a spline, in the world. One that is gone leaves it where it is.
class NodeActionFollowSpline : public NodeAction {
public:
    static NodeActionPtr Create(float duration, BSpline* spline, bool lookAt = false, float startTime = 0,
                                float endTime = 1) {
        return std::make_shared<NodeActionFollowSpline>(duration, spline, lookAt, startTime, endTime);
    }
    NodeActionFollowSpline(float duration, BSpline* spline, bool lookAt, float startTime, float endTime)
        : NodeAction(duration), spline_(spline), lookAt_(lookAt), startTime_(startTime), endTime_(endTime) {}

protected:
    void PerformActionLogic() override;

private:
    engine::Ref<BSpline> spline_;
    bool lookAt_;
    float startTime_, endTime_;
};

}  // namespace KestrowLib
