#pragma once

// Only data uses these: older scenes of other games.

#include <utility>
#include <vector>

#include "engine/scene/component.h"

namespace KestrowLib {

/// One curve through two points, which two others pull to themselves.
namespace BSplineUtils {
engine::Vec2 GetPoint(engine::Vec2 p0, engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 p3, float t);
engine::Vec2 GetFirstDerivative(engine::Vec2 p0, engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 p3, float t);
}  // namespace BSplineUtils

/// A way through the plane of its object, for whatever wanders, waits in a row or goes from stop to stop. It consists
/// of curves, one after another: every third point is an anchor that the way leads through, the two between them are
/// handles that pull it. In a scene file: {"class": "BSpline", "points": [[0, 0], [50, 90], [150, 90], [200, 0]]}
class BSpline : public engine::Component {
public:
    /// What a handle does when the one on the other side of its anchor is moved.
    enum class BSplineMode {
        Free,
        Aligned,   ///< stays opposite to it
        Mirrored,  ///< and as far away
    };
    static constexpr float DEFAULT_SIZE = 100;  ///< between the points of a new curve

    static void Describe(engine::ClassBuilder<BSpline>& type);

    // At a part of the whole way, from 0 to 1, in the world. A way without a curve is where its object is.

    engine::Vec3 GetPoint(float t) const;
    engine::Vec3 GetVelocity(float t) const;
    engine::Vec3 GetDirection(float t) const { return GetVelocity(t).Normalized(); }

    int ControlPointCount() const { return int(points_.size()); }
    int CurveCount() const { return points_.size() < 4 ? 0 : int(points_.size() - 1) / 3; }
    /// The parts of the way at which a curve, or a row of them, begins and ends.
    std::pair<float, float> GetCurveTime(int curve) const;
    std::pair<float, float> GetCurveTime(int startCurve, int endCurve) const;
    /// The curve that begins, or ends, nearest to this part of the way.
    int FitCurve(float time, bool first) const;
    /// Stops within a curve, see BSplineStepFollow.
    int GetChunks(int curve) const;

    // Its shape. The points are relative to the object.

    bool Loop() const { return loop_; }
    void SetLoop(bool loop);
    engine::Vec3 GetControlPoint(int index) const { return points_[std::size_t(index)]; }
    /// An anchor takes its handles along.
    void SetControlPoint(int index, engine::Vec3 point);
    BSplineMode GetControlPointMode(int index) const { return modes_[std::size_t(index + 1) / 3]; }
    void SetControlPointMode(int index, BSplineMode mode);
    void AddCurve();
    /// The first one stays.
    void RemoveCurve();
    void Reset();

protected:
    void Created() override;

private:
    struct Place {
        const engine::Vec3* points;
        float t;
    };
    Place Locate(float t) const;
    void EnforceMode(int index);

    std::vector<engine::Vec3> points_;
    std::vector<BSplineMode> modes_;
    std::vector<int> chunksPerCurve_;
    bool loop_ = false;
};
std::vector<engine::EnumValue> EnumNames(BSpline::BSplineMode*);

}  // namespace KestrowLib
