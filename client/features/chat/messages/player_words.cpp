#include "client/features/chat/messages/player_words.h"

#include "engine/culture/unicode.h"

namespace KestrowLib {
namespace {

/// Of one letter. More of them would reach into the lines above and below.
constexpr int MostAccents = 4;

/// What stands for a sign of its own: nothing for one that only says how the signs after it are to be arranged.
std::string_view Replacement(std::string_view sign) {
    constexpr std::string_view Breaks[] = {"\u2028", "\u2029", "\u0085"};
    constexpr std::string_view Arrangers[] = {"\u202A", "\u202B", "\u202C", "\u202D", "\u202E",
                                              "\u2066", "\u2067", "\u2068", "\u2069"};
    if (sign.size() >= 1 && (static_cast<unsigned char>(sign[0]) < 0x20 || sign[0] == 0x7F)) return " ";
    for (const std::string_view each : Breaks)
        if (sign == each) return " ";
    for (const std::string_view each : Arrangers)
        if (sign == each) return "";
    return sign;
}

bool BeginsCodePoint(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) != 0x80; }

/// The letter without the top of its tower. Emoji are put together of long signs, and are left alone.
std::string_view WithFewAccents(std::string_view letter) {
    if (letter.find("\u200D") != letter.npos) return letter;
    int accents = -1;
    for (std::size_t i = 0; i < letter.size(); ++i) {
        const bool isLong = static_cast<unsigned char>(letter[i]) >= 0xF0;
        if (BeginsCodePoint(letter[i]) && !isLong && ++accents > MostAccents) return letter.substr(0, i);
    }
    return letter;
}

}  // namespace

std::string CleanWords(std::string_view words, std::size_t longest) {
    const std::string_view cut = engine::CutToUtf16Length(words, longest);
    std::string clean;
    for (std::size_t at = 0; at < cut.size();) {
        const std::size_t end = engine::VisibleCharacterEnd(cut, at);
        clean += Replacement(WithFewAccents(cut.substr(at, end - at)));
        at = end;
    }
    return std::string(engine::Trim(clean));
}

}  // namespace KestrowLib
