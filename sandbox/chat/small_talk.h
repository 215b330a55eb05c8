#pragma once

#include <cstddef>
#include <string>

namespace sandbox {

/// What the people of the sandbox answer to anything, from the greeting to the goodbye, and then once more. In the
/// language that they are spoken to, if they know it; else in English.
std::string SmallTalk(const std::string& language, std::size_t number);

}  // namespace sandbox
