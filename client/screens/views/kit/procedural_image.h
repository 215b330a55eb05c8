#pragma once

#include "engine/gfx/mesh.h"
#include "engine/gfx/sprite.h"
#include "engine/render/renderer.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::UI {

/// Radii in canvas units, from the upper left corner on, clockwise.
struct CornerRadii {
    float topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0;
    bool operator==(const CornerRadii&) const = default;
};

/// Says how round the corners of the image on its object are.
class ProceduralImageBehaviour : public engine::Component {
public:
    static void Describe(engine::ClassBuilder<ProceduralImageBehaviour>& type);
    virtual CornerRadii CalculateCorners(const engine::Rect& rect) const = 0;
};

class UniformProceduralImage : public ProceduralImageBehaviour {
public:
    static void Describe(engine::ClassBuilder<UniformProceduralImage>& type);
    CornerRadii CalculateCorners(const engine::Rect&) const override { return {Radius, Radius, Radius, Radius}; }
    float Radius = 0;
};

/// A circle, or a pill.
class RoundProceduralImage : public ProceduralImageBehaviour {
public:
    static void Describe(engine::ClassBuilder<RoundProceduralImage>& type);
    CornerRadii CalculateCorners(const engine::Rect& rect) const override;
};

enum class ProceduralImageCorner { Top, Bottom, Left, Right };
std::vector<engine::EnumValue> EnumNames(ProceduralImageCorner*);

/// Two of them, on one side.
class SingleCornerProceduralImage : public ProceduralImageBehaviour {
public:
    static void Describe(engine::ClassBuilder<SingleCornerProceduralImage>& type);
    CornerRadii CalculateCorners(const engine::Rect& rect) const override;
    ProceduralImageCorner Corner = ProceduralImageCorner::Top;
    float Radius = 0;
};

class FreeTransformProceduralImage : public ProceduralImageBehaviour {
public:
    static void Describe(engine::ClassBuilder<FreeTransformProceduralImage>& type);
    CornerRadii CalculateCorners(const engine::Rect&) const override { return Radius; }
    CornerRadii Radius;
};

/// A rectangle with round corners, a border and a soft edge, sharp at every size and drawn together with all others.
/// Without a behaviour beside it its corners are square.
class ProceduralImage : public engine::Renderer {
public:
    static void Describe(engine::ClassBuilder<ProceduralImage>& type);

    float BorderWidth() const { return borderWidth_; }  ///< 0 fills it
    void SetBorderWidth(const float& width);
    float Sharpness() const { return sharpness_; }  ///< width of the soft edge
    void SetSharpness(const float& sharpness);
    /// Replaces the behaviour beside it.
    template <class T>
    T& SetBehaviour() {
        RemoveBehaviours();
        return Object().Add<T>();
    }
    /// Shown within its shape, stretched; none is plain.
    const std::shared_ptr<const engine::Sprite>& Sprite() const { return sprite_; }
    void SetSprite(const std::shared_ptr<const engine::Sprite>& sprite) { sprite_ = sprite; }

    engine::Rect LocalBounds() const override;
    void Draw(const engine::DrawContext& context) override;
    void SetVerticesDirty() override { isDirty_ = true; }

private:
    void RemoveBehaviours();

    std::shared_ptr<const engine::Sprite> sprite_;
    float borderWidth_ = 0, sharpness_ = 1;
    engine::Mesh mesh_;
    engine::Rect builtFor_;
    CornerRadii builtCorners_;
    bool isDirty_ = true;
};

}  // namespace Kestrow::SDK::UI
