#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/tracked.h"
#include "engine/math/color.h"
#include "engine/math/vec.h"

namespace engine {

/// What a shader gets for each corner. Its meaning of the last three coordinates is the shader's own.
struct Vertex {
    Vec3 position;
    Color32 color{255, 255, 255, 255};
    Vec2 uv0, uv1, uv2, uv3;
};

/// Triangles in the space of their object. Filled anew when something changes; keeps its memory.
struct Mesh : virtual Tracked {
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;  ///< three for each triangle

    Mesh() = default;
    Mesh(const Mesh&) = default;
    Mesh& operator=(const Mesh&) = default;
    ~Mesh() override;

    void Clear();
    bool IsEmpty() const { return indices.empty(); }
    /// Adds two triangles between four corners, given around the edge.
    void AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);
};

}  // namespace engine
