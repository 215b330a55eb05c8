#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>

namespace test_support {

/// Where the value of an option goes.
using OptionPlace = std::variant<int*, std::uint64_t*, double*, bool*, std::string*>;

/// Reads "--name value" pairs, "yes" and "no" for a bool. Prints the usage and answers false for words that it doesn't
/// understand.
bool ReadOptions(int argc, char** argv, const char* usage, const std::map<std::string, OptionPlace>& options);

}  // namespace test_support
