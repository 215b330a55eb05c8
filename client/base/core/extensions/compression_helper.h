#pragma once

#include <optional>
#include <string>
#include <string_view>

/// The form in which the backend keeps compressed texts: LZ over UTF-16 units, written as Base64. Others read and write
/// it too, so each text has exactly one compressed form.
namespace Kestrow::SDK::Compression::CompressionHelper {

std::string Compress(std::string_view data);
/// Nothing when it is no compressed text, or one of more than 16 million units.
std::optional<std::string> Decompress(std::string_view compressed);

}  // namespace Kestrow::SDK::Compression::CompressionHelper
