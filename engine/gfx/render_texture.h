#pragma once

#include <memory>
#include <vector>

#include "engine/gfx/texture.h"

namespace engine {

/// A texture that a camera can draw into, with a stencil of its own.
class RenderTexture : public Texture {
public:
    RenderTexture(std::string name, int width, int height);

    /// False when the graphics memory didn't suffice.
    bool IsComplete() const { return complete_; }
    const GraphicsHandle& Framebuffer() const { return framebuffer_; }

private:
    GraphicsHandle framebuffer_;
    GraphicsHandle stencil_;
    bool complete_ = true;
};

/// Lends render textures for a while and keeps those that came back for the next wish of the same size.
class RenderTexturePool {
public:
    /// None when the graphics memory is used up. Its content is whatever was last drawn into it.
    std::shared_ptr<RenderTexture> Take(int width, int height);
    void GiveBack(std::shared_ptr<RenderTexture> texture);
    /// Frees what nobody uses: after a resize, or when memory is short.
    void Clear() { free_.clear(); }

private:
    std::vector<std::shared_ptr<RenderTexture>> free_;
};

}  // namespace engine
