#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/gfx/draw_list.h"
#include "engine/gfx/shader.h"
#include "engine/render/renderer.h"

namespace engine {

class GraphicsDevice;
class Mask;
class Material;

/// Draws all active renderers as the cameras see them. Lives as long as the graphics device. While it does, the asset
/// library has a Material for each shader, by its name.
class RenderSystem {
public:
    explicit RenderSystem(GraphicsDevice& device);
    ~RenderSystem();

    void DrawFrame();
    const DrawList::Statistics& Counted() const { return list_.Counted(); }

    /// The materials of those that have none of their own.
    const Material& SpriteMaterial() const { return *sprite_; }
    /// For white pictures with black lines that take "_LightColor" and "_DarkColor".
    const Material& TwoToneMaterial() const { return *twoTone_; }
    const Material& ShapeMaterial() const { return *shape_; }
    const Material& TextMaterial() const { return *text_; }

private:
    void DrawTree(SceneObject& object, const DrawContext& outer, bool onCanvas);
    void DrawOne(Renderer& renderer, DrawContext context, bool onCanvas);
    void EnterMask(Mask& mask, Renderer& renderer, DrawContext& context, bool onCanvas);
    void LeaveMask(Mask& mask, Renderer& renderer, const DrawContext& context, bool onCanvas);
    void NoteVisibility();

    DrawList list_;
    ShaderLibrary shaders_;
    std::shared_ptr<Material> sprite_, twoTone_, shape_, text_;
    std::uint64_t frame_ = 0;
    std::vector<Ref<Renderer>> visible_, appeared_;
};

}  // namespace engine
