#include "client/base/core/extensions/compression_helper.h"

#include <unordered_map>
#include <vector>

#include "engine/culture/unicode.h"

namespace Kestrow::SDK::Compression::CompressionHelper {
namespace {

constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::size_t LongestText = 1 << 24;

/// The first codes announce a new unit of 8 or 16 bits, or the end.
enum Code : std::uint32_t { NarrowUnit, WideUnit, End, FirstPhrase };

/// Codes are written with just as many bits as the phrases known so far need.
class CodeWidth {
public:
    int Bits() const { return bits_; }
    void CountPhrase() {
        if (--left_ == 0) left_ = 1 << bits_++;
    }

private:
    int bits_ = 2;
    int left_ = 2;
};

class BitWriter {
public:
    void Write(std::uint32_t value, int bits) {
        for (; bits > 0; --bits, value >>= 1) {
            letter_ = letter_ << 1 | (value & 1);
            if (++filled_ == 6) Flush();
        }
    }

    /// There is always a last letter, if need be an empty one.
    std::string Finish() {
        letter_ <<= 6 - filled_;
        Flush();
        text_.append((4 - text_.size() % 4) % 4, '=');
        return std::move(text_);
    }

private:
    void Flush() {
        text_ += Alphabet[letter_];
        letter_ = 0;
        filled_ = 0;
    }

    std::string text_;
    std::uint32_t letter_ = 0;
    int filled_ = 0;
};

class BitReader {
public:
    explicit BitReader(std::string_view text) : text_(text) {}

    /// Nothing at the end of the text, and at a letter that doesn't belong into it.
    std::optional<std::uint32_t> Read(int bits) {
        std::uint32_t value = 0;
        for (int bit = 0; bit < bits; ++bit) {
            if (left_ == 0) {
                const std::size_t letter = text_.empty() ? Alphabet.npos : Alphabet.find(text_[0]);
                if (letter == Alphabet.npos) return {};
                letter_ = std::uint32_t(letter);
                text_.remove_prefix(1);
                left_ = 6;
            }
            value |= (letter_ >> --left_ & 1) << bit;
        }
        return value;
    }

private:
    std::string_view text_;
    std::uint32_t letter_ = 0;
    int left_ = 0;
};

class Compressor {
public:
    std::string Run(std::u16string_view text) {
        std::uint32_t phrase = 0;  // the longest known phrase that ends here; 0 at the start
        for (const char16_t unit : text) {
            const auto [single, isNew] = phrases_.try_emplace(Key(0, unit), next_);
            if (isNew) {
                ++next_;
                unwritten_.emplace(single->second, unit);
            }
            const std::uint32_t singleCode = single->second;
            if (phrase == 0) {
                phrase = singleCode;
                continue;
            }
            const auto [longer, isLonger] = phrases_.try_emplace(Key(phrase, unit), 0);
            if (!isLonger) {
                phrase = longer->second;
                continue;
            }
            WritePhrase(phrase);
            longer->second = next_++;
            phrase = singleCode;
        }
        if (phrase != 0) WritePhrase(phrase);
        out_.Write(End, width_.Bits());
        return out_.Finish();
    }

private:
    static std::uint64_t Key(std::uint32_t phrase, char16_t unit) { return std::uint64_t(phrase) << 16 | unit; }

    void WritePhrase(std::uint32_t phrase) {
        if (const auto fresh = unwritten_.find(phrase); fresh != unwritten_.end()) {
            const bool isWide = fresh->second > 0xFF;
            out_.Write(isWide ? WideUnit : NarrowUnit, width_.Bits());
            out_.Write(fresh->second, isWide ? 16 : 8);
            width_.CountPhrase();
            unwritten_.erase(fresh);
        } else {
            out_.Write(phrase, width_.Bits());
        }
        width_.CountPhrase();
    }

    std::unordered_map<std::uint64_t, std::uint32_t> phrases_;  // by the phrase before and the last unit
    std::unordered_map<std::uint32_t, char16_t> unwritten_;     // single units that the reader doesn't know yet
    std::uint32_t next_ = FirstPhrase;
    CodeWidth width_;
    BitWriter out_;
};

/// A phrase is known by a place in the text where it stands.
struct Phrase {
    std::size_t start = 0, length = 0;
};

std::optional<std::u16string> Expand(std::string_view compressed) {
    BitReader in(compressed);
    CodeWidth width;
    std::u16string text;
    std::vector<Phrase> phrases;
    Phrase former;
    while (true) {
        const auto code = in.Read(width.Bits());
        if (!code) return {};
        if (*code == End) return text;

        const std::size_t start = text.size();
        const bool isUnit = *code < End;
        if (isUnit) {
            const auto unit = in.Read(*code == WideUnit ? 16 : 8);
            if (!unit) return {};
            text += char16_t(*unit);
            phrases.push_back({start, 1});
            width.CountPhrase();
        }
        // The former phrase and the unit after it: this is also what the code may mean, before it is all there.
        if (former.length > 0) phrases.push_back({former.start, former.length + 1});
        if (!isUnit) {
            if (*code - FirstPhrase >= phrases.size()) return {};
            const Phrase phrase = phrases[*code - FirstPhrase];
            if (start + phrase.length > LongestText) return {};
            for (std::size_t i = 0; i < phrase.length; ++i) text += text[phrase.start + i];
        }
        width.CountPhrase();
        former = {start, text.size() - start};
    }
}

}  // namespace

std::string Compress(std::string_view data) { return Compressor().Run(engine::ToUtf16(data)); }

std::optional<std::string> Decompress(std::string_view compressed) {
    const auto text = Expand(compressed);
    return text ? std::optional(engine::ToUtf8(*text)) : std::nullopt;
}

}  // namespace Kestrow::SDK::Compression::CompressionHelper
