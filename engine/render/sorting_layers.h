#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The named layers in which everything is drawn, from back to front. Within a layer the higher order is in front.
class SortingLayers {
public:
    static const std::vector<std::string>& Names();
    /// The place of "Default" for an unknown name.
    static int IndexOf(std::string_view name);
};

}  // namespace engine
