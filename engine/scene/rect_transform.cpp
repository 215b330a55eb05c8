#include "engine/scene/rect_transform.h"

#include "engine/scene/scene_object.h"

namespace engine {

void RectTransform::Describe(ClassBuilder<RectTransform>& type) {
    type.Property("anchorMin", &RectTransform::AnchorMin, &RectTransform::SetAnchorMin)
        .Property("anchorMax", &RectTransform::AnchorMax, &RectTransform::SetAnchorMax)
        .Property("pivot", &RectTransform::Pivot, &RectTransform::SetPivot)
        .Property("position", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition)
        .Property("size", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta);
}

void RectTransform::Change(Vec2& field, Vec2 value) {
    if (field == value) return;
    field = value;
    Refresh();
}

Rect RectTransform::ParentRect() const {
    const Transform* const parent = Parent();
    const RectTransform* const rectangle = parent ? parent->AsRect() : nullptr;
    return rectangle ? rectangle->rect_ : Rect{};
}

void RectTransform::SetAnchor(const Vec2& anchor) {
    anchorMin_ = anchorMax_ = anchor;
    Refresh();
}

void RectTransform::SetSize(const Vec2& size) { SetSizeDelta(size - ParentRect().Size() * (anchorMax_ - anchorMin_)); }

void RectTransform::Refresh() {
    const Rect parent = ParentRect();
    const Vec2 low = parent.Min() + parent.Size() * anchorMin_;
    const Vec2 high = parent.Min() + parent.Size() * anchorMax_;
    const Vec2 size = high - low + sizeDelta_;
    const Vec2 anchor = low + (high - low) * pivot_;
    const Rect rect{-size.x * pivot_.x, -size.y * pivot_.y, size.x, size.y};
    const bool resized = !(rect == rect_);
    rect_ = rect;
    Transform::SetLocalPosition({anchor + anchored_, LocalPosition().z});
    if (!resized) return;
    MarkMoved();
    for (const auto& child : Object().Children())
        if (auto* below = child->Transform().AsRect()) below->Refresh();
}

void RectTransform::SetLocalPosition(Vec3 position) {
    anchored_ += (position - LocalPosition()).Xy();
    Transform::SetLocalPosition(position);
}

std::unique_ptr<Transform> RectTransform::CopyFor(SceneObject& object) const {
    auto copy = std::make_unique<RectTransform>(object);
    copy->CopyPlace(*this);
    copy->anchorMin_ = anchorMin_;
    copy->anchorMax_ = anchorMax_;
    copy->pivot_ = pivot_;
    copy->anchored_ = anchored_;
    copy->sizeDelta_ = sizeDelta_;
    copy->rect_ = rect_;
    return copy;
}

}  // namespace engine
