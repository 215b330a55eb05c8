#pragma once

#include <span>
#include <vector>

#include "engine/gfx/mesh.h"

namespace engine {

class GlyphAtlas;
class TextLayout;

/// A laid-out text as triangles for the shader "text", with one mesh for each page of the atlas that it needs: the
/// first coordinates of a corner lie in the page, the second say at which value of the page the shape ends.
class GlyphMesh {
public:
    struct Part {
        Mesh mesh;
        int page = 0;
    };

    /// Does nothing when the text looks as it did. Answers whether anything changed.
    bool Update(TextLayout& text, GlyphAtlas& atlas);

    std::span<const Part> Parts() const { return parts_; }

private:
    Mesh& MeshFor(int page);

    std::vector<Part> parts_;
    int version_ = -1;
};

}  // namespace engine
