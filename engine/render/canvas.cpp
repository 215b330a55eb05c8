/*
 * Sizes interface rectangles to what the camera and the screen show. Canvas::Fit() takes the
 * camera's world view, gets the world units for a canvas unit from ScaleIn() and writes size,
 * scale and position to the object's rectangle, so a changed view or setting counts from the next
 * Fit(). SafeArea does the like with anchors, from the free part of the screen.
 */
#include "engine/render/canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"

namespace engine {
namespace {

/// The object's own once it has one: asking for that is much cheaper than a cast, in each frame.
RectTransform& RectangleOf(SceneObject& object) {
    RectTransform* const present = object.Transform().AsRect();
    return present ? *present : object.MakeTransform<RectTransform>();
}

}  // namespace

void Canvas::Describe(ClassBuilder<Canvas>& type) {
    type.Base<Component>()
        .Field("sortingLayer", &Canvas::sortingLayer_)
        .Field("sortingOrder", &Canvas::sortingOrder_)
        .Field("referenceSize", &Canvas::referenceSize_)
        .Field("turns", &Canvas::turns_)
        .Field("match", &Canvas::match_)
        .Field("camera", &Canvas::camera_);
}

void Canvas::SetCamera(Camera* camera) {
    // Keeps the object, not the Camera itself: Fit() asks for the component each time and takes
    // the main camera when there is none.
    camera_ = camera ? &camera->Object() : nullptr;
    Fit();
}

/// What the canvas hangs on may be scaled, as popups are: the canvas isn't.
static float OuterScale(const Canvas& canvas) {
    const Transform* const outer = canvas.Transform().Parent();
    const float scale = outer ? outer->WorldScale().x : 1;
    // Fit() divides by this, so a parent scaled to 0 counts as 1.
    return scale > 0 ? scale : 1;
}

float Canvas::Scale() const { return Transform().LocalScale().x * OuterScale(*this); }

float Canvas::ScaleIn(Vec2 view, Vec2 referenceSize, bool turns, float match) {
    const auto lies = [](Vec2 size) { return size.x > size.y; };
    // A square view counts as upright. A view of 16 by 9 turns 720 by 1280 into 1280 by 720.
    if (turns && lies(view) != lies(referenceSize)) std::swap(referenceSize.x, referenceSize.y);
    const float byWidth = view.x / referenceSize.x, byHeight = view.y / referenceSize.y;
    // A view of 10 by 10 with 720 by 1280 gives about 0.0139 by width and 0.0078 by height. Below
    // 0 the smaller wins and the canvas becomes 1280 by 1280 units; a match of 0 takes the width
    // and makes it 720 by 720.
    return match < 0 ? std::min(byWidth, byHeight) : std::pow(byWidth, 1 - match) * std::pow(byHeight, match);
}

void Canvas::Fit() {
    const Camera* camera = camera_ ? camera_->Get<Camera>() : nullptr;
    if (!camera) camera = Camera::Main();
    if (!camera) return;
    const Rect view = camera->WorldView();
    const float unit = ScaleIn(view.Size(), referenceSize_, turns_, match_);
    auto& rectangle = RectangleOf(Object());
    rectangle.SetSizeDelta(view.Size() / unit);
    // Takes out the parent's scale: a unit of 0.01 below a parent scaled 0.5 needs 0.02 here.
    const float scale = unit / OuterScale(*this);
    rectangle.SetLocalScale({scale, scale, 1});
    rectangle.SetPosition(view.Center());
}

void SafeArea::Describe(ClassBuilder<SafeArea>& type) { type.Base<Component>(); }

void SafeArea::Frame() {
    const auto& screen = Application::Current().Get<Screen>();
    const Rect& area = screen.SafeArea();
    auto& rectangle = RectangleOf(Object());
    // Anchors are fractions of the screen: an area that ends at 1900 of 2000 pixels ends at 0.95.
    // Screen::Set() keeps both sides at 1 or more, so the division holds.
    rectangle.SetAnchorMin({area.x / float(screen.Width()), area.y / float(screen.Height())});
    rectangle.SetAnchorMax({area.Max().x / float(screen.Width()), area.Max().y / float(screen.Height())});
    rectangle.SetSizeDelta({0, 0});
    rectangle.SetAnchoredPosition({0, 0});
}

void CanvasGroup::Describe(ClassBuilder<CanvasGroup>& type) {
    type.Base<Component>()
        .Field("alpha", &CanvasGroup::alpha_)
        .Field("interactable", &CanvasGroup::interactable_)
        .Field("takesTouches", &CanvasGroup::takesTouches_);
}

void Mask::Describe(ClassBuilder<Mask>& type) { type.Base<Component>().Field("byShape", &Mask::byShape_); }

}  // namespace engine
