#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/tracked.h"
#include "engine/gfx/material_parameters.h"

namespace engine {

enum class BlendMode { Alpha, Additive, Multiply, Opaque };

/// A program for the graphics side, read from one file with both stages: the code between `#ifdef VERTEX` and `#else`
/// moves the corners, the rest colours the pixels. Lines for the engine are pragmas, which compilers skip:
///
///     #pragma blend additive
///     #pragma parameter _AlphaCutoff 0.01        (its value where a material says nothing; one, two or four numbers)
class Shader : public virtual Tracked {
public:
    struct Uniform {
        std::string name;
        std::int32_t location = -1;
        std::uint32_t type = 0;
        std::int32_t textureUnit = -1;
    };

    /// None, with one logged line that says where, when the file is missing or doesn't compile.
    static std::shared_ptr<Shader> Load(const std::string& path, std::string name);
    static std::shared_ptr<Shader> Compile(std::string_view source, std::string name);
    ~Shader() override;

    const std::string& Name() const { return name_; }
    bool HasParameter(std::string_view name) const;
    const MaterialParameters& Defaults() const { return defaults_; }
    BlendMode DefaultBlend() const { return blend_; }

    std::uint32_t Handle() const { return handle_; }
    const std::vector<Uniform>& Uniforms() const { return uniforms_; }

private:
    Shader() = default;

    std::string name_;
    std::uint32_t handle_ = 0;
    std::vector<Uniform> uniforms_;
    MaterialParameters defaults_;
    BlendMode blend_ = BlendMode::Alpha;
    std::weak_ptr<const void> context_;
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
