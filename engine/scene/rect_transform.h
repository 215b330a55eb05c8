#pragma once

#include "engine/scene/transform.h"
#include "engine/types/type.h"

namespace engine {

template <class T>
class ClassBuilder;

/// The rectangle of an object on a canvas. Anchors are fractions of the parent's rectangle: the four corners keep their
/// distance to them, so one description fits every screen. Lengths are canvas units, y up.
class RectTransform : public Transform {
public:
    using Transform::Transform;
    static void Describe(ClassBuilder<RectTransform>& type);

    RectTransform* AsRect() override { return this; }
    const RectTransform* AsRect() const override { return this; }

    Vec2 AnchorMin() const { return anchorMin_; }
    Vec2 AnchorMax() const { return anchorMax_; }
    Vec2 Pivot() const { return pivot_; }
    /// From the anchors' point to the pivot.
    Vec2 AnchoredPosition() const { return anchored_; }
    /// How much larger than the anchors' rectangle it is; its size where the anchors meet in one point.
    Vec2 SizeDelta() const { return sizeDelta_; }
    void SetAnchorMin(const Vec2& anchor) { Change(anchorMin_, anchor); }
    void SetAnchorMax(const Vec2& anchor) { Change(anchorMax_, anchor); }
    /// Both of them in one point.
    void SetAnchor(const Vec2& anchor);
    void SetPivot(const Vec2& pivot) { Change(pivot_, pivot); }
    void SetAnchoredPosition(const Vec2& position) { Change(anchored_, position); }
    void SetSizeDelta(const Vec2& size) { Change(sizeDelta_, size); }
    /// Whatever the anchors are.
    void SetSize(const Vec2& size);

    /// Around the pivot, in its own space.
    const Rect& LocalRect() const { return rect_; }
    Vec2 Size() const { return rect_.Size(); }

    void SetLocalPosition(Vec3 position) override;
    void ParentChanged() override { Refresh(); }
    std::unique_ptr<Transform> CopyFor(SceneObject& object) const override;

private:
    void Change(Vec2& field, Vec2 value);
    void Refresh();
    Rect ParentRect() const;

    Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vec2 anchored_, sizeDelta_{100, 100};
    Rect rect_{-50, -50, 100, 100};
};

}  // namespace engine
