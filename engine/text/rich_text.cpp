/*
 * Splits tagged text into UTF-16 plain text and spans that say which looks hold from which unit
 * on. Parse goes from one "<" to the next; what FindTag reads as a tag goes to OpenTags, which
 * keeps the open ones and sums them up as a span. Controls are replaced last and unit for unit, so
 * the starts of the spans stay right.
 */
#include "engine/text/rich_text.h"

#include <charconv>

#include "engine/culture/number_text.h"
#include "engine/culture/unicode.h"

namespace engine {

std::optional<Color> ReadColor(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
    std::uint32_t value = 0;
    const char* const end = text.data() + text.size();
    // The pointer reaches the end only if all digits are hexadecimal. "#FF000080" gives
    // 0xFF000080: the upper 24 bits are the colour, the last 128 an alpha of about 0.5.
    if (std::from_chars(text.data() + 1, end, value, 16).ptr != end) return {};
    return text.size() == 7 ? Color::Hex(value) : Color::Hex(value >> 8, float(value & 255) / 255.f);
}

namespace {

enum class TagKind { Color, Size, Bold, Italic };

constexpr float LargestSize = 1000;
// In bytes, with both brackets. It also keeps a lone "<" from searching the whole rest of the
// text.
constexpr std::size_t LongestTag = 32;

struct Tag {
    TagKind kind = TagKind::Bold;
    bool closes = false;
    Color color;
    float size = 0;
};

/// Reads what stands between "<" and ">".
std::optional<Tag> ReadTag(std::string_view text) {
    Tag tag;
    tag.closes = text.starts_with('/');
    if (tag.closes) text.remove_prefix(1);
    // An end takes no value: with one, the equals sign stays in the name, which then matches
    // nothing.
    const std::size_t equals = tag.closes ? text.npos : text.find('=');
    const std::string_view name = text.substr(0, equals);
    const std::string_view value = equals == text.npos ? std::string_view() : text.substr(equals + 1);
    if (name == "b" || name == "i") {
        tag.kind = name == "b" ? TagKind::Bold : TagKind::Italic;
        return equals == text.npos ? std::optional(tag) : std::nullopt;
    }
    if (name != "color" && name != "size") return {};
    tag.kind = name == "color" ? TagKind::Color : TagKind::Size;
    if (tag.closes) return tag;
    if (tag.kind == TagKind::Color) {
        const auto color = ReadColor(value);
        if (color) tag.color = *color;
        return color ? std::optional(tag) : std::nullopt;
    }
    // An unreadable number becomes 0, which the check below refuses.
    tag.size = ParseFloat(value).value_or(0);
    return tag.size > 0 && tag.size <= LargestSize ? std::optional(tag) : std::nullopt;
}

std::optional<Tag> FindTag(std::string_view text, std::size_t start, std::size_t& end) {
    end = text.substr(0, start + LongestTag).find('>', start);
    return end == text.npos ? std::nullopt : ReadTag(text.substr(start + 1, end - start - 1));
}

/// The tags that are open at one place of the text.
class OpenTags {
public:
    /// False for an end without a beginning.
    bool Take(const Tag& tag) {
        if (!tag.closes) {
            tags_.push_back(tag);
            return true;
        }
        const auto last = std::find_if(tags_.rbegin(), tags_.rend(), [&](const Tag& t) { return t.kind == tag.kind; });
        if (last == tags_.rend()) return false;
        // A reverse iterator's base lies one element behind it, hence the step. Only the innermost
        // tag of the kind goes; others opened after it stay open.
        tags_.erase(std::next(last).base());
        return true;
    }

    RichTextSpan SpanAt(std::size_t start) const {
        RichTextSpan span;
        span.start = int(start);
        // In order of opening, so the inner tag wins: size 30 inside size 20 gives 30, and 20
        // again once it is closed.
        for (const Tag& tag : tags_) {
            switch (tag.kind) {
                case TagKind::Color:
                    span.color = tag.color;
                    break;
                case TagKind::Size:
                    span.size = tag.size;
                    break;
                case TagKind::Bold:
                    span.bold = true;
                    break;
                case TagKind::Italic:
                    span.italic = true;
                    break;
            }
        }
        return span;
    }

private:
    std::vector<Tag> tags_;
};

/// Fonts have no glyphs for them: line ends of every kind become "\n", a tabulator a blank, the rest takes no room.
void ReplaceControls(std::u16string& text) {
    for (char16_t& c : text) {
        // 0x85 must be caught here, before the range below takes it. "\r\n" becomes an unseen unit
        // and one line end.
        if (c == u'\v' || c == u'\f' || c == 0x85 || c == 0x2028 || c == 0x2029)
            c = u'\n';
        else if (c == u'\t')
            c = u' ';
        else if ((c < 0x20 && c != u'\n') || (c >= 0x7F && c < 0xA0))
            c = 0x200B;
    }
}

}  // namespace

void RichText::SetLiteral(std::string_view text) {
    plain = ToUtf16(text);
    ReplaceControls(plain);
    spans.assign(1, {});
}

void RichText::Parse(std::string_view text) {
    plain.clear();
    spans.assign(1, {});
    OpenTags open;
    std::size_t done = 0, end = 0;
    for (std::size_t i = text.find('<'); i != text.npos; i = text.find('<', i)) {
        const auto tag = FindTag(text, i, end);
        if (!tag || !open.Take(*tag)) {
            // Only the "<" is passed; done stays, so these letters are copied with the next piece.
            ++i;
            continue;
        }
        plain += ToUtf16(text.substr(done, i - done));
        i = done = end + 1;
        const RichTextSpan span = open.SpanAt(plain.size());
        // Tags without text between them share one span, so no two spans start at the same place.
        if (spans.back().start == span.start)
            spans.back() = span;
        else
            spans.push_back(span);
    }
    plain += ToUtf16(text.substr(done));
    ReplaceControls(plain);
}

}  // namespace engine
