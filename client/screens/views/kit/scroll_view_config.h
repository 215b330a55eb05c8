#pragma once

#include <vector>

#include "client/screens/fx/sequences/easing.h"

namespace Kestrow::SDK::UI {

enum class ScrollViewItemPosition { Previous, Next };
enum class ScrollViewLoopDirection { Nearest, Previous, Next };
enum class ScrollbarVisibility { Never, Always, IfNeeded };
std::vector<engine::EnumValue> EnumNames(ScrollbarVisibility*);

/// The data go on without an end in both directions.
struct ScrollViewLoopingConfig {
    static void Describe(engine::ClassBuilder<ScrollViewLoopingConfig>& type);
    bool Enabled = false;
    bool LoopWhileDragging = true;
    float MaxVelocity = 0;  ///< above 0: nothing scrolls faster
};

/// The list comes to rest with an item at a chosen place.
struct ScrollViewSnappingConfig {
    static void Describe(engine::ClassBuilder<ScrollViewSnappingConfig>& type);
    bool Enabled = false;
    float VelocityThreshold = 300;  ///< slower than this it snaps
    // Places in the viewport, or in the item, from 0 to 1.
    float WatchOffset = 0.5f;       ///< whose item is taken
    float JumpToOffset = 0.5f;      ///< where it is put
    float ViewCenterOffset = 0.5f;  ///< what of it is put there
    bool UseCellSpacing = false;
    Tweening::EasingFunction EasingFunction = Tweening::EasingFunction::EaseOutCubic;
    float EasingTime = 0.25f;
    bool SnapWhileDragging = false;
    bool SnapOnEndDrag = false;  ///< and after each refresh of the data
};

/// A quick flick moves one item on.
struct ScrollViewSwipeConfig {
    static void Describe(engine::ClassBuilder<ScrollViewSwipeConfig>& type);
    bool Enabled = false;
    int SwipeThresholdByDPI = 6;
};

}  // namespace Kestrow::SDK::UI
