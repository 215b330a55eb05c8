#pragma once

#include <string_view>

namespace engine {

/// Below 0 when a dictionary in the language of the process has the first one earlier: "anna", "Émile", "Zoe".
int CompareWords(std::string_view a, std::string_view b);

}  // namespace engine
