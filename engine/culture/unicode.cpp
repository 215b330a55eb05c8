/*
 * Converts, measures, cuts and folds UTF-8 text with ICU. Conversions and counts go code point by
 * code point, with U+FFFD in place of broken sequences. Where a visible character must stay whole,
 * CharacterBreaks finds the boundaries, using one break iterator per thread. Offsets are in bytes,
 * while limits and lengths count UTF-16 units. Sizes are passed to ICU as 32-bit numbers.
 */
#include "engine/culture/unicode.h"

#include <unicode/brkiter.h>
#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/ustring.h>
#include <unicode/utext.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cstdint>
#include <memory>

namespace engine {
namespace {

constexpr UChar32 Replacement = 0xFFFD;

/// Walks over the visible characters of one text after another.
class CharacterBreaks {
public:
    // Points the thread's iterator at this text, so two of these objects must not be in use on one
    // thread at the same time: the second would take the iterator from the first.
    explicit CharacterBreaks(std::string_view text) {
        // Making one reads its rules: a thread keeps its own.
        static thread_local const std::unique_ptr<icu::BreakIterator> shared(Make());
        iterator_ = shared.get();
        UErrorCode status = U_ZERO_ERROR;
        utext_openUTF8(&text_, text.data(), int64_t(text.size()), &status);
        iterator_->setText(&text_, status);
    }
    ~CharacterBreaks() { utext_close(&text_); }
    CharacterBreaks(const CharacterBreaks&) = delete;
    CharacterBreaks& operator=(const CharacterBreaks&) = delete;

    // following gives the first boundary after the offset, never the offset itself, so a character
    // that starts there is passed in full.
    std::size_t After(std::size_t offset) { return std::size_t(iterator_->following(int32_t(offset))); }
    std::size_t AtOrBefore(std::size_t offset) {
        return iterator_->isBoundary(int32_t(offset)) ? offset : std::size_t(iterator_->preceding(int32_t(offset)));
    }

private:
    static icu::BreakIterator* Make() {
        UErrorCode status = U_ZERO_ERROR;
        return icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status);
    }

    icu::BreakIterator* iterator_ = nullptr;
    UText text_ = UTEXT_INITIALIZER;
};

}  // namespace

std::string_view Trim(std::string_view text) {
    constexpr std::string_view White = " \t\r\n\v\f";
    const std::size_t first = text.find_first_not_of(White);
    // Without this test a text of nothing but white space would make substr throw, since first
    // would be npos.
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(White) - first + 1);
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string out(text.size(), u'\0');  // never longer than the bytes
    int32_t length = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strFromUTF8WithSub(out.data(), int32_t(out.size()), &length, text.data(), int32_t(text.size()), Replacement,
                         nullptr, &status);
    out.resize(std::size_t(length));
    return out;
}

std::string ToUtf8(std::u16string_view text) {
    // Three bytes per unit are enough: a single unit needs at most three, and a pair of surrogates
    // needs four for its two units. The surplus is cut off below.
    std::string out(text.size() * 3, '\0');
    int32_t length = 0;
    UErrorCode status = U_ZERO_ERROR;
    u_strToUTF8WithSub(out.data(), int32_t(out.size()), &length, text.data(), int32_t(text.size()), Replacement,
                       nullptr, &status);
    out.resize(std::size_t(length));
    return out;
}

std::size_t Utf16Length(std::string_view text) {
    std::size_t units = 0;
    for (int32_t i = 0; i < int32_t(text.size());) {
        UChar32 character;
        // Moves i past the sequence it reads, so the loop has no step of its own.
        U8_NEXT_OR_FFFD(text.data(), i, int32_t(text.size()), character);
        units += std::size_t(U16_LENGTH(character));
    }
    return units;
}

std::size_t VisibleCharacterEnd(std::string_view text, std::size_t start) {
    if (start >= text.size()) return text.size();
    return CharacterBreaks(text).After(start);
}

std::string_view CutToUtf16Length(std::string_view text, std::size_t limit) {
    // A text never has more UTF-16 units than bytes, so a text this short fits without counting.
    if (text.size() <= limit) return text;
    std::size_t units = 0;
    int32_t end = 0;
    while (end < int32_t(text.size())) {
        int32_t next = end;
        UChar32 character;
        U8_NEXT_OR_FFFD(text.data(), next, int32_t(text.size()), character);
        units += std::size_t(U16_LENGTH(character));
        // The code point at end is the first that doesn't fit, but end may lie inside a visible
        // character. For "e" with a combining accent and limit 1, end is 1, which is no boundary,
        // so the cut moves back to 0 and nothing is left.
        if (units > limit) return text.substr(0, CharacterBreaks(text).AtOrBefore(std::size_t(end)));
        end = next;
    }
    return text;
}

std::string FoldCase(std::string_view text) {
    std::string out(text);
    const auto isPlain = [](char c) { return std::uint8_t(c) < 0x80; };
    if (std::all_of(text.begin(), text.end(), isPlain)) {  // names mostly are, and are compared by the hundred
        for (char& c : out)
            if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
        return out;
    }
    // The sink appends, so the copy made for the plain case has to go first.
    out.clear();
    UErrorCode status = U_ZERO_ERROR;
    icu::StringByteSink<std::string> sink(&out);
    icu::CaseMap::utf8Fold(0, {text.data(), int32_t(text.size())}, sink, nullptr, status);
    return out;
}

}  // namespace engine
