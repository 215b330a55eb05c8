#include "engine/scene/object_layers.h"

#include <algorithm>
#include <vector>

namespace engine {
namespace {

std::vector<std::string>& Names() {
    static std::vector<std::string> names{"Default"};
    return names;
}

}  // namespace

int ObjectLayers::NumberOf(std::string_view name) {
    auto& names = Names();
    const auto found = std::find(names.begin(), names.end(), name);
    const int number = int(found - names.begin());
    if (found == names.end()) names.emplace_back(name);
    return number;
}

std::string ObjectLayers::NameOf(int number) {
    return number >= 0 && number < int(Names().size()) ? Names()[std::size_t(number)] : "";
}

}  // namespace engine
