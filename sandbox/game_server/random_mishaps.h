#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "sandbox/game_server/game_server_options.h"

namespace sandbox {

/// For GameServerOptions::mishap: something goes wrong with this share of the requests, from 0 to 1.
std::function<Mishap(const std::string& command)> RandomMishaps(double share, std::uint32_t seed);

}  // namespace sandbox
