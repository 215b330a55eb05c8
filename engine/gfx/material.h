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
    /// Without a shader it draws nothing.
    explicit Material(std::shared_ptr<const Shader> shader, std::string name = {});

    const std::string& Name() const { return name_; }
    const std::shared_ptr<const Shader>& GetShader() const { return shader_; }
    void SetShader(std::shared_ptr<const Shader> shader);
    /// The shader's unless told otherwise.
    BlendMode Blend() const { return blend_; }

    /// True when the shader has it or it was set here: "_Color", "_AlphaCutoff", "_Stencil" …
    bool HasParameter(std::string_view name) const;
    MaterialParameters& Parameters() { return parameters_; }
    const MaterialParameters& Parameters() const { return parameters_; }

    /// "_MainTex": drawn where the object brings no texture of its own.
    void SetMainTexture(std::shared_ptr<const Texture> texture) { parameters_.Set("_MainTex", std::move(texture)); }
    /// "_Color": multiplies what is drawn.
    Color GetColor() const;
    void SetColor(const Color& color) { parameters_.Set("_Color", color); }

private:
    std::string name_;
    std::shared_ptr<const Shader> shader_;
    BlendMode blend_ = BlendMode::Alpha;
    MaterialParameters parameters_;
};

}  // namespace engine
