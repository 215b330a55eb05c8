/*
 * Places objects at one of nine points of what a camera shows, and measures the contents of lists
 * and pages. CameraAnchor::Place does the placing; it runs on creation, in each frame and after a
 * change of offset or camera, so the object follows the view. KWAnchor differs only in how it gets
 * its camera.
 */
#include "client/screens/legacy_ui/camera/anchors.h"

#include "client/base/util/engine/component_ext.h"

namespace KestrowLib {

// The numbers must stay those of the enum: Place takes the column from the remainder by 3 and the
// row from the quotient.
std::vector<engine::EnumValue> EnumNames(CameraAnchor::Point*) {
    return {{"UpperLeft", 0},   {"UpperCenter", 1}, {"UpperRight", 2},  {"MiddleLeft", 3}, {"MiddleCenter", 4},
            {"MiddleRight", 5}, {"LowerLeft", 6},   {"LowerCenter", 7}, {"LowerRight", 8}};
}

std::vector<engine::EnumValue> EnumNames(CameraAnchor::Screens*) { return {{"All", 0}, {"Standing", 1}, {"Lying", 2}}; }

void CameraAnchor::Describe(engine::ClassBuilder<CameraAnchor>& type) {
    type.Base<Component>()
        .Field("anchor", &CameraAnchor::anchor_)
        .Field("offset", &CameraAnchor::offset_)
        .Field("screens", &CameraAnchor::screens_)
        .Field("camera", &CameraAnchor::camera_);
}

void CameraAnchor::SetOffset(const engine::Vec2& offset) {
    offset_ = offset;
    Place();
}

void CameraAnchor::SetCamera(SpriteCamera* camera) {
    camera_ = camera;
    Place();
}

void CameraAnchor::Place() {
    if (!camera_) return;
    const engine::Rect seen = camera_->ScreenExtents();
    // A square view counts as standing. An anchor for the other kind of screen leaves the object
    // alone, so two anchors on one object don't fight over it.
    if (screens_ != Screens::All && (screens_ == Screens::Lying) != (seen.width > seen.height)) return;
    // Gives 0, 0.5 or 1 along each axis, with the upper row at 1. LowerCenter is 7: column 1 gives
    // 0.5, row 2 gives 0. In a view from (-400, -300) of size 800 by 600, an offset of (0, 20)
    // then leads to (0, -280).
    const engine::Vec2 part{float(int(anchor_) % 3) / 2, 1 - float(int(anchor_) / 3) / 2};
    const float depth = Transform().Position().z;
    Transform().SetPosition({seen.Min() + seen.Size() * part + offset_, depth});
}

void KWAnchor::Describe(engine::ClassBuilder<KWAnchor>& type) { type.Base<CameraAnchor>(); }

// SetCamera also places the object. Without a main camera, a listener of the event can call
// SetCamera on the anchor it is given.
void KWAnchor::Created() {
    if (SpriteCamera* const camera = SpriteCamera::Main())
        SetCamera(camera);
    else
        OnCameraMissingEvent.InvokeSafe(*this);
}

void UI::AnchorTransform::Describe(engine::ClassBuilder<AnchorTransform>& type) {
    type.Base<Component>().Field("pivot", &AnchorTransform::Pivot);
}

engine::Bounds UI::AnchorTransform::AnchoredBounds() const { return Extensions::ComponentExt::GetMaxBounds(Object()); }

engine::Bounds UI::AnchorTransform::AnchoredWidgetBounds() const {
    // Empty bounds stand for an object without any widget bounds.
    return Extensions::ComponentExt::GetMaxWidgetBounds(Object()).value_or(engine::Bounds());
}

}  // namespace KestrowLib
