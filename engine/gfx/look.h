#pragma once

#include <cstdint>
#include <string_view>

#include "engine/gfx/material_parameters.h"

namespace engine {

class Material;

/// Rectangle of pixels on a target.
struct PixelRect {
    int x = 0, y = 0, width = 0, height = 0;

    bool operator==(const PixelRect&) const = default;
};

/// Everything that must be equal for two things to be drawn in one call.
struct Look {
    const Material* material = nullptr;
    const MaterialParameters* parameters = nullptr;
    const Texture* texture = nullptr;
    PixelRect clip;
    std::uint8_t stencil = 0;
    std::uint8_t stencilTest = 0;   ///< as "_StencilComp"
    std::uint8_t stencilWrite = 0;  ///< as "_StencilOp"
    bool writesColor = true;

    bool Matches(const Look& other) const;
    /// Reads the stencil's part from the parameters. It follows from the above, so looks that match share it.
    void ReadStencil();
    bool MarksStencil() const { return stencilWrite != 0; }
    /// Makes OpenGL draw this way. `white` stands in for missing textures.
    void Apply(const Matrix& worldToScreen, const Texture& white) const;

private:
    const MaterialParameters::Value* Find(std::string_view name) const;
    std::uint8_t FindByte(std::string_view name, std::uint8_t otherwise) const;
    void ApplyUniforms(const Texture& white) const;
};

}  // namespace engine
