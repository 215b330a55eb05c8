#pragma once

#include <memory>
#include <string>

#include "engine/base/tracked.h"

namespace engine {

/// A text that came with the game or with a bundle: "texts/about" is the file texts/about.txt, or the same with
/// .json, .properties or .xml.
struct TextAsset : virtual Tracked {
    std::string name;  ///< that of its file: "about"
    std::string text;

    /// None when there is no such file.
    static std::shared_ptr<TextAsset> Load(const std::string& path);
};

}  // namespace engine
