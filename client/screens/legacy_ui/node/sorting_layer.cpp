#include "client/screens/legacy_ui/node/sorting_layer.h"

#include <algorithm>

#include "client/screens/legacy_ui/node/node.h"
#include "engine/render/canvas.h"
#include "engine/render/renderer.h"
#include "engine/render/sorting_layers.h"

namespace KestrowLib {

using engine::Renderer;
using engine::SceneObject;

namespace {

/// How much all that is drawn in it is lifted: a popup by its depth.
int LiftOf(const SceneObject& object) {
    const auto nodes = object.GetAll<Node>();
    const auto lifted = std::ranges::find_if(nodes, [](const Node* node) { return node->DefaultZ() != 0; });
    return lifted == nodes.end() ? 0 : (*lifted)->DefaultZ();
}

bool LiesIn(const SceneObject* object, const SceneObject& other) {
    while (object && object != &other) object = object->Parent();
    return object != nullptr;
}

/// Of the first thing in it that was there before the object.
std::string LayerOf(const SceneObject& lifted, const SceneObject& object) {
    const auto drawn = lifted.GetAllInTree<Renderer>(true);
    const auto isOther = [&](const Renderer* each) { return !LiesIn(&each->Object(), object); };
    const auto found = std::ranges::find_if(drawn, isOther);
    return found == drawn.end() ? "Default" : (*found)->SortingLayer();
}

}  // namespace

std::optional<Ground> Ground::Of(const SceneObject& object) {
    for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
        if (const auto* drawn = above->Get<Renderer>()) return Ground{drawn->SortingLayer(), drawn->SortingOrder()};
        if (const int lift = LiftOf(*above)) return Ground{LayerOf(*above, object), lift};
    }
    return {};
}

void Ground::Adopt(SceneObject& made) {
    const SceneObject* around = made.Parent();
    while (around && !LiftOf(*around)) around = around->Parent();
    if (!around) return;
    const int lift = LiftOf(*around);
    const std::string layer = LayerOf(*around, made);
    for (Renderer* drawn : made.GetAllInTree<Renderer>(true)) {
        SceneObject& object = drawn->Object();
        if (drawn->SortingLayerIndex() < engine::SortingLayers::IndexOf(layer))
            Extensions::MiscExt::SetSortingLayer(object, layer);
        if (drawn->SortingOrder() < Node::LiftedOrder) Extensions::MiscExt::IncSortingOrder(object, lift);
    }
}

void SortingLayer::Describe(engine::ClassBuilder<SortingLayer>& type) {
    type.Base<Component>()
        .Field("layerName", &SortingLayer::LayerName)
        .Field("orderIncrememnet", &SortingLayer::OrderIncrememnet);
}

void SortingLayer::UpdateSortingLayers() {
    Extensions::MiscExt::SetSortingLayerRecursively(Object(), LayerName);
    Extensions::MiscExt::IncSortingOrderRecursively(Object(), OrderIncrememnet);
}

void CanvasCustomizer::Describe(engine::ClassBuilder<CanvasCustomizer>& type) { type.Base<Component>(); }

void CanvasCustomizer::LateFrame() {
    auto* canvas = Get<engine::Canvas>();
    const auto* layer = Get<SortingLayer>();
    if (!canvas || !layer) return;
    canvas->SetSortingLayer(layer->LayerName);
    canvas->SetSortingOrder(layer->OrderIncrememnet);
}

}  // namespace KestrowLib
