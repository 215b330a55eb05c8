#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/tracked.h"
#include "engine/gfx/graphics_handle.h"
#include "engine/gfx/material_parameters.h"

namespace engine {

/// How what is drawn mixes with what is there.
enum class BlendMode { Alpha, Additive, Multiply, Opaque };

/// A program for the graphics side, from one file of GLSL ES 3.0. Most only colour pixels: they write `fragment`, with
/// colours multiplied by alpha, from `uv` (into the texture `_MainTex`) and `tint`. One that also moves corners or
/// needs more of them has a vertex stage of its own between `#ifdef VERTEX` and `#else`. Instructions for the engine
/// are pragmas:
///
///     #pragma blend additive
///     #pragma parameter _AlphaCutoff 0.01     (one or four numbers: its value where a material says nothing)
class Shader : public virtual Tracked {
public:
    struct Uniform {
        std::string name;
        std::int32_t location = -1;
        std::uint32_t type = 0;
        std::int32_t unit = 0;  ///< of a texture
    };

    /// None when the file is missing or doesn't compile, with one logged line that says where.
    static std::shared_ptr<const Shader> Load(const std::string& path, std::string name);
    static std::shared_ptr<const Shader> Compile(const std::string& source, std::string name);

    const std::string& Name() const { return name_; }
    /// True for what it reads and for what it has a value for.
    bool HasParameter(std::string_view name) const;
    const MaterialParameters& Defaults() const { return defaults_; }
    BlendMode Blend() const { return blend_; }

    const GraphicsHandle& Handle() const { return handle_; }
    /// Without those that the engine sets itself.
    const std::vector<Uniform>& Uniforms() const { return uniforms_; }
    std::int32_t WorldToScreen() const { return worldToScreen_; }

private:
    explicit Shader(std::string name) : name_(std::move(name)) {}
    void ReadPragmas(const std::string& source);
    bool Build(const std::string& source);
    void ListUniforms();

    std::string name_;
    GraphicsHandle handle_;
    std::vector<Uniform> uniforms_;
    std::int32_t worldToScreen_ = -1;
    MaterialParameters defaults_;
    BlendMode blend_ = BlendMode::Alpha;
};

/// The shaders of a folder by name, each compiled when it is first asked for: "sprite" is the file "sprite.glsl".
class ShaderLibrary {
public:
    explicit ShaderLibrary(std::string folder) : folder_(std::move(folder)) {}

    /// None when it is missing or broken, which is logged once.
    std::shared_ptr<const Shader> Find(const std::string& name);

private:
    std::string folder_;
    std::unordered_map<std::string, std::shared_ptr<const Shader>> shaders_;
};

}  // namespace engine
