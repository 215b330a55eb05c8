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

void TextRenderer::Arrange() const {
    TextStyle style = style_;
    style.color = engine::Color::White();
    if (const auto* rectangle = Transform().AsRect()) style.space = rectangle->Size();
    layout_.Update(text_, style);
    layout_.SetVisibleLength(visibleLength_);
}

/// Where the layout's point (0, 0) lies: at the anchor's place in the rectangle.
Vec2 TextRenderer::Origin() const {
    const auto* rectangle = Transform().AsRect();
    if (!rectangle) return {};
    const Rect& area = rectangle->LocalRect();
    const int anchor = int(style_.anchor);
    return area.Min() + area.Size() * Vec2{float(anchor % 3) / 2, 1 - float(anchor / 3) / 2};
}

Vec2 TextRenderer::PreferredSize() const {
    Arrange();
    return layout_.Bounds().Size();
}

Rect TextRenderer::LocalBounds() const {
    Arrange();
    const Rect& bounds = layout_.Bounds();
    const Vec2 origin = Origin();
    return {bounds.x + origin.x, bounds.y + origin.y, bounds.width, bounds.height};
}

void TextRenderer::Draw(const DrawContext& context) {
    auto& texts = Application::Current().Get<TextSystem>();
    Arrange();
    if (mesh_.Update(layout_, texts.Glyphs())) texts.Pages().Update();
    DrawItem item = MakeItem(context, context.system.TextMaterial());
    item.transform = item.transform * Matrix::Transform(Origin(), {}, {1, 1, 1});
    for (const GlyphMesh::Part& part : mesh_.Parts()) {
        item.mesh = &part.mesh;
        item.texture = texts.Pages().Page(part.page).get();
        Submit(context, item);
    }
}

}  // namespace engine
