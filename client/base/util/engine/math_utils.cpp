#include "client/base/util/engine/math_utils.h"

#include "client/base/core/neighbours/i_project_settings.h"
#include "engine/scene/transform.h"

namespace KestrowLib::MathUtils {

int Digits(int n) {
    int digits = n < 0 ? 2 : 1;
    while (n /= 10) ++digits;
    return digits;
}

engine::Bounds GetAABB(std::span<const engine::Vec2> points, engine::Vec2 origin) {
    if (points.size() < 2) return {};
    engine::Vec2 min = points[0], max = points[0];
    for (const engine::Vec2 point : points) {
        min = {std::min(min.x, point.x), std::min(min.y, point.y)};
        max = {std::max(max.x, point.x), std::max(max.y, point.y)};
    }
    if (!IProjectSettings::Current().UseHackyAABB()) return engine::Bounds::FromMinMax(min, max);
    return {origin + (min + max) / 2, {std::abs(min.x) + std::abs(max.x), std::abs(min.y) + std::abs(max.y)}};
}

std::vector<engine::Vec2> GetPositions(Transforms points) {
    std::vector<engine::Vec2> positions;
    for (const engine::Transform* point : points) positions.push_back(point->Position().Xy());
    return positions;
}

engine::Bounds GetAABB(Transforms points, const engine::Transform* origin) {
    return GetAABB(GetPositions(points), origin ? origin->Position().Xy() : engine::Vec2());
}

}  // namespace KestrowLib::MathUtils
