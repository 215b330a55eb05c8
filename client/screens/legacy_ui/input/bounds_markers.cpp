/*
 * Turns touch areas into boxes in the world, and sets or removes the markers that keep objects out
 * of measured bounds. The two methods for whole trees find the renderers and pass them to
 * SetIgnoreBounds, which adds a marker or hands over to ClearIgnoreBounds.
 */
#include "client/screens/legacy_ui/input/bounds_markers.h"

#include "client/base/util/engine/component_ext.h"
#include "engine/input/touch.h"
#include "engine/render/renderer.h"

namespace KestrowLib::UI {

using Extensions::AnyObject;

engine::Bounds BoundsOf(const engine::TouchArea& area) {
    using namespace Extensions::ComponentExt;
    return TransformBounds(area.Transform(), ToBounds(area.LocalArea()), true);
}

void IgnoreBounds::Describe(engine::ClassBuilder<IgnoreBounds>& type) {
    type.Base<Component>().Field("isIgnored", &IgnoreBounds::isIgnored_);
}

void IgnoreBounds::SetIgnoreBounds(AnyObject object, bool ignore) {
    if (!object) return;
    if (!ignore) return ClearIgnoreBounds(object);
    // An object that is ignored already gets no second marker, so repeated calls add nothing.
    if (!HasIgnoreBounds(object)) object->Add<IgnoreBounds>().Ignore(true);
}

void IgnoreBounds::ClearIgnoreBounds(AnyObject object) {
    if (!object) return;
    // Takes them all, since one marker left behind would still keep the object out.
    for (IgnoreBounds* marker : object->GetAll<IgnoreBounds>()) {
        marker->Ignore(false);  // it lives on until the end of the frame
        engine::SceneObject::Destroy(*marker);
    }
}

bool IgnoreBounds::HasIgnoreBounds(AnyObject object) { return Extensions::MiscExt::IgnoresBounds(object); }

void IgnoreBounds::SetIgnoreBoundsOnChildren(AnyObject root, bool ignore) {
    if (!root) return;
    for (const auto* drawn : root->GetAllInTree<engine::Renderer>()) SetIgnoreBounds(drawn, ignore);
}

void IgnoreBounds::SetIgnoreBoundsOnDisabledChildren(AnyObject root) {
    if (!root) return;
    for (const auto* drawn : root->GetAllInTree<engine::Renderer>(true))
        if (!drawn->Object().IsActive()) SetIgnoreBounds(drawn, true);
}

}  // namespace KestrowLib::UI
