#pragma once

#include <cstdint>
#include <vector>

#include "engine/types/type.h"

namespace KestrowLib {

/// PUT and DELETE are known to the REST client alone, which sends them as a POST that says so.
enum class HTTPMethod : std::int32_t { GET, POST, PUT, DELETE, FORM, HEAD, DOWNLOAD };

std::vector<engine::EnumValue> EnumNames(HTTPMethod*);

}  // namespace KestrowLib
