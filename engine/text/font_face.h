#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/vec.h"

struct FT_FaceRec_;
struct hb_blob_t;
struct hb_font_t;

namespace engine {

/// One font file, opened when it is first asked for a character. Lengths are in parts of the text size.
class FontFace {
public:
    /// `id` tells the faces of a library apart.
    FontFace(std::string path, int index, std::uint32_t id) : path_(std::move(path)), index_(index), id_(id) {}
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    std::uint32_t Id() const { return id_; }

    /// False when the file holds no font; every other question then has an empty answer.
    bool Open();
    bool Has(char32_t character);

    struct Metrics {
        float ascent = 1, descent = 0.25f, gap = 0;  ///< all positive
    };
    Metrics ReadMetrics();

    /// For HarfBuzz, with a scale of UnitsPerSize for the text size.
    static constexpr int UnitsPerSize = 1 << 16;
    hb_font_t* Shaper() const { return shaper_; }

    /// The contours of a glyph as closed chains of short lines, y up.
    using Contours = std::vector<std::vector<Vec2>>;
    Contours Outline(std::uint32_t glyph);

private:
    std::string path_;
    int index_;
    std::uint32_t id_;
    bool tried_ = false;
    hb_blob_t* file_ = nullptr;  ///< read by the face as long as that lives; the shaper may let go of a damaged one
    FT_FaceRec_* face_ = nullptr;
    hb_font_t* shaper_ = nullptr;
};

}  // namespace engine
