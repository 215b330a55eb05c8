#pragma once

#include <cstdint>
#include <functional>

#include "sandbox/backend/backend.h"

namespace sandbox {

/// For BackendOptions::mishap: something goes wrong with this share of the calls, from 0 to 1.
std::function<CallMishap(const BackendCall& call)> RandomCallMishaps(double share, std::uint32_t seed);

}  // namespace sandbox
