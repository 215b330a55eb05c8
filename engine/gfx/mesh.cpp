/*
 * Empties a mesh and adds quads to it as pairs of indexed triangles.
 */
#include "engine/gfx/mesh.h"

namespace engine {

Mesh::~Mesh() = default;

void Mesh::Clear() {
    vertices.clear();
    indices.clear();
}

void Mesh::AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
    // Taken before the corners go in: with 4 vertices present, the indices become 4, 5, 6, 6, 7,
    // 4.
    const auto first = std::uint32_t(vertices.size());
    vertices.insert(vertices.end(), {a, b, c, d});
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

}  // namespace engine
