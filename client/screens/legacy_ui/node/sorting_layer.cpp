#include "client/screens/legacy_ui/node/sorting_layer.h"

#include "client/base/core/extensions/scene_object_utilities.h"
#include "engine/render/canvas.h"

namespace KestrowLib {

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
