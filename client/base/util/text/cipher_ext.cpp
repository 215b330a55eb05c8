/*
 * Turns bytes into hexadecimal or Base64 text, and Base64 back into bytes, with OpenSSL doing the
 * digests and the block coding. Digests pass through the hexadecimal converter, and a table
 * becomes JSON before it is encoded. The decoder checks the whole text before OpenSSL sees it,
 * because the padding has to be known to cut the result to length.
 */
#include "client/base/util/text/cipher_ext.h"

#include <openssl/evp.h>

#include <stdexcept>

#include "client/base/util/json/json_extensions.h"
#include "engine/culture/culture.h"

namespace Kestrow::SDK {

std::string Converters::HexConverter::ToString(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const char byte : bytes) {
        // The high half comes first: 0xAF gives "A", then "F". Without the unsigned cast a byte
        // above 0x7F could become a negative index.
        text += GetHexValue(std::uint8_t(byte) >> 4);
        text += GetHexValue(std::uint8_t(byte) & 15);
    }
    return text;
}

std::string Converters::HexConverter::ToString(std::string_view bytes, int startIndex, int length) {
    constexpr int MaximumLength = 0x3FFFFFFF;
    // A start of 0 is let through for empty input, so that an empty range of no bytes gives an
    // empty text.
    if (startIndex < 0 || (startIndex > 0 && std::size_t(startIndex) >= bytes.size()))
        throw std::out_of_range("The specified startIndex is not in range of the byte array");
    if (length < 0) throw std::out_of_range("The specified length can not be negative");
    if (length > MaximumLength)
        throw std::out_of_range("The specified length exceeds the maximum value of " + std::to_string(MaximumLength) +
                                ".");
    // The start is known to be within the bytes by now, so the subtraction can't wrap.
    if (std::size_t(length) > bytes.size() - std::size_t(startIndex))
        throw std::out_of_range("The bytes end before the specified length");
    return ToString(bytes.substr(std::size_t(startIndex), std::size_t(length)));
}

namespace Extensions::CipherExt {
namespace {

std::string Digest(std::string_view data, const EVP_MD* kind) {
    char digest[EVP_MAX_MD_SIZE];
    unsigned int size = 0;
    EVP_Digest(data.data(), data.size(), reinterpret_cast<unsigned char*>(digest), &size, kind, nullptr);
    return Converters::HexConverter::ToString({digest, size});
}

}  // namespace

std::string GenerateMD5(std::string_view data) { return Digest(data, EVP_md5()); }
std::string GenerateSHA1(std::string_view data) { return Digest(data, EVP_sha1()); }

std::string ToBase64(std::string_view data) {
    // Each begun group of three bytes takes four characters: 4 bytes need 8, plus 1 for the zero
    // that pop_back removes.
    std::string text((data.size() + 2) / 3 * 4 + 1, '\0');  // it ends its text with a zero
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), reinterpret_cast<const unsigned char*>(data.data()),
                    int(data.size()));
    text.pop_back();
    return text;
}

std::string ToBase64(const engine::Table& h) {
    if (const auto json = JSONExtensions::ToJSONString(h)) return ToBase64(*json);
    throw engine::InvalidCastException("The table holds what JSON can't");
}

std::string FromBase64(std::string_view text) {
    constexpr std::string_view White = " \t\r\n";
    constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string compact;
    for (const char c : text)
        if (White.find(c) == White.npos) compact += c;

    // Without padding the search finds nothing, and the minimum turns that into the full length.
    const std::size_t letters = std::min(compact.find_first_not_of(Letters), compact.size());
    const std::size_t padding = compact.size() - letters;
    // Padding may only stand at the end, two characters at most. An empty text passes and decodes
    // to no bytes.
    if (compact.size() % 4 != 0 || padding > 2 || compact.find_first_not_of('=', letters) != compact.npos)
        throw engine::FormatException("The text is no Base64");

    std::string data(compact.size() / 4 * 3, '\0');
    EVP_DecodeBlock(reinterpret_cast<unsigned char*>(data.data()),
                    reinterpret_cast<const unsigned char*>(compact.data()), int(compact.size()));
    // OpenSSL decodes padding as zero bytes: "TWE=" fills three bytes, and cutting one leaves
    // "Ma".
    data.resize(data.size() - padding);
    return data;
}

}  // namespace Extensions::CipherExt
}  // namespace Kestrow::SDK
