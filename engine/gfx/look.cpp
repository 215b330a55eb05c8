/*
 * Turns a look into OpenGL state: program, uniforms, textures, blending, scissor, stencil and
 * colour mask. Uniforms and stencil settings share one search by name: the object's own parameters
 * first, then the material's, then the shader's defaults. Apply takes the stencil settings from
 * the look's fields, so ReadStencil has to run before it for the parameters to count.
 */
#include "engine/gfx/look.h"

#include <GLES3/gl3.h>

#include <algorithm>

#include "engine/gfx/material.h"
#include "engine/gfx/texture.h"

namespace engine {
namespace {

// Indexed by "_StencilComp". Entry 0, which an unset parameter gives, lets everything through just
// as entry 8 does.
constexpr GLenum StencilTests[] = {GL_ALWAYS,  GL_NEVER,    GL_LESS,   GL_EQUAL, GL_LEQUAL,
                                   GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
constexpr GLenum StencilWrites[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR};

void ApplyBlend(BlendMode mode) {
    // Colours come multiplied by alpha.
    switch (mode) {
        case BlendMode::Alpha:
            return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::Additive:
            return glBlendFunc(GL_ONE, GL_ONE);
        case BlendMode::Multiply:
            // Gives source × destination + destination × (1 − alpha): an opaque 0.5 over 0.8
            // leaves 0.4, and a fully transparent source, all zeros, leaves 0.8.
            return glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::Opaque:
            return glBlendFunc(GL_ONE, GL_ZERO);
    }
}

void SetNumbers(const Shader::Uniform& uniform, const Vec4& v) {
    switch (uniform.type) {
        case GL_FLOAT:
            return glUniform1f(uniform.location, v.x);
        case GL_FLOAT_VEC2:
            return glUniform2f(uniform.location, v.x, v.y);
        case GL_FLOAT_VEC3:
            return glUniform3f(uniform.location, v.x, v.y, v.z);
        case GL_FLOAT_VEC4:
            return glUniform4f(uniform.location, v.x, v.y, v.z, v.w);
        case GL_INT:
            return glUniform1i(uniform.location, int(v.x));
    }
}

template <class T>
const T* As(const MaterialParameters::Value* value) {
    return value ? std::get_if<T>(value) : nullptr;
}

}  // namespace

bool Look::Matches(const Look& other) const {
    // Parameters at different addresses still match when their contents are equal, but having none
    // doesn't match having an empty set.
    return material == other.material && texture == other.texture && clip == other.clip &&
           (parameters == other.parameters || (parameters && other.parameters && *parameters == *other.parameters));
}

const MaterialParameters::Value* Look::Find(std::string_view name) const {
    const MaterialParameters::Value* value = parameters ? parameters->Find(name) : nullptr;
    if (!value) value = material->Parameters().Find(name);
    return value ? value : material->GetShader()->Defaults().Find(name);
}

std::uint8_t Look::FindByte(std::string_view name, std::uint8_t otherwise) const {
    const float* number = As<float>(Find(name));
    // Clamped before the cast, as a float beyond the byte's range has no defined conversion: 300
    // becomes 255, and 2.7 becomes 2.
    return number ? std::uint8_t(std::clamp(*number, 0.f, 255.f)) : otherwise;
}

void Look::ReadStencil() {
    stencil = FindByte("_Stencil", 0);
    // Numbers past the table's end take its last entry, so 12 becomes 8 and Apply can index
    // without a check.
    stencilTest = std::min<std::uint8_t>(FindByte("_StencilComp", 0), std::size(StencilTests) - 1);
    stencilWrite = std::min<std::uint8_t>(FindByte("_StencilOp", 0), std::size(StencilWrites) - 1);
    writesColor = FindByte("_ColorMask", 1) != 0;
}

void Look::Apply(const Matrix& worldToScreen, const Texture& white) const {
    const Shader& shader = *material->GetShader();
    glUseProgram(shader.Handle().Number());
    // glUniform calls go to the program in use, so glUseProgram has to come first.
    glUniformMatrix4fv(shader.WorldToScreen(), 1, GL_FALSE, worldToScreen.m.data());
    ApplyUniforms(white);
    ApplyBlend(material->Blend());
    glScissor(clip.x, clip.y, clip.width, clip.height);
    glStencilFunc(StencilTests[stencilTest], stencil, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, StencilWrites[stencilWrite]);
    glColorMask(writesColor, writesColor, writesColor, writesColor);
}

void Look::ApplyUniforms(const Texture& white) const {
    for (const Shader::Uniform& uniform : material->GetShader()->Uniforms()) {
        const MaterialParameters::Value* value = Find(uniform.name);
        if (uniform.type == GL_SAMPLER_2D) {
            const auto* held = As<std::shared_ptr<const Texture>>(value);
            // The look's own texture replaces "_MainTex" alone. Other samplers take what is found
            // by name, and white covers a missing value, one of another kind and a null pointer.
            const Texture* shown = texture && uniform.name == "_MainTex" ? texture : held ? held->get() : nullptr;
            glActiveTexture(GL_TEXTURE0 + GLenum(uniform.unit));
            glBindTexture(GL_TEXTURE_2D, (shown ? shown : &white)->Handle().Number());
        } else if (const auto* matrix = As<Matrix>(value)) {
            glUniformMatrix4fv(uniform.location, 1, GL_FALSE, matrix->m.data());
        } else {
            const auto* vector = As<Vec4>(value);
            const auto* number = As<float>(value);
            // A lone number fills x and leaves the rest 0; a missing value gives zeros.
            SetNumbers(uniform, vector ? *vector : Vec4{number ? *number : 0, 0, 0, 0});
        }
    }
}

}  // namespace engine
