#pragma once

#include <string>
#include <string_view>

#include "engine/data/value.h"

/// Digests and Base64 as names, keys and requests carry them. It enciphers nothing: don't let a protection rest on it.
namespace Kestrow::SDK::Extensions::CipherExt {

/// 32 and 40 hexadecimal digits in capital letters, of the bytes as they are.
std::string GenerateMD5(std::string_view data);
std::string GenerateSHA1(std::string_view data);
/// The name under which something from that address is kept.
inline std::string GenerateFileName(std::string_view url) { return GenerateMD5(url); }

std::string ToBase64(std::string_view data);
/// Of its JSON text. Throws an engine::InvalidCastException for a table that JSON can't hold.
std::string ToBase64(const engine::Table& h);
/// Throws an engine::FormatException for a text that is no Base64.
std::string FromBase64(std::string_view text);

}  // namespace Kestrow::SDK::Extensions::CipherExt

namespace Kestrow::SDK::Converters::HexConverter {

/// The digit of a number from 0 to 15.
constexpr char GetHexValue(int i) { return "0123456789ABCDEF"[i]; }
/// Two digits in capital letters for each byte.
std::string ToString(std::string_view bytes);
/// Of some of them. Throws a std::out_of_range for bytes that aren't there.
std::string ToString(std::string_view bytes, int startIndex, int length);

}  // namespace Kestrow::SDK::Converters::HexConverter
