#pragma once

#include <cstdint>
#include <string>

namespace KestrowLib::HTTPCodes {

/// "Not Found" for 404; empty for a status that HTTP doesn't define.
std::string GetStatusCodeName(std::int64_t status);

}  // namespace KestrowLib::HTTPCodes
