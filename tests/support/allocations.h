#pragma once

#include <cstdint>

namespace test_support {

/// How often this thread has asked for memory so far. A program that calls it gets a counting `new`.
std::uint64_t AllocationCount();

/// What the program has asked for and not given back.
std::uint64_t BytesInUse();

}  // namespace test_support
