#include "client/screens/views/kit/scroll_view_config.h"

#include "engine/types/type_of.h"

namespace Kestrow::SDK::UI {

std::vector<engine::EnumValue> EnumNames(ScrollbarVisibility*) {
    return {{"Never", 0}, {"Always", 1}, {"IfNeeded", 2}};
}

void ScrollViewLoopingConfig::Describe(engine::ClassBuilder<ScrollViewLoopingConfig>& type) {
    type.Field("enabled", &ScrollViewLoopingConfig::Enabled)
        .Field("loopWhileDragging", &ScrollViewLoopingConfig::LoopWhileDragging)
        .Field("maxVelocity", &ScrollViewLoopingConfig::MaxVelocity);
}

void ScrollViewSnappingConfig::Describe(engine::ClassBuilder<ScrollViewSnappingConfig>& type) {
    using Self = ScrollViewSnappingConfig;
    type.Field("enabled", &Self::Enabled)
        .Field("velocityThreshold", &Self::VelocityThreshold)
        .Field("watchOffset", &Self::WatchOffset)
        .Field("jumpToOffset", &Self::JumpToOffset)
        .Field("viewCenterOffset", &Self::ViewCenterOffset)
        .Field("useCellSpacing", &Self::UseCellSpacing)
        .Field("easingFunction", &Self::EasingFunction)
        .Field("easingTime", &Self::EasingTime)
        .Field("snapWhileDragging", &Self::SnapWhileDragging)
        .Field("snapOnEndDrag", &Self::SnapOnEndDrag);
}

void ScrollViewSwipeConfig::Describe(engine::ClassBuilder<ScrollViewSwipeConfig>& type) {
    type.Field("enabled", &ScrollViewSwipeConfig::Enabled)
        .Field("swipeThresholdByDPI", &ScrollViewSwipeConfig::SwipeThresholdByDPI);
}

}  // namespace Kestrow::SDK::UI
