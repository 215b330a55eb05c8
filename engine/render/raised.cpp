/*
 * Keeps the object's raised role on the mark that decides where it is drawn; a Lift adds such a
 * mark and takes it away again.
 */
#include "engine/render/raised.h"

#include "engine/render/sorting_layers.h"

namespace engine {

void Raised::Describe(ClassBuilder<Raised>& type) {
    type.Base<Component>().Field("sortingLayer", &Raised::sortingLayer_).Field("sortingOrder", &Raised::sortingOrder_);
}

void Raised::SetPlace(const std::string& sortingLayer, std::int32_t sortingOrder) {
    sortingLayer_ = sortingLayer;
    sortingOrder_ = sortingOrder;
    layer_ = SortingLayers::IndexOf(sortingLayer_);
}

void Raised::EnabledChanged(bool) {
    layer_ = SortingLayers::IndexOf(sortingLayer_);
    const Raised*& role = Object().DrawRoles().raised;
    // Looks through all marks again, because another may still be on: with two running, switching
    // off the later one gives the role back to the earlier.
    role = nullptr;
    for (const auto& component : Object().Components())
        if (const auto* mark = dynamic_cast<const Raised*>(component.get()); mark && mark->IsRunning()) role = mark;
}

Lift::Lift(SceneObject& object, const std::string& sortingLayer, std::int32_t sortingOrder)
    : mark_(&object.Add<Raised>()) {
    mark_->SetPlace(sortingLayer, sortingOrder);
}

Lift::~Lift() {
    Raised* mark = mark_.Get();
    if (!mark) return;
    // Off first, so that the role passes on before the mark is destroyed.
    mark->SetEnabled(false);
    SceneObject::Destroy(*mark);
}

}  // namespace engine
