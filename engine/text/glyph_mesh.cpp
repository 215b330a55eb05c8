/*
 * Rebuilds the meshes of a text when its version differs from the one last built. Update sorts the
 * quads by atlas page through MeshFor and removes the parts that received none.
 */
#include "engine/text/glyph_mesh.h"

#include "engine/text/text_layout.h"

namespace engine {

bool GlyphMesh::Update(TextLayout& text, GlyphAtlas& atlas) {
    const auto quads = text.Quads(atlas);
    // Read after the quads were asked for, so that a change during that call counts.
    if (version_ == text.Version()) return false;
    version_ = text.Version();
    for (Part& part : parts_) part.mesh.Clear();
    for (const GlyphQuad& quad : quads) {
        const Vec2 min = quad.rect.Min(), max = quad.rect.Max(), uvMin = quad.uv.Min(), uvMax = quad.uv.Max();
        const auto corner = [&](Vec2 position, Vec2 uv) {
            Vertex vertex;
            vertex.position = position;
            vertex.color = Color32(quad.color);
            vertex.uv0 = uv;
            vertex.uv1 = {quad.edge, 0};
            return vertex;
        };
        MeshFor(quad.page).AddQuad(corner(min, uvMin), corner({max.x, min.y}, {uvMax.x, uvMin.y}),
                                   corner({max.x + quad.slant, max.y}, uvMax),
                                   corner({min.x + quad.slant, max.y}, {uvMin.x, uvMax.y}));
    }
    std::erase_if(parts_, [](const Part& part) { return part.mesh.IsEmpty(); });
    return true;
}

// The reference holds only until another page is added, which may move the parts.
Mesh& GlyphMesh::MeshFor(int page) {
    const auto part = std::ranges::find(parts_, page, &Part::page);
    if (part != parts_.end()) return part->mesh;
    parts_.emplace_back().page = page;
    return parts_.back().mesh;
}

}  // namespace engine
