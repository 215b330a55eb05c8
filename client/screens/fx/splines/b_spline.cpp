/*
 * Samples and edits a path of joined cubic curves kept in one flat point list: curve n owns points
 * 3n to 3n+3 and shares its last anchor with the next curve. A second list holds one mode per
 * anchor, so points and modes must grow and shrink together. A part of the whole way goes through
 * Locate, which picks the curve and its own time, then through the BSplineUtils formulas and into
 * world space. Moving a point or changing a mode ends in EnforceMode, which corrects the opposite
 * handle.
 */
#include "client/screens/fx/splines/b_spline.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "client/base/core/extensions/ranges.h"
#include "engine/scene/transform.h"

namespace KestrowLib {

// The numbers follow the order of the enumerators, so a mode inserted between two others must
// change them here as well.
std::vector<engine::EnumValue> EnumNames(BSpline::BSplineMode*) {
    return {{"Free", 0}, {"Aligned", 1}, {"Mirrored", 2}};
}

void BSpline::Describe(engine::ClassBuilder<BSpline>& type) {
    type.Base<Component>()
        .Field("points", &BSpline::points_)
        .Field("modes", &BSpline::modes_)
        .Field("loop", &BSpline::loop_)
        .Field("chunksPerCurve", &BSpline::chunksPerCurve_);
}

void BSpline::Created() {
    if (points_.empty()) Reset();
    // There is one more anchor than there are curves: 7 points make 2 curves and 3 modes. Modes
    // missing from the data become Free, the zero value, and surplus ones are dropped.
    modes_.resize(std::size_t(CurveCount()) + 1);
}

// Where it leads

BSpline::Place BSpline::Locate(float t) const {
    // The end needs its own case: at 1 the product below equals the curve count and would point at
    // the last anchor, which has no three points after it.
    if (t >= 1) return {&points_[points_.size() - 4], 1};
    const float place = std::max(0.f, t) * float(CurveCount());
    // With 3 curves and t = 0.6 the place is 1.8, so the curve starts at points_[3] and its own
    // time is 0.8. The pointer leads into points_ and holds only until that list changes.
    return {&points_[std::size_t(place) * 3], place - std::floor(place)};
}

engine::Vec2 BSplineUtils::GetPoint(engine::Vec2 p0, engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 p3, float t) {
    t = std::clamp(t, 0.f, 1.f);
    const float u = 1 - t;
    return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

engine::Vec2 BSplineUtils::GetFirstDerivative(engine::Vec2 p0, engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 p3,
                                              float t) {
    t = std::clamp(t, 0.f, 1.f);
    const float u = 1 - t;
    return (p1 - p0) * (3 * u * u) + (p2 - p1) * (6 * u * t) + (p3 - p2) * (3 * t * t);
}

engine::Vec3 BSpline::GetPoint(float t) const {
    if (CurveCount() == 0) return Transform().Position();
    const auto [p, at] = Locate(t);
    return Transform().TransformPoint(BSplineUtils::GetPoint(p[0].Xy(), p[1].Xy(), p[2].Xy(), p[3].Xy(), at));
}

engine::Vec3 BSpline::GetVelocity(float t) const {
    if (CurveCount() == 0) return {};
    const auto [p, at] = Locate(t);
    // The derivative is taken over the curve's own time, so its length does not depend on how many
    // curves the way has.
    return Transform().TransformDirection(
        BSplineUtils::GetFirstDerivative(p[0].Xy(), p[1].Xy(), p[2].Xy(), p[3].Xy(), at));
}

std::pair<float, float> BSpline::GetCurveTime(int curve) const {
    const int count = CurveCount();
    if (count < 2) return {0.f, 1.f};
    const float first = float(std::clamp(curve, 0, count));
    // Curves share the time equally, however long they are: curve 1 of 4 gets 0.25 to 0.5.
    return {first / float(count), (first + 1) / float(count)};
}

std::pair<float, float> BSpline::GetCurveTime(int startCurve, int endCurve) const {
    return {GetCurveTime(startCurve).first, GetCurveTime(endCurve).second};
}

int BSpline::FitCurve(float time, bool first) const {
    int nearest = 0;
    float least = std::numeric_limits<float>::infinity();
    for (int curve = 0; curve < CurveCount(); ++curve) {
        const auto [start, end] = GetCurveTime(curve);
        const float distance = std::abs(time - (first ? start : end));
        // On a tie the earlier curve wins. Without curves the result stays 0.
        if (distance >= least) continue;
        least = distance;
        nearest = curve;
    }
    return nearest;
}

int BSpline::GetChunks(int curve) const {
    return Extensions::MiscExt::InRange(chunksPerCurve_, curve) ? chunksPerCurve_[std::size_t(curve)] : 1;
}

// Its shape

void BSpline::SetLoop(bool loop) {
    loop_ = loop;
    if (!loop || CurveCount() == 0) return;
    // The shared mode must be in place before SetControlPoint enforces it. Setting point 0 to its
    // own value shifts no handle, but copies it onto the last anchor and so closes the way.
    modes_.back() = modes_.front();
    SetControlPoint(0, points_[0]);
}

void BSpline::SetControlPoint(int index, engine::Vec3 point) {
    const int last = ControlPointCount() - 1;
    if (index % 3 == 0) {
        const engine::Vec3 way = point - points_[std::size_t(index)];
        const bool isEnd = index == 0 || index == last;
        for (const int handle : {index - 1, index + 1}) {
            // In a loop the two end anchors are one place and share their handles. With 7 points,
            // anchor 0 takes along 5 and 1, and so does anchor 6. In an open way the neighbour
            // outside the list is skipped.
            const int near = loop_ && isEnd ? (handle < 0 ? last - 1 : handle > last ? 1 : handle) : handle;
            if (near >= 0 && near <= last) points_[std::size_t(near)] += way;
        }
        if (loop_ && isEnd) points_.front() = points_.back() = point;
    }
    points_[std::size_t(index)] = point;
    EnforceMode(index);
}

void BSpline::SetControlPointMode(int index, BSplineMode mode) {
    const std::size_t anchor = std::size_t(index + 1) / 3;
    modes_[anchor] = mode;
    if (loop_ && (anchor == 0 || anchor + 1 == modes_.size())) modes_.front() = modes_.back() = mode;
    EnforceMode(index);
}

/// Puts the handle on the other side of the anchor where its mode wants it.
void BSpline::EnforceMode(int index) {
    const int anchor = (index + 1) / 3;
    const BSplineMode mode = modes_[std::size_t(anchor)];
    const bool isEnd = anchor == 0 || anchor + 1 == int(modes_.size());
    if (mode == BSplineMode::Free || (!loop_ && isEnd)) return;
    const int middle = anchor * 3, last = ControlPointCount() - 1;
    const int before = middle - 1 < 0 ? last - 1 : middle - 1;
    const int after = middle + 1 > last ? 1 : middle + 1;
    // The handle that was just touched stays and the other one gives way. If the index is the
    // anchor itself, the handle before it stays.
    const std::size_t fixed = std::size_t(index <= middle ? before : after);
    const std::size_t enforced = std::size_t(index <= middle ? after : before);
    const engine::Vec3 center = points_[std::size_t(middle)];
    engine::Vec3 tangent = center - points_[fixed];
    // Aligned turns the other handle but keeps its own distance. With the center at (0, 0), the
    // fixed handle at (-30, 0) and the other at (0, 50), Aligned gives (50, 0) and Mirrored (30,
    // 0).
    if (mode == BSplineMode::Aligned) tangent = tangent.Normalized() * (center - points_[enforced]).Length();
    points_[enforced] = center + tangent;
}

void BSpline::AddCurve() {
    const engine::Vec3 end = points_.back();
    for (int i = 1; i <= 3; ++i) points_.push_back(end + engine::Vec3{DEFAULT_SIZE * float(i), 0});
    modes_.push_back(modes_.back());
    // Growing from 4 to 7 points makes this index 3, the former end. It is now an inner anchor, so
    // its mode begins to rule the first new handle.
    EnforceMode(ControlPointCount() - 4);
    if (loop_) {
        points_.back() = points_.front();
        modes_.back() = modes_.front();
        EnforceMode(0);
    }
    chunksPerCurve_.resize(std::size_t(CurveCount()));
}

void BSpline::RemoveCurve() {
    if (CurveCount() < 2) return;
    points_.resize(points_.size() - 3);
    modes_.pop_back();
    chunksPerCurve_.resize(std::size_t(CurveCount()));
}

void BSpline::Reset() {
    points_ = {{100, 10}, {200, 10}, {300, 10}, {400, 10}};
    modes_.assign(2, BSplineMode::Free);
    chunksPerCurve_.resize(1);
}

}  // namespace KestrowLib
