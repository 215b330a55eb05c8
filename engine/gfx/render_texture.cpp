/*
 * Builds textures that can be drawn into and recycles them by exact size. A RenderTexture adds a
 * depth and stencil buffer and a framebuffer to its colour texture. The pool lets go of a texture
 * on Take and holds it again after GiveBack, so while lent it belongs to the borrower.
 */
#include "engine/gfx/render_texture.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/console/console.h"

namespace engine {

RenderTexture::RenderTexture(std::string name, int width, int height)
    : Texture(std::move(name), TextureFormat::Color, width, height) {
    // Without a texture number there is nothing to attach: both handles stay empty and complete_
    // stays true.
    if (!Handle().Number()) return;
    GLuint number = 0;
    glGenRenderbuffers(1, &number);
    stencil_ = {number, [](std::uint32_t used) { glDeleteRenderbuffers(1, &used); }};
    glBindRenderbuffer(GL_RENDERBUFFER, number);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);

    glGenFramebuffers(1, &number);
    framebuffer_ = {number, [](std::uint32_t used) { glDeleteFramebuffers(1, &used); }};
    // Stays bound when the constructor ends, so whoever draws next must bind the target they need.
    glBindFramebuffer(GL_FRAMEBUFFER, number);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Handle().Number(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, stencil_.Number());
    complete_ = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

std::shared_ptr<RenderTexture> RenderTexturePool::Take(int width, int height) {
    const auto match = std::find_if(free_.begin(), free_.end(), [&](const auto& texture) {
        return texture->Width() == width && texture->Height() == height;
    });
    if (match != free_.end()) {
        std::shared_ptr<RenderTexture> texture = std::move(*match);
        free_.erase(match);
        return texture;
    }
    auto texture = std::make_shared<RenderTexture>("RenderTexture", width, height);
    if (texture->IsComplete()) return texture;
    LogError("No graphics memory for a picture of " + std::to_string(width) + " x " + std::to_string(height) +
             " pixels");
    return nullptr;
}

// An empty pointer is ignored, so the result of a failed Take may be passed back.
void RenderTexturePool::GiveBack(std::shared_ptr<RenderTexture> texture) {
    if (texture) free_.push_back(std::move(texture));
}

}  // namespace engine
