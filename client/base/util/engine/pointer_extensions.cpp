#include "client/base/util/engine/pointer_extensions.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/render/screen.h"

namespace Kestrow::SDK::Extensions::EventSystemExtensions {
namespace {

/// 1 when the device doesn't tell.
float DensityRatio(float baseDpi) {
    const float density = engine::Application::Current().Get<engine::Screen>().Density();
    return density > 0 ? density / baseDpi : 1;
}

}  // namespace

void AdjustDragThreshold(engine::TouchSystem& touches, float baseDpi) {
    const float scaled = float(touches.DragThreshold()) * DensityRatio(baseDpi);
    if (scaled < 10000) touches.SetDragThreshold(std::max(touches.DragThreshold(), int(scaled)));
}

float AdjustDelta(const engine::Pointer& pointer, int axis, float baseDpi) {
    return VectorExtensions::ClearAxis(pointer.delta, axis).Length() * DensityRatio(baseDpi);
}

Direction GetSwipeDirection(const engine::Pointer& pointer, int axis) {
    return VectorExtensions::GetDirection(VectorExtensions::ClearAxis(pointer.position - pointer.pressPosition, axis));
}

}  // namespace Kestrow::SDK::Extensions::EventSystemExtensions
