#include "engine/gfx/sprite_mesh.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/gfx/sprite.h"
#include "engine/gfx/texture.h"

namespace engine {
namespace {

/// Where pixels of the sprite lie on its texture.
class PixelMap {
public:
    explicit PixelMap(const Sprite& sprite)
        : corner_(sprite.rect.Min()),
          size_(sprite.texture ? Vec2{float(sprite.texture->Width()), float(sprite.texture->Height())}
                               : sprite.rect.Size()) {}

    Vec2 operator()(Vec2 pixel) const { return {(corner_.x + pixel.x) / size_.x, (corner_.y + pixel.y) / size_.y}; }

private:
    Vec2 corner_;
    Vec2 size_;
};

Vertex MakeVertex(Vec2 position, Color32 tint, Vec2 uv) {
    Vertex vertex;
    vertex.position = position;
    vertex.color = tint;
    vertex.uv0 = uv;
    return vertex;
}

/// One quad that shows a part of the sprite, given in pixels.
void AddPart(Mesh& mesh, const PixelMap& map, const Rect& area, const Rect& pixels, Color32 tint) {
    const Vec2 min = area.Min(), max = area.Max(), uvMin = map(pixels.Min()), uvMax = map(pixels.Max());
    mesh.AddQuad(MakeVertex(min, tint, uvMin), MakeVertex({max.x, min.y}, tint, {uvMax.x, uvMin.y}),
                 MakeVertex(max, tint, uvMax), MakeVertex({min.x, max.y}, tint, {uvMin.x, uvMax.y}));
}

/// A stretch along one axis: from and to in the mesh, and in pixels of the sprite.
struct Piece {
    float from = 0, to = 0;
    float pixelFrom = 0, pixelTo = 0;
};

/// How an axis is divided: the border at its start, the middle in one or many pieces, the border at its end.
class Pieces {
public:
    static constexpr int MaxTiles = 200;

    void Add(const Piece& piece) {
        if (piece.to > piece.from) pieces_[count_++] = piece;
    }
    const Piece* begin() const { return pieces_.data(); }
    const Piece* end() const { return pieces_.data() + count_; }

private:
    std::array<Piece, MaxTiles + 2> pieces_;
    std::size_t count_ = 0;
};

struct Axis {
    float from = 0, to = 0;                // in the mesh
    float pixels = 0;                      // length of the sprite
    float startBorder = 0, endBorder = 0;  // in pixels
    float margin = 0;                      // in pixels
    float pixelLength = 1;                 // in the mesh
    float borderScale = 1;                 // below 1 where there is no room for the borders

    float MiddleFrom() const { return from + startBorder * borderScale * pixelLength; }
    float MiddleTo() const { return to - endBorder * borderScale * pixelLength; }
    float MiddlePixels() const { return pixels - startBorder - endBorder; }
    float MarginLength() const { return margin * pixelLength; }

    float BorderFit() const {
        const float borders = (startBorder + endBorder) * pixelLength;
        return borders > to - from ? (to - from) / borders : 1;
    }
};

Pieces Slice(const Axis& axis) {
    Pieces pieces;
    pieces.Add({axis.from - axis.MarginLength(), axis.MiddleFrom(), -axis.margin, axis.startBorder});
    pieces.Add({axis.MiddleFrom(), axis.MiddleTo(), axis.startBorder, axis.pixels - axis.endBorder});
    pieces.Add(
        {axis.MiddleTo(), axis.to + axis.MarginLength(), axis.pixels - axis.endBorder, axis.pixels + axis.margin});
    return pieces;
}

Pieces Tile(const Axis& axis) {
    // Tiles of a sprite with transparent pixels around it stop short of them, or lines would show between the tiles.
    const float inset = axis.margin > 0 ? 0.5f : 0.f;
    const float begin = axis.MiddleFrom(), length = axis.MiddleTo() - begin;
    const float tile = std::max(axis.MiddlePixels() * axis.pixelLength, length / Pieces::MaxTiles);
    Pieces pieces;
    pieces.Add({axis.from, begin, 0, axis.startBorder});
    for (int i = 0; i < Pieces::MaxTiles && tile > 0; ++i) {
        const float shown = std::min(1.f, (length - float(i) * tile) / tile);
        pieces.Add({begin + float(i) * tile, begin + (float(i) + shown) * tile, axis.startBorder + inset,
                    axis.startBorder + inset + (axis.MiddlePixels() - 2 * inset) * shown});
    }
    pieces.Add({axis.MiddleTo(), axis.to, axis.pixels - axis.endBorder, axis.pixels});
    return pieces;
}

void AddPieces(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, float unit,
               Pieces (*divide)(const Axis&), bool withMiddle) {
    const float pixelLength = unit / sprite.pixelsPerUnit;
    const Borders& borders = sprite.borders;
    Axis across{area.x,        area.x + area.width, sprite.rect.width, borders.left,
                borders.right, sprite.margin,       pixelLength};
    Axis up{area.y, area.y + area.height, sprite.rect.height, borders.bottom, borders.top, sprite.margin, pixelLength};
    // All of them shrink alike, or round corners would become ovals.
    across.borderScale = up.borderScale = std::min(across.BorderFit(), up.BorderFit());
    const Pieces columns = divide(across), rows = divide(up);
    const PixelMap map(sprite);
    for (const Piece& row : rows) {
        for (const Piece& column : columns) {
            const bool isMiddle = row.pixelFrom == borders.bottom && column.pixelFrom == borders.left;
            if (isMiddle && !withMiddle) continue;
            AddPart(mesh, map, Rect::FromMinMax({column.from, row.from}, {column.to, row.to}),
                    Rect::FromMinMax({column.pixelFrom, row.pixelFrom}, {column.pixelTo, row.pixelTo}), tint);
        }
    }
}

/// Where a ray from the centre leaves the area. The angle turns counter-clockwise from the right.
Vec2 OnEdge(const Rect& area, float angle) {
    const Vec2 direction{std::cos(angle), std::sin(angle)};
    const float distance = std::min(area.width / 2 / std::max(std::abs(direction.x), 1e-6f),
                                    area.height / 2 / std::max(std::abs(direction.y), 1e-6f));
    return area.Center() + direction * distance;
}

void AddRadialFill(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, const SpriteFill& fill) {
    static constexpr float StartAngles[] = {-Pi / 2, 0, Pi / 2, Pi};  // by origin
    const float start = StartAngles[int(fill.origin)], turn = fill.clockwise ? -1.f : 1.f;
    const float sweep = fill.amount * 2 * Pi;

    // The corners of the area that the hand passes on its way, as angles from its start.
    const float corner = std::atan2(area.height, area.width);
    std::array<float, 6> angles{0, sweep, sweep, sweep, sweep, sweep};
    const float corners[] = {corner, Pi - corner, Pi + corner, -corner};
    for (int i = 0; i < 4; ++i) {
        const float angle = std::fmod((corners[i] - start) * turn + 4 * Pi, 2 * Pi);
        angles[std::size_t(i) + 1] = std::min(angle, sweep);
    }
    std::sort(angles.begin(), angles.end());

    const PixelMap map(sprite);
    const Vec2 pixels{sprite.rect.width / area.width, sprite.rect.height / area.height};
    const auto add = [&](Vec2 point, Color32 color) {
        mesh.vertices.push_back(MakeVertex(point, color, map((point - area.Min()) * pixels)));
        return std::uint32_t(mesh.vertices.size() - 1);
    };
    const std::uint32_t center = add(area.Center(), tint);
    for (const float angle : angles) add(OnEdge(area, start + turn * angle), tint);
    for (std::uint32_t i = 1; i < angles.size(); ++i) {
        if (angles[i] > angles[i - 1]) mesh.indices.insert(mesh.indices.end(), {center, center + i, center + i + 1});
    }

    // Both edges of the cut fade out over one pixel, or they would look like stairs.
    const auto fade = [&](std::uint32_t end, float side) {
        const Vec2 from = area.Center(), to = mesh.vertices[end].position.Xy(), hand = to - from;
        const Vec2 outwards = Vec2{-hand.y, hand.x} * (side / (hand.Length() * pixels.x));
        const Color32 clear(tint.r, tint.g, tint.b, 0);
        const std::uint32_t inner = add(from + outwards, clear), outer = add(to + outwards, clear);
        mesh.indices.insert(mesh.indices.end(), {center, end, outer, outer, inner, center});
    };
    fade(center + 1, -turn);
    fade(center + std::uint32_t(angles.size()), turn);
}

/// Moves an end of an edge back to the limit, if it lies beyond it.
void CutOff(const Vertex& kept, Vertex& moved, float limit, bool isHorizontal) {
    const auto place = [&](const Vertex& vertex) { return isHorizontal ? vertex.position.x : vertex.position.y; };
    const float part = (limit - place(kept)) / (place(moved) - place(kept));
    if (part >= 1) return;
    const float left = std::max(0.f, part);
    moved.position = kept.position + (moved.position - kept.position) * left;
    moved.uv0 = kept.uv0 + (moved.uv0 - kept.uv0) * left;
}

/// Two radii from 0 to 1 in one number, as the shader unpacks them. Where both are nearly 1, a float has no room left
/// to tell them apart.
float Pack(float a, float b) {
    constexpr float Steps = 65535, Most = 0.98f;
    return std::floor(std::min(a, Most) * Steps) / Steps + std::min(b, Most) / Steps;
}

}  // namespace

void AddSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint) {
    const Vec2 margin{sprite.margin, sprite.margin}, size = sprite.rect.Size();
    const Vec2 around{margin.x * area.width / size.x, margin.y * area.height / size.y};
    AddPart(mesh, PixelMap(sprite), Rect::FromMinMax(area.Min() - around, area.Max() + around),
            Rect::FromMinMax(-margin, size + margin), tint);
}

void AddSlicedSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, float unit, bool withMiddle) {
    AddPieces(mesh, sprite, area, tint, unit, Slice, withMiddle);
}

void AddTiledSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, float unit) {
    AddPieces(mesh, sprite, area, tint, unit, Tile, true);
}

void AddFilledSprite(Mesh& mesh, const Sprite& sprite, const Rect& area, Color32 tint, const SpriteFill& fill) {
    if (!(fill.amount > 0)) return;
    if (fill.method == SpriteFill::Method::Radial)
        return fill.amount >= 1 ? AddSprite(mesh, sprite, area, tint) : AddRadialFill(mesh, sprite, area, tint, fill);

    const std::size_t first = mesh.vertices.size();
    AddSlicedSprite(mesh, sprite, area, tint);
    if (fill.amount >= 1) return;
    const bool isHorizontal = fill.method == SpriteFill::Method::Horizontal;
    const bool fromEnd = fill.origin == (isHorizontal ? SpriteFill::Origin::Right : SpriteFill::Origin::Top);
    const float from = isHorizontal ? area.x : area.y, length = isHorizontal ? area.width : area.height;
    const float limit = from + length * (fromEnd ? 1 - fill.amount : fill.amount);
    for (std::size_t i = first; i < mesh.vertices.size(); i += 4) {
        Vertex* const quad = &mesh.vertices[i];
        for (std::size_t side = 0; side < 2; ++side) {
            Vertex& start = quad[isHorizontal ? 3 * side : side];
            Vertex& end = quad[isHorizontal ? 1 + side : 3 - side];
            fromEnd ? CutOff(end, start, limit, isHorizontal) : CutOff(start, end, limit, isHorizontal);
        }
    }
}

void AddRoundedRectangle(Mesh& mesh, const Rect& area, Color32 tint, const RoundedRectangle& shape) {
    const float shorter = std::min(area.width, area.height);
    if (!(shorter > 0)) return;
    // Neighbouring corners share a side: none may take more than its part.
    const auto fit = [](float length, float a, float b) { return a + b > length ? length / (a + b) : 1.f; };
    const float scale =
        std::min({fit(area.width, shape.topLeft, shape.topRight), fit(area.width, shape.bottomLeft, shape.bottomRight),
                  fit(area.height, shape.topLeft, shape.bottomLeft),
                  fit(area.height, shape.topRight, shape.bottomRight)}) /
        shorter;
    // A sharp edge needs room outside the shape too: for the pixels that it covers in part.
    const float around = shape.softness > 0 ? shape.softness : 2;
    const Vec2 grown = area.Size() + Vec2{around, around};
    const Rect outer = Rect::FromCenter(area.Center(), grown);
    const auto corner = [&](float u, float v) {
        Vertex vertex = MakeVertex({outer.x + u * outer.width, outer.y + v * outer.height}, tint, {u, v});
        vertex.uv1 = grown;
        vertex.uv2 = {Pack(shape.topLeft * scale, shape.topRight * scale),
                      Pack(shape.bottomRight * scale, shape.bottomLeft * scale)};
        vertex.uv3 = {shape.border > 0 ? std::min(2 * shape.border / shorter, 1.f) : 1.f,
                      shape.softness > 0 ? 1 / around : -1 / around};
        return vertex;
    };
    mesh.AddQuad(corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1));
}

void AddAllButRoundedRectangle(Mesh& mesh, const Rect& area, const Rect& hole, Color32 tint,
                               const RoundedRectangle& shape) {
    const auto plain = [&](Vec2 min, Vec2 max) {
        if (min.x >= max.x || min.y >= max.y) return;
        const auto corner = [&](float x, float y) {
            Vertex vertex = MakeVertex({x, y}, tint, {0.5f, 0.5f});  // everywhere the middle of a large shape
            vertex.uv1 = {100, 100};
            vertex.uv3 = {1, 1};
            return vertex;
        };
        mesh.AddQuad(corner(min.x, min.y), corner(max.x, min.y), corner(max.x, max.y), corner(min.x, max.y));
    };
    const std::size_t first = mesh.vertices.size();
    if (hole.Overlaps(area)) AddRoundedRectangle(mesh, hole, tint, shape);
    if (mesh.vertices.size() == first) return plain(area.Min(), area.Max());
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) mesh.vertices[i].uv3.x = -1;  // the shape's outside
    const auto within = [&](Vec3 p) {
        return Vec2{std::clamp(p.x, area.x, area.Max().x), std::clamp(p.y, area.y, area.Max().y)};
    };
    const Vec2 min = within(mesh.vertices[first].position), max = within(mesh.vertices[first + 2].position);
    plain(area.Min(), {min.x, area.Max().y});
    plain({max.x, area.y}, area.Max());
    plain({min.x, area.y}, {max.x, min.y});
    plain({min.x, max.y}, {max.x, area.Max().y});
}

}  // namespace engine
