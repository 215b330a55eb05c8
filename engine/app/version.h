#pragma once

namespace engine {

/// For reports.
inline constexpr const char* Version = "0.1.0";

}  // namespace engine
