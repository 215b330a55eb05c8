/*
 * Gives renderers their common part: the object's renderer role, and draw items made from their
 * own look and the inherited context. A Draw() gets an item from MakeItem(), completes it and
 * passes it to Submit(), which notes whether the list took it.
 */
#include "engine/render/renderer.h"

#include "engine/gfx/draw_list.h"
#include "engine/gfx/material.h"
#include "engine/render/sorting_layers.h"

namespace engine {

void Renderer::Describe(ClassBuilder<Renderer>& type) {
    type.Base<Component>()
        .Property("sortingLayer", &Renderer::SortingLayer, &Renderer::SetSortingLayer)
        .Field("sortingOrder", &Renderer::sortingOrder_)
        .Field("color", &Renderer::color_);
}

void Renderer::SetSortingLayer(const std::string& name) {
    sortingLayer_ = name;
    layerIndex_ = SortingLayers::IndexOf(name);
}

void Renderer::EnabledChanged(bool enabled) {
    // The index starts at -1, so the layer's name is looked up when first switched on.
    if (layerIndex_ < 0) SetSortingLayer(sortingLayer_);
    // Switching off clears the role only if it is still this one's; a renderer that has taken it
    // over keeps it.
    Renderer*& role = Object().DrawRoles().renderer;
    if (enabled)
        role = this;
    else if (role == this)
        role = nullptr;
}

Bounds Renderer::WorldBounds() const { return Transform().TransformRect(LocalBounds()); }

DrawItem Renderer::MakeItem(const DrawContext& context, const engine::Material& standard) {
    // Parameters change only with the mask count, so a renderer that was never inside a mask can
    // keep them empty and its items carry none.
    if (stencil_ != context.stencil) {
        stencil_ = context.stencil;
        parameters_.Set("_Stencil", float(stencil_));
        parameters_.Set("_StencilComp", stencil_ ? 3.f : 8.f);
    }
    DrawItem item;
    item.transform = Transform().LocalToWorld();
    item.tint = color_ * tint_;
    item.tint.a *= context.alpha;
    item.material = material_ ? material_.get() : &standard;
    item.parameters = context.parameters ? context.parameters : parameters_.IsEmpty() ? nullptr : &parameters_;
    item.layer = context.layer;
    item.order = context.order;
    item.suborder = context.suborder;
    item.clip = context.clip;
    return item;
}

void Renderer::Submit(const DrawContext& context, const DrawItem& item) {
    if (context.list.Draw(item)) seen_ = true;
}

}  // namespace engine
