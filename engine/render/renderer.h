#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/gfx/material_parameters.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"

namespace engine {

class Camera;
class DrawList;
class Material;
class Raised;
class RenderSystem;
struct DrawItem;

/// What an object inherits from the objects it is drawn inside of.
struct DrawContext {
    DrawList& list;
    RenderSystem& system;
    int layer = 0;
    std::int32_t order = 0;
    std::int64_t suborder = 0;
    float alpha = 1;
    std::optional<Rect> clip;                        ///< in world units
    int stencil = 0;                                 ///< how many masks by shape lie around it
    const MaterialParameters* parameters = nullptr;  ///< in place of the renderer's own, while a mask is drawn
    const Camera* camera = nullptr;                  ///< whose picture it is
    const Raised* raised = nullptr;                  ///< says where all of this is drawn, in its own order
};

/// Draws its object. Below a canvas it is drawn in the order of the tree with the canvas's layer and order; elsewhere
/// by its own.
class Renderer : public Component {
public:
    static void Describe(ClassBuilder<Renderer>& type);

    const std::string& SortingLayer() const { return sortingLayer_; }
    void SetSortingLayer(const std::string& name);
    int SortingLayerIndex() const { return layerIndex_; }
    std::int32_t SortingOrder() const { return sortingOrder_; }
    void SetSortingOrder(const std::int32_t& order) { sortingOrder_ = order; }

    const engine::Color& Color() const { return color_; }
    void SetColor(const engine::Color& color) { color_ = color; }
    float Alpha() const { return color_.a; }
    void SetAlpha(float alpha) { color_.a = alpha; }

    /// Multiplies the colour, for what shows a state for a while and leaves the colour itself alone.
    const engine::Color& Tint() const { return tint_; }
    void SetTint(const engine::Color& tint) { tint_ = tint; }

    /// None: the one that the class brings. Shared with others; to look different, change Parameters().
    const std::shared_ptr<const engine::Material>& Material() const { return material_; }
    void SetMaterial(std::shared_ptr<const engine::Material> material) { material_ = std::move(material); }
    MaterialParameters& Parameters() { return parameters_; }

    /// Its box in its own space, and around that in the world; also while it is hidden.
    virtual Rect LocalBounds() const = 0;
    Bounds WorldBounds() const;
    /// Seen by a camera in the last frame.
    bool IsVisible() const { return visible_; }

    virtual void Draw(const DrawContext& context) = 0;
    /// Touches there, in its own space, go on to what lies behind.
    virtual bool IsOpenAt(Vec2) const { return false; }
    /// What the mesh effects on its object do has changed.
    virtual void SetVerticesDirty() {}

protected:
    void EnabledChanged(bool enabled) override;
    /// An item with this object's place, colour, order, mask and material; `standard` is that of the class.
    DrawItem MakeItem(const DrawContext& context, const engine::Material& standard);
    void Submit(const DrawContext& context, const DrawItem& item);

private:
    friend class RenderSystem;

    std::string sortingLayer_ = "Default";
    int layerIndex_ = -1;
    std::int32_t sortingOrder_ = 0;
    engine::Color color_ = engine::Color::White(), tint_ = engine::Color::White();
    std::shared_ptr<const engine::Material> material_;
    MaterialParameters parameters_;
    int stencil_ = 0;
    bool visible_ = false;
    bool seen_ = false;
    std::uint64_t seenIn_ = 0;  ///< frame in which a camera saw it last
};

}  // namespace engine
