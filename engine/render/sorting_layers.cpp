/*
 * Turns layer names into places in one fixed list, where a later name is drawn further in front.
 */
#include "engine/render/sorting_layers.h"

#include <algorithm>

namespace engine {
namespace {

std::vector<std::string>& Layers() {
    static std::vector<std::string> names{"Background",  "Default", "Actors",    "FrontFX",          "UI",
                                          "Game popups", "Top",     "LetterBox", "Overlay Tutorial", "System popups"};
    return names;
}

}  // namespace

const std::vector<std::string>& SortingLayers::Names() { return Layers(); }

int SortingLayers::IndexOf(std::string_view name) {
    const auto& names = Layers();
    auto found = std::find(names.begin(), names.end(), name);
    // An unknown name counts as "Default", which is place 1, and so doesn't fall behind the
    // background at 0.
    if (found == names.end()) found = std::find(names.begin(), names.end(), "Default");
    return found == names.end() ? 0 : int(found - names.begin());
}

}  // namespace engine
