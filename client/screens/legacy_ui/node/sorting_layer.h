#pragma once

#include <optional>
#include <string>

#include "engine/scene/component.h"

namespace KestrowLib {

/// What lies under something that comes at run time: that is drawn in its layer, and in front of it.
struct Ground {
    std::string LayerName;
    int Order = 0;

    /// The nearest picture or text around the object, or else the popup that it is in. None on a bare scene.
    static std::optional<Ground> Of(const engine::SceneObject& object);
    /// For an object out of a template that is new in a popup: drawn as if it had been there from the beginning.
    /// Nothing changes elsewhere.
    static void Adopt(engine::SceneObject& made);
};

/// Draws its object, and all that is below it, in one layer, and so much higher than it would be.
class SortingLayer : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<SortingLayer>& type);

    std::string LayerName = "UI";
    int OrderIncrememnet = 0;

    void UpdateSortingLayers();
    void SetLayer(const std::string& name) {
        LayerName = name;
        UpdateSortingLayers();
    }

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
