/*
 * Writes numbers for Culture::Format. FormatNumber settles NaN and infinity, then sends a letter
 * with an optional count to FormatStandard and any other format to FormatPicture, which picks a
 * section and has a Picture draw it. Except in hexadecimal, both work on DecimalDigits, so halves
 * are rounded as decimals, and both add the minus sign only after rounding, which may have turned
 * the number into 0.
 */
#include "engine/culture/number_format.h"

#include <charconv>

#include "engine/culture/culture.h"
#include "engine/culture/decimal_digits.h"

namespace engine {
namespace {

constexpr int MostDecimals = 99;

// The place equals the number of digits to its right. With sizes 3 and 2 a separator follows the
// digits at 3, 5, 7 and so on: 12,34,567.
bool ClosesGroup(int place, const NumberSymbols& symbols) {
    return place == symbols.firstGroup ||
           (place > symbols.firstGroup && (place - symbols.firstGroup) % symbols.otherGroups == 0);
}

/// Writes the digit at a place before the decimal point, and the separator that follows it.
void AppendWholeDigit(std::string& out, const DecimalDigits& number, int place, const NumberSymbols* groups) {
    out += number.At(place);
    if (groups && place > 0 && ClosesGroup(place, *groups)) out += groups->group;
}

std::string FixedPoint(const DecimalDigits& number, int decimals, const NumberSymbols& symbols, bool grouped) {
    std::string out;
    // Writes at least one digit before the point, so a half is 0.5. The sign is left to the
    // caller.
    for (int place = std::max(number.point, 1) - 1; place >= 0; --place) {
        AppendWholeDigit(out, number, place, grouped ? &symbols : nullptr);
    }
    if (decimals > 0) out += symbols.decimalPoint;
    for (int place = -1; place >= -decimals; --place) out += number.At(place);
    return out;
}

std::string Hexadecimal(const Value& number, int digits) {
    const auto* large = number.If<std::uint64_t>();
    // A negative number shows its two's complement: -1 becomes sixteen F.
    std::uint64_t rest = large ? *large : std::uint64_t(number.ToInt64());
    std::string out;
    // Collects digits from the lowest up, to be reversed at the end. 255 with four digits is 00FF,
    // and 0 still gets one digit.
    for (; rest || int(out.size()) < std::max(digits, 1); rest >>= 4) out += "0123456789ABCDEF"[rest & 15];
    return {out.rbegin(), out.rend()};
}

/// A letter and a count, such as "N2".
std::string FormatStandard(const Value& value, char letter, int count, const NumberSymbols& symbols) {
    DecimalDigits number = DecimalDigits::Of(value);
    // Reads the sign when called, so call it after Round: -0.001 as "N2" is 0.00 without a minus.
    const auto signedText = [&](std::string text) { return (number.negative ? symbols.minus : "") + text; };
    const int decimals = count < 0 ? 2 : count;
    switch (letter) {
        case 'N':
        case 'F':
            number.Round(decimals);
            return signedText(FixedPoint(number, decimals, symbols, letter == 'N'));
        case 'P':
            // Moving the point multiplies by 100 without a binary error: 0.5 is "5" with point 0
            // and becomes 50.
            if (!number.IsZero()) number.point += 2;
            number.Round(decimals);
            return signedText(symbols.percentBefore + FixedPoint(number, decimals, symbols, true) +
                              symbols.percentAfter);
        case 'G':
            // Without a count an integer shows all its digits and never gets an exponent.
            if (count <= 0 && value.IsInteger()) return signedText(FixedPoint(number, 0, symbols, false));
            // Turns digits that count into decimals, which may be negative: 1234.5 as "G3" rounds
            // to -1 decimals and gives 1230.
            if (count > 0) number.Round(count - number.point);
            return number.ToText(symbols.minus, symbols.decimalPoint);
        case 'D': {
            if (!value.IsInteger()) break;
            std::string digits = FixedPoint(number, 0, symbols, false);
            // The zeros go in before the sign is added: -5 as "D3" is -005.
            if (int(digits.size()) < count) digits.insert(0, std::size_t(count) - digits.size(), '0');
            return signedText(digits);
        }
        case 'X':
            if (!value.IsInteger()) break;
            return Hexadecimal(value, count);
    }
    throw FormatException("The format \"" + std::string(1, letter) + "\" doesn't suit this number");
}

/// One section of a format drawn by hand, and what its places ask for.
class Picture {
public:
    explicit Picture(std::string_view text) : text_(text) {
        bool comma = false;
        ForEach([&](char c, bool literal) {
            if (literal) return;
            if (c == '0' || c == '#') {
                // A comma groups only between two digit signs before the point, as in "#,##0";
                // elsewhere it has no effect.
                if (comma && whole_ > 0 && !afterPoint_) grouped_ = true;
                comma = false;
                if (afterPoint_) {
                    ++decimals_;
                    // The last 0 decides, so "0.0#0" always shows three decimals and "0.0##" one.
                    if (c == '0') neededDecimals_ = decimals_;
                } else {
                    ++whole_;
                    // From the first 0 on, each place before the point must show a digit, even
                    // where a # follows.
                    if (c == '0' && firstZero_ < 0) firstZero_ = whole_ - 1;
                }
            } else if (c == ',') {
                comma = true;
            } else if (c == '.') {
                afterPoint_ = true;
            } else if (c == '%') {
                percent_ = true;
            }
        });
    }

    DecimalDigits Round(DecimalDigits number) const {
        if (percent_ && !number.IsZero()) number.point += 2;
        number.Round(decimals_);
        return number;
    }

    // Expects a number from Round. 1234567.5 in "#,##0.0" has four whole signs: the first writes
    // "1,234,", the next three "567", then come the point and the 5.
    std::string Write(const DecimalDigits& number, const NumberSymbols& symbols) const {
        const int needed = firstZero_ < 0 ? 0 : whole_ - firstZero_;
        // Can be 0: one half in "#.##" is .5, without a leading zero.
        const int digits = std::max(number.point, needed);
        const int decimals = std::max(number.Decimals(), neededDecimals_);
        std::string out;
        int place = whole_ - 1;  // of the next sign for a digit; the decimals are at -1, -2 …
        const auto writeWholeDigits = [&](int from, int to) {
            for (int digit = std::min(from, digits - 1); digit >= to; --digit) {
                AppendWholeDigit(out, number, digit, grouped_ ? &symbols : nullptr);
            }
        };
        ForEach([&](char c, bool literal) {
            if (literal) {
                out += c;
            } else if (c == '%') {
                out += symbols.percent;
            } else if (c == '.') {
                // No sign before the point could take the whole digits, so they go here: 12.5 in
                // ".00" is 12.50.
                if (whole_ == 0) writeWholeDigits(digits - 1, 0);
                // The point vanishes when no decimal follows: 5 in "0.##" is 5.
                if (decimals > 0) out += symbols.decimalPoint;
            } else if (c != ',') {
                // The first sign stands for all digits that have no sign of their own.
                if (place >= 0)
                    writeWholeDigits(place == whole_ - 1 ? digits - 1 : place, place);
                else if (-place <= decimals)
                    out += number.At(place);
                // Runs past 0 into the decimals: the signs of "00.0" are at 1, 0 and -1, as
                // DecimalDigits::At counts.
                --place;
            }
        });
        return out;
    }

private:
    /// Calls back for each character, with quotes and backslashes taken away and what they protect marked as literal.
    template <class Function>
    void ForEach(Function function) const {
        char quote = 0;
        for (std::size_t i = 0; i < text_.size(); ++i) {
            const char c = text_[i];
            if (quote) {
                if (c == quote)
                    quote = 0;
                else
                    function(c, true);
            } else if (c == '\'' || c == '"') {
                quote = c;
            } else if (c == '\\' && i + 1 < text_.size()) {
                // Outside quotes a backslash protects the next character. As the last character of
                // the section it falls to the branch below and is written itself.
                function(text_[++i], true);
            } else {
                function(c, std::string_view("0#,.%").find(c) == std::string_view::npos);
            }
        }
    }

    // Borrowed, so the format must outlive the Picture.
    std::string_view text_;
    // firstZero_ stays -1 while no 0 stands before the point.
    int whole_ = 0, decimals_ = 0, neededDecimals_ = 0, firstZero_ = -1;
    bool grouped_ = false, percent_ = false, afterPoint_ = false;
};

// Follows the quotes and backslashes as ForEach does, so a protected semicolon doesn't split, but
// leaves them in the text. There is always at least one section.
std::vector<std::string_view> Sections(std::string_view format) {
    std::vector<std::string_view> sections;
    char quote = 0;
    std::size_t start = 0;
    for (std::size_t i = 0; i < format.size(); ++i) {
        const char c = format[i];
        if (quote) {
            if (c == quote) quote = 0;
        } else if (c == '\'' || c == '"') {
            quote = c;
        } else if (c == '\\') {
            ++i;
        } else if (c == ';') {
            sections.push_back(format.substr(start, i - start));
            start = i + 1;
        }
    }
    sections.push_back(format.substr(start));
    return sections;
}

std::string FormatPicture(const Value& value, std::string_view format, const NumberSymbols& symbols) {
    const auto sections = Sections(format);
    // An empty section counts as absent, so "0;;" uses the first for all numbers.
    const auto has = [&](std::size_t section) { return section < sections.size() && !sections[section].empty(); };
    const DecimalDigits number = DecimalDigits::Of(value);
    std::size_t section = number.negative && has(1) ? 1 : 0;
    const DecimalDigits rounded = Picture(sections[section]).Round(number);
    // Decided after rounding: -0.3 in "0;(0)" is rounded by the second section, becomes 0 and is
    // drawn by the first as 0.
    if (rounded.IsZero()) section = has(2) ? 2 : 0;
    // A section for negative numbers brings its own sign or brackets; only the first needs the
    // minus in front.
    const bool needsSign = rounded.negative && section == 0;
    return (needsSign ? symbols.minus : "") + Picture(sections[section]).Write(rounded, symbols);
}

}  // namespace

std::string FormatNumber(const Value& number, std::string_view format, const NumberSymbols& symbols) {
    // Serves only to find NaN and infinity; the digits come from the value itself, since a double
    // can't hold every 64-bit integer.
    const double size = number.ToDouble();
    if (std::isnan(size)) return "NaN";
    if (std::isinf(size)) return (size < 0 ? symbols.minus : "") + "∞";
    if (format.empty()) return FormatStandard(number, 'G', -1, symbols);

    const char letter = format[0];
    const bool isLetter = (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z');
    int count = -1;
    const char* const end = format.data() + format.size();
    const auto [rest, error] = std::from_chars(format.data() + 1, end, count);
    // A letter alone leaves the count at -1, for none given. Anything after the count, or a count
    // above 99, makes the whole format one drawn by hand.
    if (isLetter &&
        (format.size() == 1 || (error == std::errc() && rest == end && count >= 0 && count <= MostDecimals))) {
        // Clears the bit that sets lower case apart in ASCII, so "n2" works like "N2".
        return FormatStandard(number, char(letter & ~32), count, symbols);
    }
    return FormatPicture(number, format, symbols);
}

}  // namespace engine
