#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/gfx/image.h"

namespace engine {

/// The content of a picture's file, and how to draw it.
struct PictureFile {
    std::string name;
    std::string content;
    float scale = 1;     ///< of an SVG
    bool tiled = false;  ///< its edges continue on the opposite side
};

/// Many pictures drawn side by side on few large ones. Drawing takes a while, so the result can be kept in a file.
struct PackedPictures {
    /// Pixels around each picture: transparent, or those of the opposite edge when it is tiled.
    static constexpr int Margin = 1;

    struct Place {
        std::int32_t page = -1;  ///< none for a picture that can't be read
        std::int32_t x = 0, y = 0, width = 0, height = 0;
        Vec2 content;  ///< what the picture fills of it, from the upper left
    };

    std::vector<Place> places;  ///< in the order of the files
    std::vector<Image> pages;

    /// No page is larger than `side` in either direction, but for a picture that is.
    static PackedPictures Draw(const std::vector<PictureFile>& files, int side);

    /// What Save wrote, or nothing when the file is missing, damaged or of other pictures.
    static std::optional<PackedPictures> Load(const std::string& path, const std::vector<PictureFile>& files);
    void Save(const std::string& path, const std::vector<PictureFile>& files) const;
};

}  // namespace engine
