/*
 * Joins a shader with a material's own values: a colour set here wins over the shader's default,
 * and each method copes with a missing shader.
 */
#include "engine/gfx/material.h"

namespace engine {

Material::Material(std::shared_ptr<const Shader> shader, std::string name) : name_(std::move(name)) {
    SetShader(std::move(shader));
}

void Material::SetShader(std::shared_ptr<const Shader> shader) {
    shader_ = std::move(shader);
    // Each change of shader replaces the blending with the new shader's.
    blend_ = shader_ ? shader_->Blend() : BlendMode::Alpha;
}

bool Material::HasParameter(std::string_view name) const {
    return parameters_.Find(name) || (shader_ && shader_->HasParameter(name));
}

Color Material::GetColor() const {
    if (const std::optional<Color> color = parameters_.FindColor("_Color")) return *color;
    return shader_ ? shader_->Defaults().FindColor("_Color").value_or(Color::White()) : Color::White();
}

}  // namespace engine
