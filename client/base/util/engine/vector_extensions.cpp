#include "client/base/util/engine/vector_extensions.h"

#include "client/base/util/engine/math_kw.h"
#include "engine/app/application.h"

namespace Kestrow::SDK::Extensions::VectorExtensions {

using engine::Vec2;

Vec2 Rotate(Vec2 vector, float degrees) {
    const float angle = degrees * engine::DegreesToRadians;
    const float sine = std::sin(angle), cosine = std::cos(angle);
    return {vector.x * cosine - vector.y * sine, vector.x * sine + vector.y * cosine};
}

Direction GetDirection(Vec2 vector) {
    if (std::abs(vector.x) > std::abs(vector.y)) return vector.x > 0 ? Direction::Right : Direction::Left;
    return vector.y > 0 ? Direction::Up : Direction::Down;
}

float RandomRange(Vec2 range) {
    if (range.x > range.y || MathKw::Near(range.x, range.y)) return range.x;
    return engine::Application::Current().Random().Between(range.x, range.y);
}

int RandomRange(int first, int last) {
    return first < last ? first + engine::Application::Current().Random().Below(last - first) : first;
}

}  // namespace Kestrow::SDK::Extensions::VectorExtensions
