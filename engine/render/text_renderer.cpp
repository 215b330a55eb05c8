#include "engine/render/text_renderer.h"

#include "engine/app/application.h"
#include "engine/gfx/draw_list.h"
#include "engine/render/render_system.h"
#include "engine/render/text_system.h"
#include "engine/scene/rect_transform.h"

namespace engine {

std::vector<EnumValue> EnumNames(TextAnchor*) {
    return {{"UpperLeft", 0},   {"UpperCenter", 1}, {"UpperRight", 2},  {"MiddleLeft", 3}, {"MiddleCenter", 4},
            {"MiddleRight", 5}, {"LowerLeft", 6},   {"LowerCenter", 7}, {"LowerRight", 8}};
}

TextRenderer::TextRenderer() : layout_(Application::Current().Get<TextSystem>().Fonts()) {}

void TextRenderer::Describe(ClassBuilder<TextRenderer>& type) {
    type.Base<Renderer>()
        .Field("text", &TextRenderer::text_)
        .Property(
            "font", [](const TextRenderer& t) { return t.style_.font; },
            [](TextRenderer& t, const std::string& font) { t.style_.font = font; })
        .Property(
            "fontSize", [](const TextRenderer& t) { return t.style_.size; },
            [](TextRenderer& t, const float& size) { t.style_.size = size; })
        .Property(
            "minSize", [](const TextRenderer& t) { return t.style_.minSize; },
            [](TextRenderer& t, const float& size) { t.style_.minSize = size; })
        .Property(
            "maxLines", [](const TextRenderer& t) { return t.style_.maxLines; },
            [](TextRenderer& t, const int& lines) { t.style_.maxLines = lines; })
        .Property(
            "anchor", [](const TextRenderer& t) { return t.style_.anchor; },
            [](TextRenderer& t, const TextAnchor& anchor) { t.style_.anchor = anchor; })
        .Property(
            "richText", [](const TextRenderer& t) { return t.style_.richText; },
            [](TextRenderer& t, const bool& rich) { t.style_.richText = rich; });
}

bool TextRenderer::Arrange() const {
    TextStyle& style = const_cast<TextStyle&>(style_);
    style.color = engine::Color::White();
    if (const auto* rectangle = dynamic_cast<const RectTransform*>(&Transform())) style.space = rectangle->Size();
    return layout_.Update(text_, style);
}

/// Where the layout's point (0, 0) lies: at the anchor's place in the rectangle.
Vec2 TextRenderer::Origin() const {
    const auto* rectangle = dynamic_cast<const RectTransform*>(&Transform());
    if (!rectangle) return {};
    const Rect& area = rectangle->LocalRect();
    const int anchor = int(style_.anchor);
    return area.Min() + area.Size() * Vec2{float(anchor % 3) / 2, 1 - float(anchor / 3) / 2};
}

Vec2 TextRenderer::PreferredSize() const {
    dirty_ = Arrange() || dirty_;
    return layout_.Bounds().Size();
}

Rect TextRenderer::LocalBounds() const {
    dirty_ = Arrange() || dirty_;
    const Rect& bounds = layout_.Bounds();
    const Vec2 origin = Origin();
    return {bounds.x + origin.x, bounds.y + origin.y, bounds.width, bounds.height};
}

void TextRenderer::Draw(const DrawContext& context) {
    auto& texts = Application::Current().Get<TextSystem>();
    dirty_ = Arrange() || dirty_ || generation_ != texts.Glyphs().Generation();
    if (dirty_) {
        layout_.SetVisibleLength(visibleLength_);
        for (Mesh& page : pages_) page.Clear();
        for (const GlyphQuad& quad : layout_.Quads(texts.Glyphs())) {
            if (pages_.size() <= quad.page) pages_.resize(quad.page + 1u);
            const Rect& r = quad.rect;
            const Rect& uv = quad.uv;
            const auto corner = [&](float x, float y, float u, float v) {
                return Vertex{{x, y}, Color32(quad.color), {u, v}, {quad.edge, 0}};
            };
            pages_[quad.page].AddQuad(corner(r.x, r.y, uv.x, uv.Max().y),
                                      corner(r.Max().x, r.y, uv.Max().x, uv.Max().y),
                                      corner(r.Max().x + quad.slant, r.Max().y, uv.Max().x, uv.y),
                                      corner(r.x + quad.slant, r.Max().y, uv.x, uv.y));
        }
        generation_ = texts.Glyphs().Generation();
        dirty_ = false;
    }
    const Vec2 origin = Origin();
    for (std::size_t i = 0; i < pages_.size(); ++i) {
        if (pages_[i].IsEmpty()) continue;
        DrawItem item = MakeItem(context, context.system.TextMaterial());
        item.transform = item.transform * Matrix::Transform(origin, {}, {1, 1, 1});
        item.mesh = &pages_[i];
        item.texture = &texts.Page(i);
        Submit(context, item);
    }
}

}  // namespace engine
