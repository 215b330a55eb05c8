/*
 * Moves a popup between the middle and a place below the screen, with an elastic ease both ways,
 * twice as fast on leaving.
 */
#include "client/features/options/sliding_popup.h"

#include <algorithm>

#include "client/base/util/engine/screen_utils.h"
#include "client/screens/legacy_ui/actions/node_actions.h"

namespace KestrowLib {
namespace {

constexpr float ComingSeconds = 1, GoingSeconds = 0.5f;
constexpr float LeastWay = 1000;

}  // namespace

engine::Vec2 SlidingPopup::Below() const {
    const float both = ScreenUtils::GetScreenRect().height + Extensions::MiscExt::GetMaxBounds(Object()).size.y;
    // Two centred boxes stop overlapping at half their summed heights: 1920 and 1200 give 1560.
    // For 800 and 600 that is 700, so LeastWay raises it to 1000.
    return Middle() - engine::Vec2{0, std::max(LeastWay, both / 2)};
}

NodeActionPtr SlidingPopup::GetIntoTween() {
    Transform().SetLocalPosition({Below(), Transform().LocalPosition().z});
    return NodeActionMoveTo::Create(ComingSeconds, Middle(), false, Interpolator::Elastic06OutInst);
}

NodeActionPtr SlidingPopup::GetOutroTween() {
    return NodeActionMoveTo::Create(GoingSeconds, Below(), false, Interpolator::Elastic06InInst);
}

}  // namespace KestrowLib
