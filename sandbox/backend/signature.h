#pragma once

#include <string>

namespace sandbox {

/// By which a server knows its own words again: digits in small letters.
std::string SignatureOf(const std::string& key, const std::string& text);

}  // namespace sandbox
