#pragma once

#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

namespace engine {

struct DrawnPictures;
struct Sprite;
class Texture;

/// All pictures of a folder and its sub-folders, on as few textures as possible. A picture's name is that of its file
/// without extension. The folder's file "sprites.json" says more about those that need it; lengths are in pixels of the
/// picture at its own size:
///
///     {"card": {"borders": [40, 40, 40, 40]},        left, bottom, right, top
///      "pawn": {"pivot": [0.5, 0]},                  from the lower left, 0 to 1; else the centre
///      "table": {"pixelsPerUnit": 0.2},              else the options'
///      "fence": {"tiled": true}}                     repeats without a seam
///
/// A folder right below with a "sprites.json" of its own is an atlas by itself: for large pictures of few screens,
/// which aren't loaded before one of them is asked for.
class SpriteAtlas {
public:
    struct Options {
        /// Pixels of the screen for each pixel of an SVG at its own size: then it is sharp. Sprites keep their size in
        /// units at any scale.
        float scale = 1;
        float pixelsPerUnit = 1;
        /// A file that keeps the drawn pictures, so that the next start needn't draw them again. Empty: none.
        std::string cacheFile;
    };

    /// Pictures that can't be read are logged and left out.
    SpriteAtlas(const std::string& folder, const Options& options);

    /// To be called before each frame: when the scale has changed, the pictures are drawn anew in the background. The
    /// sprites stay the same objects and keep their size in units.
    void Follow(float scale);

    /// None when there is no such sprite. Names keep their case.
    std::shared_ptr<const Sprite> Find(std::string_view name) const;
    /// In the order of their names, without those of such sub-folders.
    std::vector<std::shared_ptr<const Sprite>> Sprites() const { return {sprites_.begin(), sprites_.end()}; }
    const std::vector<std::shared_ptr<const Texture>>& Textures() const { return textures_; }

private:
    using SpriteList = std::vector<std::shared_ptr<Sprite>>;
    struct SubFolder {
        std::string path, cacheFile;
        std::vector<std::string> names;  ///< sorted
        std::unique_ptr<SpriteAtlas> atlas;
    };

    void FindSubFolders(const std::string& cacheFile);
    void Use(const DrawnPictures& drawn);
    SpriteList::const_iterator Place(std::string_view name) const;
    Sprite& Own(const std::string& name);

    std::string folder_;
    float pixelsPerUnit_;
    float scale_;
    SpriteList sprites_;  // in the order of their names
    std::vector<std::shared_ptr<const Texture>> textures_;
    mutable std::vector<SubFolder> subFolders_;
    std::jthread saving_;  // of the cache files, which the first frame needn't wait for
    std::future<std::shared_ptr<const DrawnPictures>> redrawing_;
};

}  // namespace engine
