#pragma once

#include <string>

#include "engine/render/renderer.h"
#include "engine/text/glyph_mesh.h"
#include "engine/text/text_layout.h"
#include "engine/types/type.h"

namespace engine {

std::vector<EnumValue> EnumNames(TextAnchor*);

/// Shows a text. On a canvas it wraps and aligns within its rectangle, elsewhere around its object's position.
class TextRenderer : public Renderer {
public:
    TextRenderer();
    static void Describe(ClassBuilder<TextRenderer>& type);

    const std::string& Text() const { return text_; }
    void SetText(const std::string& text) { text_ = text; }
    /// Everything but the colour, which is the renderer's.
    TextStyle& Style() { return style_; }
    const TextStyle& Style() const { return style_; }
    /// Shows only the first characters, counted in UTF-16 units; -1 is all.
    void SetVisibleLength(int length) { visibleLength_ = length; }
    int VisibleLength() const { return visibleLength_; }

    /// Size of the text in the style it has now, also when it isn't shown.
    Vec2 PreferredSize() const;

    Rect LocalBounds() const override;
    void Draw(const DrawContext& context) override;

private:
    void Arrange() const;
    Vec2 Origin() const;

    std::string text_;
    TextStyle style_;
    int visibleLength_ = -1;
    mutable TextLayout layout_;
    GlyphMesh mesh_;
};

}  // namespace engine
