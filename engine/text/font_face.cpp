/*
 * Answers questions about one font file: which characters it has, its line metrics and the
 * outlines of its glyphs. Open loads the file into a blob that HarfBuzz and FreeType both read;
 * Has and ReadMetrics then ask HarfBuzz, while Outline takes its curves from FreeType. Each of the
 * three calls Open itself, so they can come in any order. Flattener turns an outline into chains
 * of points while FreeType walks through it.
 */
#include "engine/text/font_face.h"

#include <ft2build.h>
#include <hb-ot.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "engine/console/console.h"

namespace engine {
namespace {

constexpr float FlatEnough = 0.001f;  // largest distance between a curve and its lines

FT_Library FreeType() {
    struct Library {
        Library() { FT_Init_FreeType(&handle); }
        ~Library() { FT_Done_FreeType(handle); }
        FT_Library handle = nullptr;
    };
    static const Library library;
    return library.handle;
}

/// Receives an outline piece by piece and cuts its curves into lines.
class Flattener {
public:
    explicit Flattener(float scale) : scale_(scale) {}

    // The steps capture nothing, as FreeType takes plain function pointers; the object reaches
    // them through `self`. Each returns 0 after its comma, since any other value would end the
    // walk. The contours are moved out, so a Flattener serves one outline.
    FontFace::Contours Flatten(FT_Outline& outline) {
        static constexpr FT_Outline_Funcs Steps{
            [](const FT_Vector* to, void* self) { return Of(self).contours_.push_back({Of(self).Point(to)}), 0; },
            [](const FT_Vector* to, void* self) { return Of(self).contours_.back().push_back(Of(self).Point(to)), 0; },
            [](const FT_Vector* control, const FT_Vector* to, void* self) {
                // The same curve with two control points.
                const Vec2 from = Of(self).contours_.back().back(), c = Of(self).Point(control),
                           end = Of(self).Point(to);
                // Each new control point lies two thirds of the way from an end to the old one:
                // with 0, 3 and 6 they are 2 and 4.
                return Of(self).Curve(from + (c - from) * (2 / 3.f), end + (c - end) * (2 / 3.f), end), 0;
            },
            [](const FT_Vector* a, const FT_Vector* b, const FT_Vector* to, void* self) {
                return Of(self).Curve(Of(self).Point(a), Of(self).Point(b), Of(self).Point(to)), 0;
            },
            0,
            0};
        FT_Outline_Decompose(&outline, &Steps, this);
        return std::move(contours_);
    }

private:
    static Flattener& Of(void* self) { return *static_cast<Flattener*>(self); }
    Vec2 Point(const FT_Vector* point) const { return Vec2{float(point->x), float(point->y)} * scale_; }

    void Curve(Vec2 a, Vec2 b, Vec2 end) {
        std::vector<Vec2>& line = contours_.back();
        const Vec2 from = line.back();
        const float bend = std::max((from - a * 2 + b).Length(), (a - b * 2 + end).Length());
        // A cubic cut into n equal steps of t strays from its lines by at most 0.75 * bend / n²,
        // solved here for n. A bend of 0.1 gives the root of 75, so 9 pieces; a straight one gives
        // 0, raised to 1.
        const int pieces = std::max(1, int(std::ceil(std::sqrt(0.75f * bend / FlatEnough))));
        // Starts at 1 because `from` is already in the chain.
        for (int i = 1; i <= pieces; ++i) {
            const float t = float(i) / float(pieces), u = 1 - t;
            line.push_back(from * (u * u * u) + a * (3 * u * u * t) + b * (3 * u * t * t) + end * (t * t * t));
        }
    }

    float scale_;
    FontFace::Contours contours_;
};

}  // namespace

FontFace::~FontFace() {
    hb_font_destroy(shaper_);
    if (face_) FT_Done_Face(face_);
    // Comes after the face, which reads these bytes in place.
    hb_blob_destroy(file_);
}

bool FontFace::Open() {
    // A failed attempt is remembered too, so a broken file is read and reported once.
    if (tried_) return face_ != nullptr;
    tried_ = true;
    file_ = hb_blob_create_from_file(path_.c_str());
    unsigned int length = 0;
    const char* const data = hb_blob_get_data(file_, &length);
    if (FT_New_Memory_Face(FreeType(), reinterpret_cast<const FT_Byte*>(data), FT_Long(length), index_, &face_) == 0) {
        hb_face_t* const face = hb_face_create(file_, unsigned(index_));
        shaper_ = hb_font_create(face);
        hb_font_set_scale(shaper_, UnitsPerSize, UnitsPerSize);
        // The font holds its own reference to the face, so this only gives up ours.
        hb_face_destroy(face);
    }
    if (!face_) LogWarning("The font file " + path_ + " can't be read; its characters may be missing");
    return face_ != nullptr;
}

bool FontFace::Has(char32_t character) {
    hb_codepoint_t glyph = 0;
    return Open() && hb_font_get_nominal_glyph(shaper_, character, &glyph);
}

FontFace::Metrics FontFace::ReadMetrics() {
    hb_font_extents_t extents{};
    if (!Open() || !hb_font_get_h_extents(shaper_, &extents)) return {};
    const float unit = 1.f / UnitsPerSize;
    // HarfBuzz counts the descender upwards from the base line, usually negative: -16384 becomes a
    // descent of 0.25.
    return {float(extents.ascender) * unit, -float(extents.descender) * unit, float(extents.line_gap) * unit};
}

FontFace::Contours FontFace::Outline(std::uint32_t glyph) {
    // Unscaled loading leaves points in font units: with 2048 to the em, 1024 becomes 0.5. A face
    // with 0 units per em has no outlines to scale and would divide by zero.
    if (!Open() || !face_->units_per_EM || FT_Load_Glyph(face_, glyph, FT_LOAD_NO_SCALE) != 0) return {};
    return Flattener(1.f / float(face_->units_per_EM)).Flatten(face_->glyph->outline);
}

}  // namespace engine
