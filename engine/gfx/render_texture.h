#pragma once

#include <memory>
#include <vector>

#include "engine/gfx/texture.h"

namespace engine {

/// A texture that a camera can draw into, with a stencil of its own.
class RenderTexture : public Texture {
public:
    RenderTexture(std::string name, int width, int height);
    ~RenderTexture() override;

    std::uint32_t Framebuffer() const { return framebuffer_; }
    Image Capture() const;

private:
    std::uint32_t framebuffer_ = 0;
    std::uint32_t stencil_ = 0;
};

/// Lends render textures for a while and keeps those given back for the next of the same size.
class RenderTexturePool {
public:
    /// None when the graphics memory is used up.
    std::shared_ptr<RenderTexture> Take(int width, int height);
    void GiveBack(std::shared_ptr<RenderTexture> texture);
    /// Frees what nobody uses: after a resize, or when memory is short.
    void Clear() { free_.clear(); }

private:
    std::vector<std::shared_ptr<RenderTexture>> free_;
};

}  // namespace engine
