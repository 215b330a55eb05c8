#pragma once

#include <memory>
#include <vector>

namespace engine {

class GlyphAtlas;
class Texture;

/// The pages of a glyph atlas on the graphics side.
class GlyphTextures {
public:
    explicit GlyphTextures(GlyphAtlas& atlas) : atlas_(atlas) {}

    /// Sends what is new. Between laying out the last text of a frame and drawing the first.
    void Update();
    const std::shared_ptr<Texture>& Page(int page) const { return pages_[std::size_t(page)]; }

private:
    GlyphAtlas& atlas_;
    std::vector<std::shared_ptr<Texture>> pages_;
};

}  // namespace engine
