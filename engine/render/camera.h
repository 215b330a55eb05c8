#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"

namespace engine {

class RenderTexture;

/// A place in the order of drawing.
struct DrawDepth {
    int layer = 0;  ///< index of the sorting layer
    std::int32_t order = 0;
    auto operator<=>(const DrawDepth&) const = default;
};

/// Looks straight at the world. The one whose object is tagged "MainCamera" is the main camera.
class Camera : public Component {
public:
    static void Describe(ClassBuilder<Camera>& type);

    /// None when no active object is tagged so.
    static Camera* Main();
    /// All that are on.
    static const std::vector<Camera*>& InDrawOrder();

    /// Half the height of what it sees, in units.
    float HalfHeight() const { return halfHeight_; }
    void SetHalfHeight(float units) { halfHeight_ = units; }
    /// Sees at least this width, whatever the screen's shape: a tall screen shows more above and below. 0: not used.
    float LeastWidth() const { return leastWidth_; }
    void SetLeastWidth(float units) { leastWidth_ = units; }

    float Aspect() const;
    /// What it sees of the world.
    Rect WorldView() const;
    Vec2 WorldToScreen(Vec3 world) const;
    Vec3 ScreenToWorld(Vec2 pixel) const;

    /// Part of the screen that it fills, from 0 to 1.
    const Rect& Viewport() const { return viewport_; }
    const std::shared_ptr<RenderTexture>& Target() const { return target_; }
    void SetTarget(std::shared_ptr<RenderTexture> target) { target_ = std::move(target); }
    /// Clears with it first; a colour without alpha clears nothing.
    const Color& Background() const { return background_; }
    void SetBackground(const Color& color) { background_ = color; }

    /// Draws only what lies behind this place, or only the rest; without one everything. So a screen can become a
    /// picture behind what is in front of it.
    void DrawOnlyBehind(std::optional<DrawDepth> depth) { end_ = depth; }
    void DrawOnlyFrom(std::optional<DrawDepth> depth) { begin_ = depth; }
    bool Draws(const DrawDepth& depth) const { return !(begin_ && depth < *begin_) && !(end_ && depth >= *end_); }

protected:
    void EnabledChanged(bool enabled) override;

private:
    float halfHeight_ = 5;
    float leastWidth_ = 0;
    Rect viewport_{0, 0, 1, 1};
    int drawOrder_ = 0;
    std::shared_ptr<RenderTexture> target_;
    Color background_ = Color::Black();
    std::optional<DrawDepth> begin_, end_;
};

}  // namespace engine
