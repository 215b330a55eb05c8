#pragma once

#include "client/base/core/neighbours/legacy_widgets.h"
#include "engine/scene/component.h"

namespace KestrowLib::UI {

/// As large as the scene that is seen, around the middle of the world, but for margins: for hits and layouts.
class SceneBounds : public engine::Component, public IProceduralBounds {
public:
    static void Describe(engine::ClassBuilder<SceneBounds>& type);

    engine::Vec2 VerticalMargin;    ///< at the top, and at the bottom
    engine::Vec2 HorizontalMargin;  ///< at the right, and at the left

    engine::Bounds GetBounds() const override;
    engine::Bounds GetMaxBounds(const std::vector<std::string>&) const override { return GetBounds(); }
};

}  // namespace KestrowLib::UI
