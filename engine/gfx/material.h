#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/tracked.h"
#include "engine/gfx/material_parameters.h"
#include "engine/gfx/shader.h"

namespace engine {

/// How a surface looks: a shader with values for its parameters. Shared by many objects; one that must differ hands
/// parameters of its own to the draw list. What has the same material and texture is drawn in one go.
class Material : public virtual Tracked {
public:
    explicit Material(std::shared_ptr<const Shader> shader, std::string name = {});

    const std::string& Name() const { return name_; }
    const std::shared_ptr<const Shader>& GetShader() const { return shader_; }
    void SetShader(std::shared_ptr<const Shader> shader);
    BlendMode GetBlend() const { return blend_; }
    void SetBlend(BlendMode blend) { blend_ = blend; }

    /// True when the shader has it or it was set: "_Color", "_Stencil", "_StencilComp", "_AlphaCutoff" …
    bool HasParameter(std::string_view name) const;
    MaterialParameters& Parameters() { return parameters_; }
    const MaterialParameters& Parameters() const { return parameters_; }

    /// "_MainTex": drawn where the object brings no texture of its own.
    std::shared_ptr<const Texture> MainTexture() const;
    void SetMainTexture(std::shared_ptr<const Texture> texture);
    /// "_Color": multiplies what is drawn. White when it was never set.
    Color GetColor() const;
    void SetColor(const Color& color);

private:
    std::string name_;
    std::shared_ptr<const Shader> shader_;
    BlendMode blend_;
    MaterialParameters parameters_;
};

}  // namespace engine
