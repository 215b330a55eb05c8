#include <cstdio>
#include <set>

#include "engine/gfx/image.h"

/// picture_check FILE: fails when the picture can't be read or shows next to nothing.
int main(int argc, char** argv) {
    const auto image = argc == 2 ? engine::Image::Load(argv[1]) : std::nullopt;
    if (!image) {
        std::fprintf(stderr, "There is no picture to look at.\n");
        return 2;
    }
    std::set<unsigned> colors;
    for (int y = 0; y < image->height; y += 4) {
        for (int x = 0; x < image->width; x += 4) {
            const std::uint8_t* pixel = image->At(x, y);
            colors.insert(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
        }
    }
    std::printf("%s shows %zu colours.\n", argv[1], colors.size());
    return colors.size() > 50 ? 0 : 1;
}
