#pragma once

#include <string>

#include "engine/scene/component.h"

namespace KestrowLib {

/// Draws its object, and all that is below it, in one layer, and so much higher than it would be.
class SortingLayer : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<SortingLayer>& type);

    std::string LayerName = "UI";
    int OrderIncrememnet = 0;

    void UpdateSortingLayers();

protected:
    void Created() override { UpdateSortingLayers(); }
};

/// Keeps the canvas of its object in the layer and order that the SortingLayer beside it says.
class CanvasCustomizer : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<CanvasCustomizer>& type);

protected:
    void LateFrame() override;
};

}  // namespace KestrowLib
