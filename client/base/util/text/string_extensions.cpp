/*
 * Compares, cuts and rewrites text without changing what the caller passed in. Left, Right and
 * Split answer views into that text, so it must outlive them; ReplaceAll works on a copy of its
 * own.
 */
#include "client/base/util/text/string_extensions.h"

#include <algorithm>

#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Extensions::StringExtensions {
namespace {

bool IsAscii(std::string_view text) {
    return std::all_of(text.begin(), text.end(), [](char c) { return std::uint8_t(c) < 0x80; });
}
char ToLowerAscii(char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; }

}  // namespace

bool EqualsIgnoreCase(std::string_view s, std::string_view other) {
    // Nearly all texts compared are names: no need to fold the letters of the world for them.
    if (IsAscii(s) && IsAscii(other))
        return std::equal(s.begin(), s.end(), other.begin(), other.end(),
                          [](char a, char b) { return ToLowerAscii(a) == ToLowerAscii(b); });
    return engine::FoldCase(s) == engine::FoldCase(other);
}

std::string_view Left(std::string_view s, std::string_view token, bool last) {
    // A missing token gives npos, and substr(0, npos) is the whole text.
    return s.substr(0, last ? s.rfind(token) : s.find(token));
}

std::string_view Right(std::string_view s, std::string_view token, bool last) {
    const std::size_t at = last ? s.rfind(token) : s.find(token);
    return at == s.npos ? std::string_view() : s.substr(at + token.size());
}

std::vector<std::string_view> Split(std::string_view s, std::string_view separators) {
    std::vector<std::string_view> pieces;
    // With "," as separator, "a,,b" gives "a" and "b": the search for a start jumps over both
    // commas. At the last piece, min turns npos into the size.
    for (std::size_t start = 0, end = 0; (start = s.find_first_not_of(separators, end)) != s.npos;) {
        end = std::min(s.find_first_of(separators, start), s.size());
        pieces.push_back(s.substr(start, end - start));
    }
    return pieces;
}

std::string ReplaceAll(std::string s, std::string_view what, std::string_view with) {
    // Going on behind the inserted text lets "a" become "aa" without replacing the new letters
    // again and again.
    for (std::size_t at = 0; !what.empty() && (at = s.find(what, at)) != s.npos; at += with.size())
        s.replace(at, what.size(), with);
    return s;
}

}  // namespace Kestrow::SDK::Extensions::StringExtensions
