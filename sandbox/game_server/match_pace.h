#pragma once

#include <chrono>

#include "sandbox/rules/match.h"

namespace sandbox {

/// How long people watch an action before the next player, if it is a bot, acts.
std::chrono::milliseconds TimeToWatch(const rules::Status& status);

}  // namespace sandbox
