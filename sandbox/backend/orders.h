#pragma once

#include <string>

#include "engine/data/value.h"

namespace sandbox {

/// Makes something happen to a player in the servers that run: "gift", "levelup" or whatever else a folder of the
/// sandbox adds with BackendServices::AddOrder. The account goes by its number, its user name or its nickname. Answers
/// what went wrong, or nothing.
std::string SendOrder(int backendPort, const std::string& order, const std::string& account,
                      const engine::Table& content = {});

}  // namespace sandbox
