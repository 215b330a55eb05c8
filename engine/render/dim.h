#pragma once

#include <optional>

#include "engine/gfx/mesh.h"
#include "engine/render/renderer.h"

namespace engine {

/// Darkens what lies behind its rectangle, but for a hole around one object. With a TouchArea beside it, touches pass
/// through the hole and nowhere else:
///   dim.ShowThrough(&playButton);
class Dim : public Renderer {
public:
    static void Describe(ClassBuilder<Dim>& type);

    /// The hole goes wherever the object goes, and is closed while the object is off or gone. None closes it.
    void ShowThrough(SceneObject* object) { shown_ = object; }
    /// In its own space.
    std::optional<Rect> Hole() const;

    void SetMargin(const float& margin) { margin_ = margin; }  ///< around the object, in its own units
    void SetRadius(const float& radius) { radius_ = radius; }
    void SetSoftness(const float& width) { softness_ = width; }  ///< of the hole's edge

    Rect LocalBounds() const override;
    void Draw(const DrawContext& context) override;
    bool IsOpenAt(Vec2 point) const override;

private:
    Ref<SceneObject> shown_;
    float margin_ = 12;
    float radius_ = 48;
    float softness_ = 4;
    Mesh mesh_;
    Rect builtFor_, builtHole_;
    Vec2 builtShape_{-1, -1};
};

}  // namespace engine
