#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/ease.h"
#include "engine/base/tracked.h"
#include "engine/data/value.h"
#include "engine/math/color.h"
#include "engine/math/vec.h"

namespace engine {

/// A figure of moving parts, read from a file below assets/skeletons:
///
///     {"height": 75,
///      "parts": [{"name": "body", "sprite": "pawn_body_red", "parent": "hip", "position": [0, 20], "scale": 1,
///                 "angle": 0, "alpha": 1}],                             drawn in this order
///      "skins": {"red": {"body": "pawn_body_red", "hat": "#E5484D"}},   sprites by part, or tints for theirs
///      "animations": {"Hop": {"duration": 0.3, "tracks": {
///          "body": {"position": [[0, 0, 0], [0.15, 0, 40, "OutQuad"], [0.3, 0, 0, "InQuad"]], "scale": [[0, 1, 1]],
///                   "angle": [[0, 0]], "alpha": [[0, 1]], "sprite": [[0, "die_roll_1"]]}},
///          "events": [[0.3, "land"]]}}}
///
/// Keys hold their time, then the value, which for places and angles is added to the part's own and for scales and
/// alphas multiplies it; an ease says how the value is reached.
class Skeleton : public virtual Tracked {
public:
    struct Part {
        std::string name;
        std::string sprite;
        int parent = -1;
        Vec2 position;
        Vec2 scale{1, 1};
        float angle = 0;
        float alpha = 1;
    };
    struct Key {
        float time;
        Vec2 value;
        Ease ease;
    };
    struct Track {
        int part = 0;
        std::vector<Key> position, scale, angle, alpha;
        std::vector<std::pair<float, std::string>> sprites;
    };
    struct Animation {
        std::string name;
        float duration = 0;
        std::vector<Track> tracks;
        std::vector<std::pair<float, std::string>> events;
    };
    struct Skin {
        std::string name;
        std::vector<std::pair<int, std::string>> sprites;
        std::vector<std::pair<int, Color>> tints;
    };

    /// None, with one logged line for what is wrong, when the file is missing or broken.
    static std::shared_ptr<Skeleton> Load(const std::string& path);

    float Height() const { return height_; }
    const std::vector<Part>& Parts() const { return parts_; }
    const std::vector<Skin>& Skins() const { return skins_; }
    const std::vector<Animation>& Animations() const { return animations_; }
    const Animation* FindAnimation(std::string_view name) const;
    /// Seconds; 0 for an unknown one.
    float DurationOf(std::string_view name) const;

private:
    int PartIndex(std::string_view name) const;
    void Read(const Table& file, const std::string& path);
    void ReadAnimation(const std::string& name, const Table& data, const std::string& path);

    float height_ = 1;
    std::vector<Part> parts_;
    std::vector<Skin> skins_;
    std::vector<Animation> animations_;
};

}  // namespace engine
