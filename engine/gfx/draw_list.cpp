#include "engine/gfx/draw_list.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <compare>
#include <cstddef>
#include <limits>
#include <vector>

#include "engine/base/errors.h"
#include "engine/gfx/graphics_device.h"
#include "engine/gfx/look.h"
#include "engine/gfx/material.h"
#include "engine/gfx/mesh.h"
#include "engine/gfx/render_texture.h"

namespace engine {
namespace {

/// Looks and batches are searched backwards over this many. Scenes alternate between a few; what isn't found only costs
/// one draw call more.
constexpr std::size_t Recent = 16;

struct SortKey {
    std::int64_t layerAndOrder = 0;
    std::int64_t suborder = 0;
    std::uint32_t item = 0;

    auto operator<=>(const SortKey&) const = default;
};

struct Item {
    std::uint32_t look = 0;
    std::uint32_t firstIndex = 0;
    std::uint32_t indexCount = 0;
    std::int32_t next = -1;  // in the same batch
    Rect bounds;
};

struct Batch {
    std::uint32_t look = 0;
    std::int32_t firstItem = 0, lastItem = 0;
    std::uint32_t indexCount = 0;
    Rect bounds;
};

/// Room for what a frame collects. Unlike a vector it doesn't clear what is overwritten anyway.
template <class T>
class Pile {
public:
    T* Add(std::size_t count) {
        if (count_ + count > room_.size()) room_.resize((count_ + count) * 2);
        count_ += count;
        return room_.data() + count_ - count;
    }
    void Shrink(std::size_t count) { count_ = count; }
    std::size_t Count() const { return count_; }
    const T* Data() const { return room_.data(); }

private:
    std::vector<T> room_;
    std::size_t count_ = 0;
};

template <class T>
void Upload(GLenum target, const Pile<T>& pile) {
    // New storage each time: the graphics side may still be reading the old one.
    glBufferData(target, GLsizeiptr(pile.Count() * sizeof(T)), pile.Data(), GL_STREAM_DRAW);
}

GraphicsHandle MakeBuffer(GLenum target) {
    GLuint number = 0;
    glGenBuffers(1, &number);
    glBindBuffer(target, number);
    return {number, [](std::uint32_t used) { glDeleteBuffers(1, &used); }};
}

GraphicsHandle MakeVertexArray() {
    GLuint number = 0;
    glGenVertexArrays(1, &number);
    glBindVertexArray(number);
    return {number, [](std::uint32_t used) { glDeleteVertexArrays(1, &used); }};
}

void DescribeVertex() {
    struct Attribute {
        GLint size;
        GLenum type;
        std::size_t offset;
    };
    constexpr Attribute Attributes[] = {
        {3, GL_FLOAT, offsetof(Vertex, position)}, {4, GL_UNSIGNED_BYTE, offsetof(Vertex, color)},
        {2, GL_FLOAT, offsetof(Vertex, uv0)},      {2, GL_FLOAT, offsetof(Vertex, uv1)},
        {2, GL_FLOAT, offsetof(Vertex, uv2)},      {2, GL_FLOAT, offsetof(Vertex, uv3)},
    };
    for (GLuint i = 0; i < std::size(Attributes); ++i) {
        const auto& [size, type, offset] = Attributes[i];
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    }
}

Color32 Multiply(Color32 a, Color32 b) {
    const auto part = [](int x, int y) { return std::uint8_t((x * y + 127) / 255); };
    return {part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), part(a.a, b.a)};
}

Rect Around(const Rect& a, const Rect& b) {
    return Rect::FromMinMax({std::min(a.x, b.x), std::min(a.y, b.y)},
                            {std::max(a.x + a.width, b.x + b.width), std::max(a.y + a.height, b.y + b.height)});
}

bool Contains(const Rect& outer, const Rect& inner) {
    return outer.x <= inner.x && outer.y <= inner.y && outer.x + outer.width >= inner.x + inner.width &&
           outer.y + outer.height >= inner.y + inner.height;
}

}  // namespace

struct DrawList::State {
    explicit State(GraphicsDevice& graphics) : device(graphics) { DescribeVertex(); }

    PixelRect ToPixels(const Rect& part) const;
    Rect CopyVertices(const DrawItem& item);
    void CopyIndices(const Mesh& mesh, std::uint32_t firstVertex);
    std::uint32_t LookOf(const DrawItem& item, const Rect& bounds);
    void AddToBatch(std::int32_t index);
    void Clear() const;
    void Paint();

    GraphicsDevice& device;
    const std::shared_ptr<Texture> white = Texture::White();
    const GraphicsHandle vertexArray = MakeVertexArray();
    const GraphicsHandle vertexBuffer = MakeBuffer(GL_ARRAY_BUFFER);
    const GraphicsHandle indexBuffer = MakeBuffer(GL_ELEMENT_ARRAY_BUFFER);

    bool isOpen = false;  // between Begin and End
    CameraView camera;
    PixelRect viewport;
    std::vector<Look> looks;
    std::vector<Item> items;
    std::vector<SortKey> order;
    std::vector<Batch> batches;
    Pile<Vertex> vertices;
    Pile<std::uint32_t> indices;        // as the items came
    Pile<std::uint32_t> sortedIndices;  // as they are drawn
    Statistics statistics;
};

/// Whole pixels for a part of the viewport, given from 0 to 1.
PixelRect DrawList::State::ToPixels(const Rect& part) const {
    const auto pixel = [](float where, int length) {
        return int(std::lround(std::clamp(where, 0.f, 1.f) * float(length)));
    };
    const int left = pixel(part.x, viewport.width), right = pixel(part.x + part.width, viewport.width);
    const int bottom = pixel(part.y, viewport.height), top = pixel(part.y + part.height, viewport.height);
    return {viewport.x + left, viewport.y + bottom, right - left, top - bottom};
}

/// Moves them into the world and answers the box around them.
Rect DrawList::State::CopyVertices(const DrawItem& item) {
    const std::array<float, 16>& m = item.transform.m;
    const Color32 tint = item.tint;
    const bool isTinted = tint != Color32(255, 255, 255, 255);
    constexpr float Far = std::numeric_limits<float>::max();
    Vec2 min{Far, Far}, max{-Far, -Far};
    Vertex* to = vertices.Add(item.mesh->vertices.size());
    for (const Vertex& from : item.mesh->vertices) {
        const Vec3 p = from.position;
        const Vec2 q{m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13]};
        *to = from;
        to->position = q;
        if (isTinted) to->color = Multiply(from.color, tint);
        min = {std::min(min.x, q.x), std::min(min.y, q.y)};
        max = {std::max(max.x, q.x), std::max(max.y, q.y)};
        ++to;
    }
    return Rect::FromMinMax(min, max);
}

void DrawList::State::CopyIndices(const Mesh& mesh, std::uint32_t firstVertex) {
    std::uint32_t* to = indices.Add(mesh.indices.size());
    std::uint32_t highest = 0;
    for (const std::uint32_t index : mesh.indices) {
        highest = std::max(highest, index);
        *to++ = firstVertex + index;
    }
    if (highest >= mesh.vertices.size()) throw EngineException("A mesh has triangles with corners that it lacks");
}

std::uint32_t DrawList::State::LookOf(const DrawItem& item, const Rect& bounds) {
    Look look;
    look.material = item.material;
    look.parameters = item.parameters;
    look.texture = item.texture;
    look.clip = viewport;
    // Most of what lies in a scroll area needs no clipping, and goes with everything else.
    if (item.clip && !Contains(*item.clip, bounds)) {
        const Vec2 size = camera.world.Size(), corner = item.clip->Min() - camera.world.Min();
        look.clip =
            ToPixels({corner.x / size.x, corner.y / size.y, item.clip->width / size.x, item.clip->height / size.y});
    }
    for (std::size_t i = looks.size(), end = i > Recent ? i - Recent : 0; i > end; --i) {
        if (looks[i - 1].Matches(look)) return std::uint32_t(i - 1);
    }
    look.ReadStencil();
    looks.push_back(look);
    return std::uint32_t(looks.size() - 1);
}

/// An item may join an earlier batch when it touches nothing in between. What marks the stencil stays in its place.
void DrawList::State::AddToBatch(std::int32_t index) {
    const Item& item = items[std::size_t(index)];
    const bool marks = looks[item.look].MarksStencil();
    for (std::size_t i = batches.size(), end = i > Recent ? i - Recent : 0; i > end; --i) {
        Batch& batch = batches[i - 1];
        if (batch.look == item.look) {
            items[std::size_t(batch.lastItem)].next = index;
            batch.lastItem = index;
            batch.indexCount += item.indexCount;
            batch.bounds = Around(batch.bounds, item.bounds);
            return;
        }
        if (marks || looks[batch.look].MarksStencil() || batch.bounds.Overlaps(item.bounds)) break;
    }
    batches.push_back({item.look, index, index, item.indexCount, item.bounds});
}

void DrawList::State::Clear() const {
    glBindFramebuffer(GL_FRAMEBUFFER, camera.target ? camera.target->Framebuffer().Number() : device.Framebuffer());
    glViewport(viewport.x, viewport.y, viewport.width, viewport.height);
    glEnable(GL_SCISSOR_TEST);
    glScissor(viewport.x, viewport.y, viewport.width, viewport.height);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    const Color color = camera.background.value_or(Color{});
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_STENCIL_BUFFER_BIT | (camera.background ? GL_COLOR_BUFFER_BIT : 0));
}

void DrawList::State::Paint() {
    glBindVertexArray(vertexArray.Number());
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer.Number());
    Upload(GL_ARRAY_BUFFER, vertices);
    Upload(GL_ELEMENT_ARRAY_BUFFER, sortedIndices);
    glEnable(GL_BLEND);
    glEnable(GL_STENCIL_TEST);

    const Matrix worldToScreen = Matrix::Orthographic(camera.world);
    std::size_t first = 0;
    for (const Batch& batch : batches) {
        looks[batch.look].Apply(worldToScreen, *white);
        glDrawElements(GL_TRIANGLES, GLsizei(batch.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(first * sizeof(std::uint32_t)));
        first += batch.indexCount;
    }
    statistics.items += int(items.size());
    statistics.drawCalls += int(batches.size());
    statistics.triangles += int(first / 3);
}

DrawList::DrawList(GraphicsDevice& device) : state_(std::make_unique<State>(device)) {}
DrawList::~DrawList() = default;

void DrawList::Begin(const CameraView& camera) {
    State& s = *state_;
    if (s.isOpen) throw EngineException("The draw list is still busy with another camera");
    s.isOpen = true;
    s.camera = camera;
    s.viewport = {0, 0, camera.target ? camera.target->Width() : s.device.Width(),
                  camera.target ? camera.target->Height() : s.device.Height()};
    s.viewport = s.ToPixels(camera.viewport);
    s.looks.clear();
    s.items.clear();
    s.order.clear();
    s.batches.clear();
    s.vertices.Shrink(0);
    s.indices.Shrink(0);
    s.sortedIndices.Shrink(0);
}

bool DrawList::Draw(const DrawItem& item) {
    State& s = *state_;
    if (!s.isOpen) throw EngineException("Nothing can be drawn before Begin");
    if (!item.mesh) throw ArgumentNullException("mesh");
    if (!item.material) throw ArgumentNullException("material");
    const Shader* shader = item.material->GetShader().get();
    if (!shader || !shader->Handle().Number() || item.mesh->IsEmpty()) return false;

    const auto firstVertex = std::uint32_t(s.vertices.Count()), firstIndex = std::uint32_t(s.indices.Count());
    const Rect bounds = s.CopyVertices(item);
    if (!bounds.Overlaps(s.camera.world) || (item.clip && !bounds.Overlaps(*item.clip))) {
        s.vertices.Shrink(firstVertex);
        return false;
    }
    s.CopyIndices(*item.mesh, firstVertex);
    s.order.push_back({std::int64_t(item.layer) * (std::int64_t(1) << 32) + item.order, item.suborder,
                       std::uint32_t(s.items.size())});
    s.items.push_back({s.LookOf(item, bounds), firstIndex, std::uint32_t(item.mesh->indices.size()), -1, bounds});
    return true;
}

void DrawList::End() {
    State& s = *state_;
    if (!s.isOpen) throw EngineException("There was no Begin");
    s.isOpen = false;
    if (!std::is_sorted(s.order.begin(), s.order.end())) std::sort(s.order.begin(), s.order.end());
    for (const SortKey& key : s.order) s.AddToBatch(std::int32_t(key.item));
    for (const Batch& batch : s.batches) {
        for (std::int32_t i = batch.firstItem; i >= 0; i = s.items[std::size_t(i)].next) {
            const Item& item = s.items[std::size_t(i)];
            std::copy_n(s.indices.Data() + item.firstIndex, item.indexCount, s.sortedIndices.Add(item.indexCount));
        }
    }
    s.Clear();
    if (!s.items.empty()) s.Paint();
}

const DrawList::Statistics& DrawList::Counted() const { return state_->statistics; }

void DrawList::ResetStatistics() { state_->statistics = {}; }

}  // namespace engine
