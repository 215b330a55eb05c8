#pragma once

#include "client/base/util/engine/vector_extensions.h"
#include "engine/input/touch.h"

/// Movements of a finger, which cover more pixels on a dense screen. `baseDpi` is the density that a number of pixels
/// was chosen for.
namespace Kestrow::SDK::Extensions::EventSystemExtensions {

/// A finger trembles over more pixels on a dense screen; on the others the threshold stays.
void AdjustDragThreshold(engine::TouchSystem& touches, float baseDpi);
/// How far the finger has moved since the last event along the axis: 0 is horizontal, 1 vertical.
float AdjustDelta(const engine::Pointer& pointer, int axis, float baseDpi);
/// Of the whole way since the press, along the axis.
Direction GetSwipeDirection(const engine::Pointer& pointer, int axis);

}  // namespace Kestrow::SDK::Extensions::EventSystemExtensions
