#pragma once

#include "client/base/core/react/event.h"
#include "client/screens/legacy_ui/camera/sprite_camera.h"

namespace KestrowLib {

/// Keeps its object at a corner or an edge of what the camera shows, or in its middle. An object may have one for
/// screens that stand, and another one for those that lie.
class CameraAnchor : public engine::Component {
public:
    enum class Point {
        UpperLeft,
        UpperCenter,
        UpperRight,
        MiddleLeft,
        MiddleCenter,
        MiddleRight,
        LowerLeft,
        LowerCenter,
        LowerRight
    };
    enum class Screens { All, Standing, Lying };
    static void Describe(engine::ClassBuilder<CameraAnchor>& type);

    /// From that point, in pixels of the native resolution.
    engine::Vec2 Offset() const { return offset_; }
    void SetOffset(const engine::Vec2& offset);
    void SetCamera(SpriteCamera* camera);

protected:
    void Created() override { Place(); }
    int PassOrder() const override { return -1000; }
    void Frame() override { Place(); }

private:
    void Place();

    Point anchor_ = Point::MiddleCenter;
    Screens screens_ = Screens::All;
    engine::Vec2 offset_;
    engine::Ref<SpriteCamera> camera_;
};
std::vector<engine::EnumValue> EnumNames(CameraAnchor::Point*);
std::vector<engine::EnumValue> EnumNames(CameraAnchor::Screens*);

/// Finds the camera by itself, or asks for one.
class KWAnchor : public CameraAnchor {
public:
    static void Describe(engine::ClassBuilder<KWAnchor>& type);

    static inline Kestrow::SDK::React::Event<KWAnchor&> OnCameraMissingEvent;

protected:
    void Created() override;
};

namespace UI {

/// The place of what a list or a row of pages moves, and how large it is.
class AnchorTransform : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<AnchorTransform>& type);

    engine::Vec2 Pivot{0.5f, 0.5f};

    // In the world, and relative to its parent; the depth becomes 0.
    engine::Vec2 AnchoredPosition() const { return Transform().Position().Xy(); }
    void SetAnchoredPosition(engine::Vec2 position) { Transform().SetPosition(position); }
    engine::Vec2 LocalPosition() const { return Transform().LocalPosition().Xy(); }
    void SetLocalPosition(engine::Vec2 position) { Transform().SetLocalPosition(position); }

    /// Around all that is drawn of it, or that can be touched.
    engine::Bounds AnchoredBounds() const;
    engine::Bounds AnchoredWidgetBounds() const;
    int ChildCount() const { return int(Object().Children().size()); }
};

}  // namespace UI
}  // namespace KestrowLib
